/*
 * Tries two scroll views: a chart with bars below and beside, and a row with a bar below. Play
 * drags the chart's handle, then shrinks its content until the bars go. The row is filled in two
 * goes through Fill, and finally the keys must get past its bar to a button underneath.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Scrollbars below and beside what they move, and rows that keep their width or fill what is there.</summary>
public sealed class Scrolling : GameScene
{
    protected override void Play()
    {
        Add("scrolling");
        var (chart, row) = (Find<ScrollView>("Scrolling/Chart/View"), Find<ScrollView>("Scrolling/Row/View"));
        // Each bar takes 20 from one side of the viewport. The lower one is as wide as what is
        // left, so the bars don't overlap in the corner.
        ThenSee("both bars have made the viewport smaller", () =>
            chart.Viewport.Size == chart.Object.Rect.Size - new Vector2(20) && Find("Scrolling/Chart/View/Below").Rect.Width == chart.Viewport.Width);
        Then("grip the bar below", () => Press(Find("Scrolling/Chart/View/Below/Handle")));
        Then("pull it to the right", () => DragBy(Find("Scrolling/Chart/View/Below"), new Vector2(80, 0)));
        Then("let go", Release);
        // The drag was purely sideways, so the vertical position has to stay at its start, close
        // to 1.
        ThenSee("the chart has moved with it", () => chart.HorizontalPosition is > 0.2f and < 0.8f && chart.VerticalPosition > 0.999f);
        Then("the chart becomes small", () => chart.Content!.SizeDelta = new Vector2(500, 400));
        ThenSee("the bars are gone, and the viewport has their room", () =>
            chart.Viewport.Size == chart.Object.Rect.Size && !Find("Scrolling/Chart/View/Below").Active && !Find("Scrolling/Chart/View/Beside").Active);

        // This bar stays even with nothing to scroll, unlike those of the chart.
        ThenSee("the empty row has its bar", () => Find("Scrolling/Row/View/Below").Active);
        Then("put something into it", () => Fill(row, 2));
        // Content as wide as the viewport leaves nothing to scroll.
        ThenSee("it lies in the middle", () => row.Content!.Width == row.Viewport.Width && !row.NeedsHorizontal);
        // Fill adds to the two already there, which makes 17.
        Then("put in more than fits", () => Fill(row, 15));
        ThenSee("now there is something to scroll", () => row.NeedsHorizontal && Find<Scrollbar>("Scrolling/Row/View/Below").Size < 1);

        var buy = Find("Scrolling/Narrow/Buy");
        Then("the mouse is on something in the row", () =>
        {
            Canvas.GetOrAdd<KeyCursor>();
            // Takes its X from the button and its Y from the row, so the button lies in line with
            // the pointer and the bar is between them.
            Input.PutMouse(Pointers.MiddleOf(buy) with { Y = Pointers.MiddleOf(row.Viewport.Object).Y });
        }, 0.1f);
        ThenPress(Key.Down);
        ThenSee("the keys pass over the bar", () => Vector2.Distance(Input.MousePosition, Pointers.MiddleOf(buy)) < 2);

        ThenSee("a price is shown whole", () => Find("Scrolling/Narrow/Line/Price").Rect.Width >= Find("Scrolling/Narrow/Line/Price").Require<HorizontalLayout>().PreferredWidth);
    }

    /// <summary>
    /// Adds to the row's content and clears nothing first.
    /// </summary>
    private void Fill(ScrollView row, int count)
    {
        for (var i = 0; i < count; i++)
            Add("ui/square", row.Content!.Object);
    }
}
