/*
 * Show keeps the two circles and asks for a redraw only when one has changed; Build then makes the
 * mesh from them, segment by segment. Until Show is first called there is no current circle, and
 * nothing is drawn.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Draws the storm on the minimap: it is dark outside the current safe circle, and a broken line marks the next one.</summary>
public sealed class StormChart : Graphic
{
    private const int Segments = 72;

    /// <summary>A radius that is larger than the minimap.</summary>
    private const float Outside = 1200;

    [Bound] private Colour m_dark = Colour.Parse("#0A1622/0.62");
    [Bound] private Colour m_edge = Colour.Parse("#FF8166");
    [Bound] private Colour m_coming = Colour.Parse("#FAF6E8");
    private ChartCircle? m_now, m_next;

    public void Show(ChartCircle now, ChartCircle? next)
    {
        // The minimap calls this in each frame while there is a safe area, so equal circles must
        // not cause a new mesh.
        if (m_now == now && m_next == next)
            return;
        (m_now, m_next) = (now, next);
        Redraw();
    }

    protected override void Build(UiMesh mesh)
    {
        if (m_now is not { } now)
            return;
        for (var i = 0; i < Segments; i++)
        {
            var (a, b) = (Way(i), Way(i + 1));
            // A four-cornered piece from the safe circle's rim out to the far radius. Together the
            // pieces form a dark ring with a hole.
            mesh.AddShape(now.Middle + a * now.Radius, now.Middle + a * Outside, now.Middle + b * Outside, now.Middle + b * now.Radius, m_dark);
            Arc(mesh, now, a, b, 5, m_edge);
            // Leaves out every third segment of 5 degrees, which gives dashes of 10 degrees.
            if (m_next is { } next && i % 3 != 0)
                Arc(mesh, next, a, b, 4, m_coming);
        }
    }

    /// <summary>
    /// Clockwise from the top: 0 gives (0, 1) and 18 gives (1, 0).
    /// </summary>
    private static Vector2 Way(int i) => new(MathF.Sin(i * MathF.Tau / Segments), MathF.Cos(i * MathF.Tau / Segments));

    private static void Arc(UiMesh mesh, ChartCircle circle, Vector2 a, Vector2 b, float width, Colour colour)
    {
        // The line is centred on the radius. The limit of 0 keeps a tiny circle from turning
        // inside out: radius 2 and width 5 give 0 and 4.5.
        var (inner, outer) = (MathF.Max(circle.Radius - width / 2, 0), circle.Radius + width / 2);
        mesh.AddShape(circle.Middle + a * inner, circle.Middle + a * outer, circle.Middle + b * outer, circle.Middle + b * inner, colour);
    }
}
