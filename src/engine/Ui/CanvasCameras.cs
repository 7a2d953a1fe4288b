using System.Numerics;

namespace Zorth.Engine;

/// <summary>Where canvases and cameras meet.</summary>
public static class CanvasCameras
{
    /// <summary>Puts a canvas before its camera so that it covers the view.</summary>
    internal static void Place(RectTransform canvas, Camera camera, float distance, float pixelsPerUnit)
    {
        canvas.Position = camera.Transform.Position + camera.Transform.Forward * distance;
        canvas.Rotation = camera.Transform.Rotation;
        var above = canvas.Parent?.WorldScale ?? Vector3.One;
        canvas.LocalScale = new Vector3(pixelsPerUnit / camera.PixelsPerUnit(canvas.Position)) / above;
    }

    /// <summary>The screen point of a world position; on a canvas of the screen both are the same.</summary>
    public static Vector2 ToScreen(Vector3 world, Camera? camera)
    {
        if (camera == null)
            return new Vector2(world.X, world.Y);
        var point = camera.WorldToScreen(world);
        return new Vector2(point.X, point.Y);
    }

    /// <summary>Where a screen point meets the plane of a rectangle, in the world; false if the plane is seen from its edge or lies behind.</summary>
    public static bool ToPlane(RectTransform rect, Vector2 screen, Camera? camera, out Vector3 world)
    {
        world = new Vector3(screen, rect.Position.Z);
        if (camera == null)
            return true;
        var ray = camera.ScreenRay(screen);
        var normal = rect.Forward;
        var towards = Vector3.Dot(ray.Direction, normal);
        if (Math.Abs(towards) < 1e-6f)
            return false;
        var distance = Vector3.Dot(rect.Position - ray.Origin, normal) / towards;
        world = ray.Origin + ray.Direction * distance;
        return distance >= 0;
    }

    /// <summary>A screen point in a rectangle's own space, in which its pivot is the origin.</summary>
    public static bool ToLocal(RectTransform rect, Vector2 screen, Camera? camera, out Vector2 local)
    {
        local = default;
        if (!ToPlane(rect, screen, camera, out var world) || !Matrix4x4.Invert(rect.WorldMatrix, out var inverse))
            return false;
        var point = Vector3.Transform(world, inverse);
        local = new Vector2(point.X, point.Y);
        return true;
    }

    /// <summary>What a rectangle covers of the screen, as long as it isn't turned.</summary>
    public static Rect ScreenArea(RectTransform rect, Camera? camera) =>
        Rect.Between(ToScreen(rect.ToWorld(new Vector3(rect.Rect.Min, 0)), camera), ToScreen(rect.ToWorld(new Vector3(rect.Rect.Max, 0)), camera));

    public static bool Contains(RectTransform rect, Vector2 screen, Camera? camera) =>
        ToLocal(rect, screen, camera, out var local) && rect.Rect.Contains(local);
}
