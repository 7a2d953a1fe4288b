/*
 * Checks the layout of rectangles: the canvas's scale, rows, columns and grids, text that wraps,
 * and when components hear of changes. Each test builds boxes under a canvas in a window of 1600 x
 * 900 and steps the loop, which runs the layout; only then are sizes and places valid.
 * Layout.RebuildNow does it for one object without a step. Sizes are in canvas units, with Y
 * pointing up.
 */
using System.Numerics;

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
    public void ACanvasOfTheScreenIs1536UnitsHighAndItsWorldIsTheScreen()
    {
        var corner = Box(m_canvas, 100, 50);
        // With anchors and pivot all at the upper right, Position is that corner itself, in pixels
        // of the window and not in canvas units.
        corner.Rect.AnchorMin = corner.Rect.AnchorMax = corner.Rect.Pivot = Vector2.One;
        m_loop.Step();

        Assert.Equal(1536, m_canvas.Rect.Height, 0.01);
        Assert.Equal(1600, corner.Rect.Position.X, 0.01);
        Assert.Equal(900, corner.Rect.Position.Y, 0.01);
    }

    [Fact]
    public void ARowGivesWishesFirstAndSharesOutTheRest()
    {
        var row = Box(m_canvas, 600, 100);
        // Padding leaves 560 of 600. The first box keeps its 80, the gap takes 10, and the
        // flexible one grows from the 100 it prefers to the 470 left.
        row.AddComponent<HorizontalLayout>(l => { l.Spacing = 10; l.Padding = new Edges(20); });
        var still = Box(row, 80, 30);
        var wide = Box(row, 10, 30);
        wide.AddComponent<LayoutElement>(e => { e.PreferredWidth = 100; e.FlexibleWidth = 1; });
        var hidden = Box(row, 50, 50);
        hidden.Active = false;
        m_loop.Step();

        Assert.Equal(new Vector2(80, 30), still.Rect.Size);
        Assert.Equal(600 - 40 - 10 - 80, wide.Rect.Width, 0.01);
        // LocalPosition counts from the middle of the row, so half its width, 300, is added to get
        // the distance from its left edge.
        Assert.Equal(20 + 80 + 10, wide.Rect.LocalPosition.X - wide.Rect.Pivot.X * wide.Rect.Width + 300, 0.01);

        // While inactive it took neither room nor a gap. Now 80 and 50 and two gaps go off the
        // 560, which leaves 410.
        hidden.Active = true;
        m_loop.Step();
        Assert.Equal(600 - 40 - 20 - 130, wide.Rect.Width, 0.01);
    }

    private sealed class Watcher : Behaviour
    {
        public int Rects, Children;

        protected internal override void OnRectChanged() => Rects++;
        protected internal override void OnChildrenChanged() => Children++;
    }

    [Fact]
    public void ChangesAreToldInTheLayoutStageAlsoToWhatIsStretched()
    {
        var outer = Box(m_canvas, 300, 300);
        var inner = SceneObject.Create("Inner", outer);
        inner.Rect.Fill(10);
        var watcher = inner.AddComponent<Watcher>();
        m_loop.Step();
        (watcher.Rects, watcher.Children) = (0, 0);

        outer.Rect.SizeDelta = new Vector2(400, 300);
        Box(inner, 10, 10);
        // Nothing is told when a change is made, only in the next step, and then once.
        Assert.Equal((0, 0), (watcher.Rects, watcher.Children));
        m_loop.Step();
        Assert.Equal((1, 1), (watcher.Rects, watcher.Children));

        // Moving the parent leaves the size of the inner rectangle as it is, so this isn't told.
        outer.Rect.AnchoredPosition = new Vector2(5);
        m_loop.Step();
        Assert.Equal(1, watcher.Rects);

        // A change missed while switched off is told once the object is active again.
        inner.Active = false;
        outer.Rect.SizeDelta = new Vector2(500, 300);
        m_loop.Step();
        inner.Active = true;
        m_loop.Step();
        Assert.Equal(2, watcher.Rects);
    }

    [Fact]
    public void AWrappedTextPushesDownWhatStandsBelow()
    {
        var column = Box(m_canvas, 400, 0);
        column.AddComponent<VerticalLayout>(l => l.ExpandsWidth = true);
        column.AddComponent<FitContent>(f => f.Height = FitKind.Preferred);
        var label = SceneObject.Create("Text", column).AddComponent<Label>(l => l.Text = "short");
        var below = Box(column, 100, 50);
        m_loop.Step();
        var line = label.Rect.Height;
        Assert.Equal(line + 50, column.Rect.Height, 0.01);

        label.Text = "long enough for a second line, and even for a third one, whatever the font";
        Layout.RebuildNow(column);
        // More than two and a half lines means at least three.
        Assert.True(label.Rect.Height > 2.5f * line);
        // Adding 25, half its height, gives the upper edge of the box below, which must touch the
        // lower edge of the text.
        Assert.Equal(-label.Rect.Height, below.Rect.LocalPosition.Y + 25 - column.Rect.Rect.Max.Y, 0.5);

        // With its layout off, the column asks for no height and no longer moves its children,
        // even if the text shrinks.
        column.Get<VerticalLayout>()!.Enabled = false;
        Assert.Equal(0, Layout.Preferred(column, 1));
        label.Text = "short";
        var before = below.Rect.AnchoredPosition;
        m_loop.Step();
        Assert.Equal(before, below.Rect.AnchoredPosition);
    }

    [Fact]
    public void AGridFillsRowsThenColumns()
    {
        // Three cells of 100 and two gaps of 20 make exactly 340, so the fourth cell starts the
        // second row.
        var grid = Box(m_canvas, 340, 400);
        var layout = grid.AddComponent<GridLayout>();
        (layout.Cell, layout.Spacing) = (new Vector2(100), new Vector2(20));
        var cells = Enumerable.Range(0, 5).Select(_ => Box(grid, 1, 1)).ToArray();
        m_loop.Step();
        // The distance of a cell's upper left corner from that of the grid, counted downwards.
        Vector2 Corner(int i) => new(cells[i].Rect.OffsetMin.X, -cells[i].Rect.OffsetMax.Y);
        Assert.Equal([Vector2.Zero, new Vector2(240, 0), new Vector2(0, 120)], [Corner(0), Corner(2), Corner(3)]);
        // Five cells in three columns need two rows, so the third cell already starts the second
        // column, though the height would hold three.
        layout.DownFirst = true;
        m_loop.Step();
        Assert.Equal([new Vector2(0, 120), new Vector2(120, 0)], [Corner(1), Corner(2)]);
    }
}
