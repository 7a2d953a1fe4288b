/*
 * Draws a closed line around its own position and lifts each point to the water's height there.
 * Set stores radius and colour; OnLateUpdate rebuilds the points each frame, because the waves
 * move.
 */
using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>A circle on the water that follows the waves.</summary>
public sealed class WaterCircle : Behaviour
{
    private const int Corners = 64;

    [Bound] private LineRenderer m_line = null!;
    private float m_radius;

    public void Set(float radius, Colour colour)
    {
        m_radius = radius;
        m_line.Colours.Clear();
        m_line.Colours.AddRange([new ColourKey(0, colour), new ColourKey(1, colour)]);
    }

    protected override void OnLateUpdate()
    {
        // Nothing is drawn until Set has given a radius.
        if (m_radius <= 0)
            return;
        var middle = Transform.Position;
        m_line.Points.Clear();
        // Runs to 64 inclusive, so the last of the 65 points meets the first and closes the
        // circle.
        for (var i = 0; i <= Corners; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Corners);
            var (x, z) = (middle.X + cos * m_radius, middle.Z + sin * m_radius);
            m_line.Points.Add(new Vector3(x, (SubdivisionWater.Instance?.Height(x, z) ?? 0) + 0.12f, z));
        }
    }
}
