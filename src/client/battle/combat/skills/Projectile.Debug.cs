using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

// Draws the simulation of shots for developers.
public sealed partial class Projectile
{
    private const float DrawnSeconds = 3, ArrowLength = 0.5f;

    private static readonly Colour s_stepColour = Colour.Parse("#58F0E0"), s_hitColour = Colour.Parse("#FF3B30"), s_skippedColour = Colour.Parse("#BED6E4");

    /// <summary>Draws the path of one simulation frame, and an arrow along the normal of each collision: red, or grey if it is left to the next frame.</summary>
    private void DrawStep(Vector3 from, Vector3 to)
    {
        DebugDraw.DrawSegment(from, to, s_stepColour, DrawnSeconds);
        foreach (var collision in m_collisions)
            DebugDraw.DrawArrow(collision.Point, collision.Point + ArrowLength * collision.Normal, collision.Time < LatestCollision ? s_hitColour : s_skippedColour, DrawnSeconds);
    }
}
