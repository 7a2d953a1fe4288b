using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Keeps places visible, such as the player's ship: objects between them and the camera are drawn with a round hole. Call <see cref="Keep"/> in each frame.
/// </summary>
public static class ClearView
{
    private sealed class Spot(string uniform)
    {
        private Vector3 m_place, m_eye;
        private float m_radius, m_reach;
        private long m_frame = -1;

        public void Keep(Vector3 place, float radius) => (m_place, m_radius, m_frame) = (place, radius, GameTime.Frame);

        public void Apply(in DrawView view)
        {
            m_reach = 0;
            if (m_frame >= GameTime.Frame - 1 && view.Camera is { Target: null } camera)
            {
                m_eye = view.Eye;
                m_reach = Vector3.Distance(m_eye, m_place) - m_radius;
                if (m_reach > camera.Near)
                {
                    var front = Vector4.Transform(new Vector4(m_eye + Vector3.Normalize(m_place - m_eye) * m_reach, 1), view.ViewProjection);
                    var middle = camera.WorldToViewport(m_place);
                    var pixels = 1.5f * m_radius * camera.PixelsPerUnit(m_place);
                    ShaderValues.Global.Set(uniform, new Vector4(middle.X * camera.PixelWidth, middle.Y * camera.PixelHeight, 1 / pixels, 0.5f + 0.5f * front.Z / front.W));
                    return;
                }
            }
            // Depth 0: no object is nearer, so nothing gets a hole.
            ShaderValues.Global.Set(uniform, Vector4.Zero);
        }

        /// <summary>The depth of the place in the picture; 0 if none is to be kept visible.</summary>
        public float DepthIn(in DrawView view)
        {
            var middle = Vector4.Transform(new Vector4(m_place - 0.2f * m_radius * Vector3.Normalize(m_place - m_eye), 1), view.ViewProjection);
            return m_reach > 0 ? 0.5f + 0.5f * middle.Z / middle.W : 0;
        }

        public bool IsHiddenBy(in Bounds bounds)
        {
            if (m_reach <= 0)
                return false;
            var way = Vector3.Normalize(m_place - m_eye);
            var near = Math.Clamp(Vector3.Dot(bounds.Centre - m_eye, way), 0, m_reach);
            var closest = m_eye + way * near;
            return Vector3.Distance(Vector3.Clamp(closest, bounds.Min, bounds.Max), closest) < m_radius * (0.3f + near / m_reach);
        }
    }

    private static readonly Spot s_own = new("hole"), s_aimedAt = new("farHole");

    /// <summary>Keeps a place visible in this frame.</summary>
    public static void Keep(Vector3 place, float radius) => s_own.Keep(place, radius);

    /// <summary>
    /// How transparent all land between the camera and the visible place is, from 0 to 1. For a camera inside or close behind a rock, which would fill the
    /// picture around the hole.
    /// </summary>
    public static float LandTransparency { get; set; }

    /// <summary>Keeps a second, more distant place visible in this frame, such as the target: only land near the camera gets a hole for it.</summary>
    public static void KeepFar(Vector3 place, float radius) => s_aimedAt.Keep(place, radius);

    internal static void Apply(in DrawView view)
    {
        s_own.Apply(view);
        s_aimedAt.Apply(view);
        ShaderValues.Global.Set("withoutLand", new Vector4(LandTransparency, s_own.DepthIn(view), 0, 0));
    }

    /// <summary>Whether an object with these bounds covers the first place.</summary>
    internal static bool IsHiddenBy(in Bounds bounds) => s_own.IsHiddenBy(bounds);

    internal static bool IsFarHiddenBy(in Bounds bounds) => s_aimedAt.IsHiddenBy(bounds);
}
