using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using Zorth.Engine;

namespace Zorth;

public static class SceneExtensions
{
    public static void DestroyChildren(this Transform transform) => transform.Object.DestroyChildren();

    /// <summary>The shortest rotation that turns the upward direction to <paramref name="up"/>, which has the length 1.</summary>
    public static Quaternion TurnUpTo(Vector3 up)
    {
        var axis = Vector3.Cross(Vector3.UnitY, up);
        return up.Y < -0.9999f ? Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI) : Quaternion.Normalize(new Quaternion(axis, 1 + up.Y));
    }

    public static void DestroyImmediateChildren(this SceneObject go)
    {
        for (var i = go.Children.Count - 1; i >= 0; i--)
            go.Children[i].DestroyNow();
    }

    /// <summary>Destroys an object or component if it is still there.</summary>
    public static void SafeDestroy(object? obj)
    {
        if (!obj.IsAlive())
            return;
        (obj as SceneObject)?.Destroy();
        (obj as Component)?.Destroy();
    }

    public static void SetLayer(this SceneObject go, int layer, bool recursive)
    {
        go.Layer = layer;
        if (!recursive)
            return;
        foreach (var child in go.Children)
            child.SetLayer(layer, true);
    }

    /// <summary>The first descendant with a name or path. First the children are searched, then each child in turn.</summary>
    public static SceneObject? FindRecursive(this SceneObject parent, string name)
    {
        if (parent.Find(name) is { } found)
            return found;
        foreach (var child in parent.Children)
        {
            if (child.FindRecursive(name) is { } deeper)
                return deeper;
        }
        return null;
    }

    public static SceneObject? FindRecursiveRegEx(this SceneObject parent, string pattern) => parent.FindRecursiveRegEx(new Regex(pattern));

    public static SceneObject? FindRecursiveRegEx(this SceneObject parent, Regex regex)
    {
        foreach (var child in parent.Children)
        {
            if (regex.IsMatch(child.Name))
                return child;
        }
        foreach (var child in parent.Children)
        {
            if (child.FindRecursiveRegEx(regex) is { } deeper)
                return deeper;
        }
        return null;
    }

    public static List<SceneObject> FindAllRecursiveRegEx(this SceneObject parent, string pattern)
    {
        var found = new List<SceneObject>();
        parent.FindAllRecursiveRegEx(new Regex(pattern), found);
        return found;
    }

    public static void FindAllRecursiveRegEx(this SceneObject parent, Regex regex, List<SceneObject> found)
    {
        foreach (var child in parent.Children)
        {
            if (regex.IsMatch(child.Name))
                found.Add(child);
        }
        foreach (var child in parent.Children)
            child.FindAllRecursiveRegEx(regex, found);
    }

    public static string GetFullPath(this SceneObject go) => go.Path;

    /// <summary>The first on the object or below it, inactive ones included.</summary>
    public static T? GetComponentInAllChildren<T>(this SceneObject go) where T : class => go.GetInChildren<T>(inactive: true);

    public static List<T> GetComponentsInAllChildren<T>(this SceneObject go) where T : class => go.GetAllInChildren<T>(inactive: true);

    public static T GetOrAddComponent<T>(this SceneObject go) where T : Component, new() => go.GetOrAdd<T>();

    /// <summary>Holds every level-of-detail group on the object and below it to one level; -1 leaves the choice to the distance.</summary>
    public static void ForceLODInAllChildren(this SceneObject go, int index)
    {
        foreach (var group in go.GetAllInChildren<LevelOfDetail>())
            group.Forced = index;
        foreach (var model in go.GetAllInChildren<ModelRenderer>())
            model.Forced = index;
    }

    /// <summary>The size of the parent's rectangle; zero if the parent has none.</summary>
    public static Vector2 GetParentSize(this RectTransform rtrans) => rtrans.Parent is RectTransform parent ? parent.Rect.Size : Vector2.Zero;

    /// <summary>Moves the rectangle so that one edge lies at a distance from the same edge of its parent; anchors, pivot and size stay.</summary>
    public static void SetInsetWithCurrentAnchors(this RectTransform rtrans, RectEdge edge, float inset)
    {
        var vertical = edge is RectEdge.Top or RectEdge.Bottom;
        float On(Vector2 v) => vertical ? v.Y : v.X;
        var (min, max) = (On(rtrans.AnchorMin), On(rtrans.AnchorMax));
        var stretch = max - min;
        var parent = On(rtrans.GetParentSize());
        var size = On(rtrans.SizeDelta) + stretch * parent;
        var pivot = On(rtrans.Pivot);
        var at = edge is RectEdge.Left or RectEdge.Bottom
            ? size * pivot + inset - min * parent - parent * stretch * pivot
            : parent * stretch * (1 - pivot) + parent - inset - size * (1 - pivot) - max * parent;
        var position = rtrans.AnchoredPosition;
        rtrans.AnchoredPosition = vertical ? position with { Y = at } : position with { X = at };
    }

    /// <summary>An opaque colour from 0xRRGGBB.</summary>
    public static Colour FromU32(uint v) => Colour.FromBytes((byte)(v >> 16), (byte)(v >> 8), (byte)v);

    /// <summary>The colour as RRGGBBAA in capitals.</summary>
    public static string ToHexString(this Colour c)
    {
        static byte Part(float part) => (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255);
        return string.Create(CultureInfo.InvariantCulture, $"{Part(c.R):X2}{Part(c.G):X2}{Part(c.B):X2}{Part(c.A):X2}");
    }

    public static bool IsNaN(this Vector3 v) => float.IsNaN(v.X) || float.IsNaN(v.Y) || float.IsNaN(v.Z);

    public static float XZDistanceSquared(this Vector3 lhs, Vector3 rhs)
    {
        var (x, z) = (rhs.X - lhs.X, rhs.Z - lhs.Z);
        return x * x + z * z;
    }

    public static Vector3 NegateX(this Vector3 v) => v with { X = -v.X };

    public static Vector3 NegateY(this Vector3 v) => v with { Y = -v.Y };

    public static Vector3 NegateZ(this Vector3 v) => v with { Z = -v.Z };
}
