namespace Zorth.Engine;

/// <summary>Who lays out canvases hears here what changed in the scene.</summary>
internal static class Placing
{
    private static readonly Action<SceneObject> s_nobody = _ => { };

    /// <summary>An object was switched on.</summary>
    public static Action<SceneObject> Woken = s_nobody;

    public static Action<SceneObject> ChildrenChanged = s_nobody;
    public static Action<SceneObject> ParentChanged = s_nobody;
    public static Action<RectTransform> RectChanged = _ => { };
}
