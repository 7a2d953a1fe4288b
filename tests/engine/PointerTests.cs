/*
 * Checks how mouse and touch input becomes presses, clicks, drags and drops on scene objects. The
 * tests put boxes on m_canvas, feed Input, step the headless loop and read what the listeners
 * told. Listeners and dragged things write into the one list m_told, so Expect sees the order
 * across objects and then empties it. Time matters: a thing that has just come up takes no press
 * for about a third of a second, so Box runs the loop on unless a test wants the thing fresh.
 */
using System.Numerics;

namespace Zorth.Engine.Tests;

public sealed class PointerTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new(1536, 1536);
    private readonly SceneObject m_canvas = new("Canvas", true);
    private readonly List<string> m_told = [];

    private sealed class Listener : Behaviour, IPointerPress, IPointerRelease, IPointerClick, IDrop
    {
        public List<string> Told = [];
        public bool PassesOn;

        private void Tell(string what, PointerEvent e)
        {
            Told.Add($"{Object.Name} {what}");
            if (PassesOn)
                e.PassOn();
        }

        public void OnPointerPress(PointerEvent e) => Tell("press", e);
        public void OnPointerRelease(PointerEvent e) => Tell("release", e);
        public void OnPointerClick(PointerEvent e) => Tell("click", e);
        public void OnDrop(PointerEvent e) => Tell("drop", e);
    }

    private sealed class Dragged : Behaviour, IBeginDrag, IDrag, IEndDrag
    {
        public List<string> Told = [];

        public void OnBeginDrag(PointerEvent e) => Told.Add($"{Object.Name} begin");
        /// <summary>
        /// Tells nothing, so the expected lists don't depend on how many frames a drag lasts.
        /// </summary>
        public void OnDrag(PointerEvent e) { }
        public void OnEndDrag(PointerEvent e) => Told.Add($"{Object.Name} end");
    }

    public PointerTests()
    {
        m_canvas.AddComponent<Canvas>();
        Scenes.Add(m_canvas);
    }

    public void Dispose() => m_loop.Dispose();

    private SceneObject Box(string name, SceneObject parent, Vector2 at, bool drags = false, bool listens = true, bool isSeen = true)
    {
        var o = SceneObject.Create(name, parent);
        o.Rect.AnchoredPosition = at;
        o.AddComponent<HitArea>();
        if (listens)
            o.AddComponent<Listener>().Told = m_told;
        if (drags)
            o.AddComponent<Dragged>().Told = m_told;
        if (isSeen)
            m_loop.Run(0.4);
        return o;
    }

    /// <summary>
    /// Takes one frame per call, so a press and its release never fall into the same one. 768 is
    /// the middle of the screen of 1536.
    /// </summary>
    private void Mouse(Vector2 fromMiddle, bool down)
    {
        Input.TellMouse(new Vector2(768) + fromMiddle);
        Input.TellButton(MouseButton.Left, down);
        m_loop.Step();
    }

    private void Expect(params string[] told)
    {
        Assert.Equal(told, m_told);
        m_told.Clear();
    }

    /// <summary>It stays held for as long as somebody asks in every frame, and what is pressed meanwhile presses nothing.</summary>
    [Fact]
    public void AHeldMouseTellsItsWayAndComesBack()
    {
        Box("button", m_canvas, Vector2.Zero);
        Mouse(default, false);
        for (var i = 1; i <= 3; i++)
        {
            Input.HoldMouse();
            // The pointer is told 50, 100 and 150 from the middle, yet its position stays and only
            // the step of 50 is given out. The last round presses the button and must reach
            // nothing.
            Mouse(new Vector2(50 * i, 0), i == 3);
            Assert.Equal((new Vector2(768), new Vector2(50, 0)), (Input.MousePosition, Input.MouseDelta));
        }
        // A frame in which nobody asks lets the mouse go.
        m_loop.Step();
        Assert.Equal((false, new Vector2(768), default), (Input.IsMouseHeld, Input.MousePosition, Input.MouseDelta));
        Mouse(default, false);
        Expect();
        Mouse(default, true);
        Expect("button press");
    }

    [Fact]
    public void AHeldMouseCountsTheHandsWayAtHalfResolutionAndWhenTheWindowFillsTheScreen()
    {
        var window = new Vector2(1536);
        float Move()
        {
            Input.HoldMouse();
            Input.TellMouseWay(new Vector2(50, 0), window);
            m_loop.Step();
            return Input.MouseDelta.X;
        }
        Assert.Equal(50, Move());
        Device.UseScreen(768, 768);
        Assert.Equal(50, Move());
        window *= 1.25f;
        // The tuple calls Move twice in order: the frame in which the window's size changes gives
        // no way, and the next one counts again.
        Assert.Equal((0, 50), (Move(), Move()));
    }

    [Fact]
    public void AClickGoesToTheNearestHandlerInFrontAndOnIfPassed()
    {
        var back = Box("back", m_canvas, Vector2.Zero);
        var row = Box("row", m_canvas, Vector2.Zero);
        // It can be hit but has no listener, so its parent row gets the events.
        var inner = Box("picture", row, Vector2.Zero, listens: false);
        Mouse(default, true);
        Mouse(default, false);
        Expect("row press", "row release", "row click");

        m_loop.Run(1);
        inner.AddComponent<Listener>(l => (l.Told, l.PassesOn) = (m_told, true));
        Mouse(default, true);
        Mouse(default, false);
        // Passed on, press and click reach the row as well, but the release stays with the
        // picture.
        Expect("picture press", "row press", "picture release", "picture click", "row click");

        // A part of the row that comes under the pointer meanwhile takes nothing away.
        inner.Active = false;
        m_loop.Run(1);
        Mouse(default, true);
        inner.Active = true;
        // A hand trembles.
        Mouse(Vector2.One, false);
        Expect("row press", "row release", "row click");

        row.Active = false;
        m_loop.Run(1);
        Mouse(default, true);
        // Gone before the release, it still learns that the press is over but gets no click.
        back.Active = false;
        Mouse(default, false);
        Expect("back press", "back release");
    }

    /// <summary>The seconds after which a player who presses in this rhythm reaches the thing; null if never within two.</summary>
    private double? PressUntilHeard(float beat, string heard)
    {
        for (var passed = 0.0; passed < 2;)
        {
            var began = m_loop.Time.GetUtcNow();
            Mouse(default, true);
            Mouse(default, false);
            if (m_told.Contains(heard))
                return passed;
            // The time that the two calls of Mouse took is taken off the wait, so that presses
            // begin one beat apart.
            m_loop.Run(beat - (m_loop.Time.GetUtcNow() - began).TotalSeconds);
            passed += beat;
        }
        return null;
    }

    /// <summary>Whether it was made, uncovered or renewed, and however steadily one clicks on.</summary>
    [Theory]
    [InlineData(0.15f)]
    [InlineData(0.22f)]
    [InlineData(0.28f)]
    [InlineData(0.45f)]
    public void WhatComesUpTakesAPressAfterAThirdOfASecond(float beat)
    {
        void ExpectDelay(string heard)
        {
            m_told.Clear();
            // Never heard counts as 9 and fails. With a beat of 0.45 the second press must do it,
            // as the third would come at 0.9.
            Assert.InRange(PressUntilHeard(beat, heard) ?? 9, 0.3, 0.7);
            // What is pressed too early must not fall through to the thing beneath.
            Assert.All(m_told, told => Assert.StartsWith(heard.Split(' ')[0], told));
        }
        var old = Box("old", m_canvas, Vector2.Zero);
        Assert.Equal(0, PressUntilHeard(beat, "old click"));
        var cover = Box("cover", m_canvas, Vector2.Zero, isSeen: false);
        ExpectDelay("cover click");
        cover.Active = false;
        ExpectDelay("old click");
        cover.Active = true;
        ExpectDelay("cover click");
        cover.Destroy();
        ExpectDelay("old click");
        // Starts the wait again though nothing has come or gone.
        Presses.Renew(m_canvas);
        ExpectDelay("old click");

        // What goes and comes back between two pictures hasn't come up.
        (old.Active, old.Active) = (false, true);
        m_told.Clear();
        Assert.Equal(0, PressUntilHeard(beat, "old click"));
    }

    private sealed class Price : Behaviour, IPrice
    {
        public bool IsToPay => true;
        public bool IsValuable => false;
    }

    [Fact]
    public void WhatCostsSomethingAlsoWaitsForAPause()
    {
        var clicks = 0;
        SceneObject Shop(string name, bool isSeen = false)
        {
            var made = Box(name, m_canvas, Vector2.Zero, isSeen: isSeen, listens: false);
            made.AddComponent<Button>().Clicked.Add(() => clicks++);
            // This child is what makes the button one that costs something.
            SceneObject.Create("Price", made).AddComponent<Price>();
            return made;
        }
        int Press(float beat, int times)
        {
            clicks = 0;
            for (var i = 0; i < times; i++)
            {
                Mouse(default, true);
                Mouse(default, false);
                // Mouse has already used two frames of 1/60 second.
                m_loop.Run(beat - 2 / 60f);
            }
            return clicks;
        }
        Shop("first", isSeen: true);
        Assert.Equal(4, Press(0.2f, 4));
        var second = Shop("second");
        // Eight presses last 1.6 seconds, well past the usual wait, but none of them follows a
        // pause.
        Assert.Equal(0, Press(0.2f, 8));
        m_loop.Run(0.3);
        Assert.Equal(4, Press(0.2f, 4));

        // What slides into the place of another wasn't meant either.
        second.Rect.AnchoredPosition = new Vector2(300, 0);
        // Now the first button lies under the pointer; it has been there for long, but still waits
        // for a pause.
        Assert.Equal(0, Press(0.2f, 4));
        m_loop.Run(0.3);
        Assert.Equal(4, Press(0.2f, 4));
    }

    [Fact]
    public void AHitchShowsNothingAndBattlesLentFingersAndWhatMovesWaitForNothing()
    {
        Box("new", m_canvas, Vector2.Zero, isSeen: false);
        // The machine was busy with it: that is no time in which anybody saw it.
        m_loop.FrameSeconds = 0.4f;
        // One frame of 0.4 seconds would be enough by the clock, yet the press afterwards must
        // find the thing too new.
        m_loop.Step();
        m_loop.FrameSeconds = 1 / 60f;
        Mouse(default, true);
        Mouse(default, false);
        Expect();
        // A press made by code goes to the named object at once, even while it is too new for the
        // mouse.
        Pointers.Press(900, m_canvas.Find("new")!, new Vector2(768));
        Pointers.Release(900);
        m_loop.Step(2);
        Expect("new press", "new release", "new click");

        var moving = Box("moving", m_canvas, new Vector2(300, 0));
        moving.Rect.AnchoredPosition = default;
        // It was seen elsewhere and costs nothing, so its change of place starts no wait.
        Mouse(default, true);
        Mouse(default, false);
        Expect("moving press", "moving release", "moving click");

        var battle = SceneObject.Create("battle", m_canvas);
        // On such a canvas even a thing made just now takes a press.
        battle.AddComponent<Canvas>().TakesEveryPress = true;
        Box("gun", battle, Vector2.Zero, isSeen: false);
        Mouse(default, true);
        Mouse(default, false);
        Expect("gun press", "gun release", "gun click");
    }

    [Fact]
    public void AListUnderAButtonTakesTheDragAndTheClickWithIt()
    {
        var list = Box("list", m_canvas, Vector2.Zero, drags: true, listens: false);
        Box("button", list, Vector2.Zero);
        Mouse(default, true);
        // A way of 5 is no drag yet; 30 is, and then the button is released without a click.
        Mouse(new Vector2(0, 5), true);
        Expect("button press");
        Mouse(new Vector2(0, 30), true);
        Expect("button release", "list begin");
        Mouse(default, false);
        // The drop goes to what lies under the pointer, the end to what was dragged.
        Expect("button drop", "list end");
    }

    [Fact]
    public void WhoTookPressAndDragGetsReleaseClickDropAndEndInThisOrder()
    {
        Box("stick", m_canvas, Vector2.Zero, drags: true);
        Mouse(default, true);
        Mouse(new Vector2(0, 30), true);
        Mouse(new Vector2(0, 30), false);
        // One object has both press and drag here, so the click isn't lost as it is for a button
        // on a list.
        Expect("stick press", "stick begin", "stick release", "stick click", "stick drop", "stick end");
    }

    [Fact]
    public void MasksGroupsAndCanvasesLetPointersThrough()
    {
        var window = SceneObject.Create("window", m_canvas);
        window.AddComponent<Mask>();
        // 200 from the middle lies outside the window, whose mask keeps the pointer from it.
        Box("hidden part", window, new Vector2(200, 0));
        Mouse(new Vector2(200, 0), true);
        Mouse(new Vector2(200, 0), false);
        Expect();

        var group = Box("ghost", m_canvas, Vector2.Zero).AddComponent<ControlGroup>();
        group.TakesPointers = false;
        Mouse(default, true);
        Mouse(default, false);
        Expect();

        // With the group open again, the canvas is the only one left to refuse the pointer.
        group.TakesPointers = true;
        var layer = group.Object.AddComponent<Canvas>();
        layer.TakesPointers = false;
        Mouse(default, true);
        Mouse(default, false);
        Expect();
    }

    [Fact]
    public void TwoFingersPressTwoThings()
    {
        Box("left", m_canvas, new Vector2(-200, 0));
        Box("right", m_canvas, new Vector2(200, 0));
        Input.TellTouches([new Input.Touch(0, new Vector2(568, 768)), new Input.Touch(1, new Vector2(968, 768))]);
        m_loop.Step();
        Expect("left press", "right press");
        // A finger missing from the list has been lifted; the other stays down and tells nothing.
        Input.TellTouches([new Input.Touch(1, new Vector2(968, 768))]);
        m_loop.Step();
        Expect("left release", "left click");
    }
}
