namespace Zorth.Engine;

/// <summary>Functions that are called when the scene changes in a way that affects the layout of canvases. Set by the layout.</summary>
internal static class Placing
{
    private static readonly Action<SceneObject> s_nobody = _ => { };

    /// <summary>Called when an object has been activated.</summary>
    public static Action<SceneObject> Woken = s_nobody;

    public static Action<SceneObject> ChildrenChanged = s_nobody;
    public static Action<SceneObject> ParentChanged = s_nobody;
    public static Action<RectTransform> RectChanged = _ => { };
}
