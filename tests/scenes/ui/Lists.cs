/*
 * Drives three kinds of scrolling view with made-up input and compares what they show with exact
 * numbers. The long list comes first: its entries are filled through OnPopulate, which also counts
 * the fills, so the checks can tell an entry used again from one left alone. The pager is then
 * dragged, flung and turned by the wheel, each time from where the last step left it. The table is
 * only measured.
 */
using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>A list of any length, a pager and a table.</summary>
public sealed class Lists : GameScene
{
    /// <summary>
    /// Counts fills and not entries: it grows each time an entry is given a row, also when that
    /// entry has been used before.
    /// </summary>
    private int m_filled;

    internal override string[] MeantSo => ["/Pages/"];

    protected override void Play()
    {
        Add("lists");
        var list = Find<RecyclingScroll>("Lists/Long/List");
        // Attached before Prepare, so that the first fills are counted too. The place starts at
        // one and the name at zero: index 0 reads "1." and "Captain 0".
        list.OnPopulate += (entry, index) =>
        {
            m_filled++;
            entry.Find("Row/Place")!.Require<Label>().Text = $"{index + 1}.";
            entry.Find("Row/Name")!.Require<Label>().Text = "Captain " + index;
        };
        // Entries that are hidden may still carry the text of an old row, so only active ones are
        // searched. Null means that the row isn't on show.
        SceneObject? Shown(int index) => list.Entries.FirstOrDefault(entry => entry.Active && entry.Find("Row/Name")!.Require<Label>().Text == "Captain " + index);

        Then("fill the list", () => list.Prepare(10000));
        ThenSee("it has only as many entries as are seen", () => list.Entries.Count == 14 && m_filled == 14 && Shown(0) != null);
        Then("scroll by one row", () => list.Content!.AnchoredPosition += new Vector2(0, 84 + 121));
        // Rows 0 to 13 took 14 fills. One row further, row 14 appears and row 0 is gone, for a
        // single fill more.
        ThenSee("one entry was filled anew", () => m_filled == 15 && Shown(14) != null && Shown(0) == null);
        // The index starts at zero, so the 5000th row is 4999.
        Then("go to the 5000th", () => list.ScrollTo(4999));
        ThenSee("it is in the middle", () => Math.Abs(Pointers.MiddleOf(Shown(4999)!).Y - Pointers.MiddleOf(list.Viewport.Object).Y) < 2);
        Then("go to the last", () => list.ScrollTo(9999));
        // A vertical position of 0 is the bottom of the content.
        ThenSee("the list ends there", () => Shown(9999) != null && list.VerticalPosition < 0.001f);
        Then("now there are three", () => list.Prepare(3));
        ThenSee("the others are hidden", () => list.Entries.Count(entry => entry.Active) == 3);
        Then("now there is none", () => list.Prepare(0));
        ThenSee("it is empty", () => list.Entries.All(entry => !entry.Active));

        var pages = Find("Lists/Pages/View");
        Then("grip a page", () => Press(pages));
        Then("begin to pull", () => DragBy(pages, new Vector2(-30, 0)), 0.1f);
        Then("pull it to the left", () => DragBy(pages, new Vector2(-900, 0)), 1);
        Then("let go", Release, 3);
        // The checks place neighbouring pages a quarter apart: 0, 0.25, 0.5, 0.75 and 1.
        ThenSee("the next page lies still", () => Math.Abs(Find<ScrollView>("Lists/Pages/View").HorizontalPosition - 0.25f) < 0.01f);
        Then("grip it again", () => Press(pages));
        Then("begin once more", () => DragBy(pages, new Vector2(-30, 0)), 0.05f);
        // 700 units in a fiftieth of a second is far faster than the first pull, yet the pager may
        // move just one page, from 0.25 to 0.5.
        Then("fling it as fast as can be", () => DragBy(pages, new Vector2(-700, 0)), 0.02f);
        Then("let it fly", Release, 3);
        ThenSee("one page further, not several", () => Math.Abs(Find<ScrollView>("Lists/Pages/View").HorizontalPosition - 0.5f) < 0.01f);
        Then("go to the last page", () => Find<SnappingScroll>("Lists/Pages/View").ScrollTo(1, true, true));
        Then("turn the wheel up over the pages", () =>
        {
            // The wheel's message carries no place, so the pointer has to be over the pages first.
            Input.TellMouse(new Vector2(pages.Transform.Position.X, pages.Transform.Position.Y));
            Input.TellWheel(new Vector2(0, 1));
        }, 3);
        ThenSee("that is one page back", () => Math.Abs(Find<ScrollView>("Lists/Pages/View").HorizontalPosition - 0.75f) < 0.01f);
        // The pager stands at 0.75 here. With a single page there is nowhere to go but the start,
        // so even a pull towards the next page must end at 0.
        Then("pretend that there is one page only", () => Find<SnappingScroll>("Lists/Pages/View").FakeChildCount = 1);
        Then("grip it", () => Press(pages));
        Then("pull", () => DragBy(pages, new Vector2(-30, 0)), 0.1f);
        Then("pull on", () => DragBy(pages, new Vector2(-300, 0)), 0.2f);
        Then("let go of it", Release, 3);
        ThenSee("it is back at its start", () => Math.Abs(Find<ScrollView>("Lists/Pages/View").HorizontalPosition) < 0.01f);

        var cells = Find("Lists/Table/Cells").Children;
        // Three cells make a row, so 0, 3 and 6 share the first column, and 1 and 4 the second.
        ThenSee("columns are as wide as their widest cell", () => cells[0].Rect.Width == cells[3].Rect.Width && cells[1].Transform.Position.X == cells[4].Transform.Position.X
            && cells[6].Transform.Position.X == cells[0].Transform.Position.X);
    }
}
