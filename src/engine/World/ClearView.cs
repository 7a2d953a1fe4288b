using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Something that must stay in sight: what stands between it and the eye gets a round hole with a soft edge. Whoever looks after it says so in each frame.
/// </summary>
public static class ClearView
{
    private static Vector3 s_place;
    private static float s_radius;
    private static long s_frame = -1;
    private static Vector3 s_eye;
    private static float s_reach;

    public static void Keep(Vector3 place, float radius) => (s_place, s_radius, s_frame) = (place, radius, GameTime.Frame);

    internal static void Apply(in DrawView view)
    {
        s_reach = 0;
        if (s_frame < GameTime.Frame - 1 || view.Camera is not { Target: null } camera)
            return;
        s_eye = view.Eye;
        s_reach = Vector3.Distance(s_eye, s_place) - s_radius;
        if (s_reach <= camera.Near)
            return;
        var front = Vector4.Transform(new Vector4(s_eye + Vector3.Normalize(s_place - s_eye) * s_reach, 1), view.ViewProjection);
        var middle = camera.WorldToViewport(s_place);
        var pixels = 1.5f * s_radius * camera.PixelsPerUnit(s_place);
        ShaderValues.Global.Set("hole", new Vector4(middle.X * camera.PixelWidth, middle.Y * camera.PixelHeight, 1 / pixels, 0.5f + 0.5f * front.Z / front.W));
    }

    /// <summary>Whether something reaches into the line of sight before the place.</summary>
    internal static bool IsHiddenBy(in Bounds bounds)
    {
        if (s_reach <= 0)
            return false;
        var way = Vector3.Normalize(s_place - s_eye);
        var near = Math.Clamp(Vector3.Dot(bounds.Centre - s_eye, way), 0, s_reach);
        var closest = s_eye + way * near;
        return Vector3.Distance(Vector3.Clamp(closest, bounds.Min, bounds.Max), closest) < s_radius * (0.3f + near / s_reach);
    }
}
