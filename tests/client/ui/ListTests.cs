/*
 * Checks scrolling lists under a finger that is held down: content shifted during a drag, rows
 * that take a new width, and a pinned row that comes and goes. Each test hangs its objects on one
 * canvas, presses and moves a simulated pointer, and steps the loop so that input and layout take
 * effect before anything is measured.
 */
using System.Numerics;
using Zorth.Client.Meta.Leagues;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class ListTests : IDisposable
{
    /// <summary>
    /// The press and the moves have to carry the same number to count as one gesture.
    /// </summary>
    private const int Finger = 900;

    /// <summary>
    /// With this window a pixel of the pointer is one unit of the content, so the distances below
    /// can be compared directly.
    /// </summary>
    private readonly HeadlessLoop m_loop = new(1536, 1536);
    private readonly SceneObject m_canvas = new("Canvas", true);

    public ListTests()
    {
        m_canvas.AddComponent<Canvas>();
        Scenes.Add(m_canvas);
    }

    public void Dispose() => m_loop.Dispose();

    /// <summary>Older messages come in above while the player drags: the content goes on from where it was put, without a fling.</summary>
    [Fact]
    public void ContentIsShiftedUnderADrag()
    {
        var view = SceneObject.Create("View", m_canvas, true).AddComponent<ZorthScrollRect>();
        view.Object.AddComponent<HitArea>();
        view.Object.Rect.SizeDelta = new Vector2(400);
        var content = SceneObject.Create("Content", view.Object, true).Rect;
        content.SizeDelta = new Vector2(400, 4000);
        (view.Content, view.Horizontal, view.Movement) = (content, false, ScrollView.MovementKind.Unrestricted);
        m_loop.Step(2);
        Pointers.Press(Finger, view.Object, new Vector2(768));
        m_loop.Step();
        Pointers.Move(Finger, new Vector2(768, 788));
        // The finger rests for 60 frames, so that the speed of its move has died down and any
        // speed seen later comes from the shift.
        m_loop.Step(60);
        Assert.True(view.IsDragging);
        var before = content.AnchoredPosition.Y;

        view.OffsetContent(new Vector2(0, 500));
        m_loop.Step(2);
        Assert.Equal(before + 500, content.AnchoredPosition.Y, 0.01f);
        // The jump of 500 must not be taken for a movement of the finger, or letting go would
        // fling the list.
        Assert.InRange(Math.Abs(view.Velocity.Y), 0, 5);
        Pointers.Move(Finger, new Vector2(768, 798));
        m_loop.Step();
        // The shift of 500 and ten pixels of the finger: the drag has to reckon from the new
        // place, or this move would undo the shift.
        Assert.Equal(before + 510, content.AnchoredPosition.Y, 0.01f);
    }

    [Fact]
    public void EntriesFollowTheWindowsShape()
    {
        var lists = Content.Load<SceneObject>("lists")!.Copy(m_canvas);
        var list = lists.GetInChildren<RecyclingScroll>()!;
        list.Prepare(100);
        m_loop.Step();
        // The width changes after Prepare, so entries that already exist have to follow.
        list.Object.Parent!.Rect.SetWidth(700);
        m_loop.Step(2);
        Assert.All(list.Entries, entry => Assert.Equal(list.Viewport.Width, entry.Rect.Width, 0.01f));
    }

    /// <summary>While the own row comes and goes at an edge, the others stay under the finger that drags them.</summary>
    [Theory]
    [InlineData(8)]
    [InlineData(30)]
    public void APinnedRowMovesNoOther(int own)
    {
        var board = Content.Load<SceneObject>("Board")!.Copy(m_canvas);
        board.Active = true;
        var (list, pinned) = (board.GetInChildren<RecyclingScroll>()!, board.Require<PinnedRow>());
        list.Prepare(60);
        pinned.Index = own;
        m_loop.Step(2);
        // Measured in world space, so that a change of the layout around the content would show as
        // well.
        float Top() => list.Content!.ToWorld(default).Y;
        Pointers.Press(Finger, list.Object, new Vector2(768, 300));
        m_loop.Step();
        // Two moves get the drag under way before the start is noted, so that pixels used up in
        // beginning it don't count.
        Pointers.Move(Finger, new Vector2(768, 350));
        m_loop.Step();
        Pointers.Move(Finger, new Vector2(768, 400));
        m_loop.Step();
        var (begun, changes) = (Top(), 0);
        for (var y = 400; y <= 6000; y += 20)
        {
            var was = pinned.Row<LeaderboardEntry>().Object.Active;
            Pointers.Move(Finger, new Vector2(768, y));
            m_loop.Step();
            changes += was == pinned.Row<LeaderboardEntry>().Object.Active ? 0 : 1;
            // At y = 420 the content has to stand 20 further than at 400, also in the frame in
            // which the pinned row appears or goes.
            Assert.Equal(begun + y - 400, Top(), 0.1f);
        }
        // Row 8 is in view at first and leaves once, which makes one change. Row 30 comes into
        // view and leaves again, which makes two.
        Assert.Equal(own == 8 ? 1 : 2, changes);
    }
}
