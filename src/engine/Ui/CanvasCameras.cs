using System.Numerics;

namespace Zorth.Engine;

/// <summary>Converts positions between the screen and canvases with or without a camera.</summary>
public static class CanvasCameras
{
    /// <summary>Moves and scales a canvas so that it covers its camera's view.</summary>
    internal static void Place(RectTransform canvas, Camera camera, float distance, float pixelsPerUnit)
    {
        canvas.Position = camera.Transform.Position + camera.Transform.Forward * distance;
        canvas.Rotation = camera.Transform.Rotation;
        var above = canvas.Parent?.WorldScale ?? Vector3.One;
        canvas.LocalScale = new Vector3(pixelsPerUnit / camera.PixelsPerUnit(canvas.Position)) / above;
    }

    /// <summary>Converts a world position to pixels on the screen. Without a camera both are the same.</summary>
    public static Vector2 ToScreen(Vector3 world, Camera? camera)
    {
        if (camera == null)
            return new Vector2(world.X, world.Y);
        var point = camera.WorldToScreen(world);
        return new Vector2(point.X, point.Y);
    }

    /// <summary>Finds the world position at which a point of the screen hits the plane of a rectangle; returns false if it doesn't.</summary>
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

    /// <summary>Converts a point of the screen to the coordinates of a rectangle, whose origin is its pivot; returns false if that isn't possible.</summary>
    public static bool ToLocal(RectTransform rect, Vector2 screen, Camera? camera, out Vector2 local)
    {
        local = default;
        if (!ToPlane(rect, screen, camera, out var world) || !Matrix4x4.Invert(rect.WorldMatrix, out var inverse))
            return false;
        var point = Vector3.Transform(world, inverse);
        local = new Vector2(point.X, point.Y);
        return true;
    }

    /// <summary>The area of the screen that a rectangle covers; exact only if it isn't rotated.</summary>
    public static Rect ScreenArea(RectTransform rect, Camera? camera) =>
        Rect.Between(ToScreen(rect.ToWorld(new Vector3(rect.Rect.Min, 0)), camera), ToScreen(rect.ToWorld(new Vector3(rect.Rect.Max, 0)), camera));

    public static bool Contains(RectTransform rect, Vector2 screen, Camera? camera) =>
        ToLocal(rect, screen, camera, out var local) && rect.Rect.Contains(local);
}
