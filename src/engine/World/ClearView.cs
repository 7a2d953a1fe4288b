using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// What must stay in sight: what stands between it and the eye gets a round hole with a soft edge. Whoever looks after it says so in each frame.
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
            // As deep as nothing.
            ShaderValues.Global.Set(uniform, Vector4.Zero);
        }

        /// <summary>How deep in the picture the middle of the place lies; 0 if nobody looks after it.</summary>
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

    public static void Keep(Vector3 place, float radius) => s_own.Keep(place, radius);

    /// <summary>
    /// How much is gone of the land between the eye and what is kept in sight, all over the picture, from 0 to 1: for an eye that stands in a rock or behind
    /// one, and would see little else than brown round a hole.
    /// </summary>
    public static float WithoutLand { get; set; }

    /// <summary>The same for something further off, which only land hides that is near the eye.</summary>
    public static void KeepFar(Vector3 place, float radius) => s_aimedAt.Keep(place, radius);

    internal static void Apply(in DrawView view)
    {
        s_own.Apply(view);
        s_aimedAt.Apply(view);
        ShaderValues.Global.Set("withoutLand", new Vector4(WithoutLand, s_own.DepthIn(view), 0, 0));
    }

    /// <summary>Whether something reaches into the line of sight before the place.</summary>
    internal static bool IsHiddenBy(in Bounds bounds) => s_own.IsHiddenBy(bounds);

    internal static bool IsFarHiddenBy(in Bounds bounds) => s_aimedAt.IsHiddenBy(bounds);
}
