using System.Numerics;
using Zorth.Engine;

namespace Zorth.Engine.Tests;

public sealed class LayoutTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new(1600, 900);
    private readonly SceneObject m_canvas;

    public LayoutTests()
    {
        m_canvas = new SceneObject("Canvas", true);
        m_canvas.AddComponent<Canvas>();
        Scenes.Add(m_canvas);
    }

    public void Dispose() => m_loop.Dispose();

    private static SceneObject Box(SceneObject parent, float width, float height)
    {
        var o = SceneObject.Create("Box", parent);
        o.Rect.SizeDelta = new Vector2(width, height);
        return o;
    }

    [Fact]
    public void A_canvas_of_the_screen_is_1536_units_high_and_its_world_is_the_screen()
    {
        var corner = Box(m_canvas, 100, 50);
        corner.Rect.AnchorMin = corner.Rect.AnchorMax = corner.Rect.Pivot = Vector2.One;
        m_loop.Step();

        Assert.Equal(1536, m_canvas.Rect.Height, 0.01);
        Assert.Equal(1600, corner.Rect.Position.X, 0.01);
        Assert.Equal(900, corner.Rect.Position.Y, 0.01);
    }

    [Fact]
    public void A_row_gives_wishes_first_and_shares_out_the_rest()
    {
        var row = Box(m_canvas, 600, 100);
        row.AddComponent<HorizontalLayout>(l => { l.Spacing = 10; l.Padding = new Edges(20); });
        var still = Box(row, 80, 30);
        var wide = Box(row, 10, 30);
        wide.AddComponent<LayoutElement>(e => { e.PreferredWidth = 100; e.FlexibleWidth = 1; });
        var hidden = Box(row, 50, 50);
        hidden.Active = false;
        m_loop.Step();

        Assert.Equal(new Vector2(80, 30), still.Rect.Size);
        Assert.Equal(600 - 40 - 10 - 80, wide.Rect.Width, 0.01);
        Assert.Equal(20 + 80 + 10, wide.Rect.LocalPosition.X - wide.Rect.Pivot.X * wide.Rect.Width + 300, 0.01);

        hidden.Active = true;
        m_loop.Step();
        Assert.Equal(600 - 40 - 20 - 130, wide.Rect.Width, 0.01);
    }
}
