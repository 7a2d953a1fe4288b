namespace Zorth.Engine;

/// <summary>Places what layout groups hold, once a frame.</summary>
public static class Layout
{
    internal static void ChildrenChanged(SceneObject parent) { }

    internal static void ParentChanged(SceneObject o) { }

    internal static void RectChanged(RectTransform rect) { }

    internal static void Settle() { }

    internal static void Reset() { }
}
