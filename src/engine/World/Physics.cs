using System.Numerics;

namespace Zorth.Engine;

/// <summary>Finds colliders that rays hit.</summary>
public static class Physics
{
    /// <summary>The nearest hit of a ray, among colliders in the given layers (a bit for each); null if there is none.</summary>
    public static RayHit? Raycast(in Ray ray, float length = float.MaxValue, int layers = -1, bool triggers = false)
    {
        RayHit? nearest = null;
        foreach (var collider in Collider.All)
        {
            if ((layers & 1 << collider.Object.Layer) == 0 || collider.IsTrigger && !triggers)
                continue;
            if (collider.Raycast(ray, nearest?.Distance ?? length) is { } hit)
                nearest = hit;
        }
        return nearest;
    }

    /// <summary>Finds the nearest collider under a pointer whose object handles pointer events; others don't cover it.</summary>
    internal static PointerHits.Hit? UnderPointer(Camera camera, Vector2 screen)
    {
        RayHit? nearest = null;
        var ray = camera.ScreenRay(screen);
        foreach (var collider in Collider.All)
        {
            if ((camera.Layers & 1 << collider.Object.Layer) != 0 && HasUse(collider.Object) && collider.Raycast(ray, nearest?.Distance ?? camera.Far) is { } hit)
                nearest = hit;
        }
        return nearest is { } found ? new PointerHits.Hit(found.Collider.Object, camera, found.Point) : null;
    }

    private static bool HasUse(SceneObject? o)
    {
        for (; o != null; o = o.Parent)
        {
            foreach (var component in o.ComponentList)
            {
                if (PointerEvents.IsHandler(component))
                    return true;
            }
        }
        return false;
    }

    internal static void Connect()
    {
        PointerHits.FindInWorld = UnderPointer;
        PointerHits.Cameras = Drawing.FrontToBack;
    }
}
