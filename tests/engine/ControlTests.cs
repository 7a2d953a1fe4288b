/*
 * Checks the controls, namely toggles, buttons, input fields and scroll views, by feeding them
 * input as a player would. Input.Tell... calls queue what the devices report, and the next step of
 * the loop hands it to the controls, so a press and its release mostly get a step each. Some tests
 * call Click, Activate or Set directly, which takes effect without a step. Each test has a loop
 * and a canvas of its own, with the centre of the window at 768, 768.
 */
using System.Numerics;

namespace Zorth.Engine.Tests;

public sealed class ControlTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new(1536, 1536);
    private readonly SceneObject m_canvas = new("Canvas", true);

    public ControlTests()
    {
        m_canvas.AddComponent<Canvas>();
        Scenes.Add(m_canvas);
    }

    public void Dispose() => m_loop.Dispose();

    /// <summary>
    /// Names the object after its component and puts it in the middle of the canvas unless a parent
    /// is given.
    /// </summary>
    private T Make<T>(SceneObject? parent = null) where T : Component, new() => SceneObject.Create(typeof(T).Name, parent ?? m_canvas).AddComponent<T>();

    [Fact]
    public void InAGroupOffIsToldBeforeOnAndCodeTellsNothing()
    {
        var group = Make<ToggleGroup>();
        var told = new List<string>();
        Toggle Add(string name)
        {
            var toggle = Make<Toggle>();
            toggle.Group = group;
            toggle.Changed.Add(on => told.Add($"{name} {on}"));
            return toggle;
        }
        var (a, b) = (Add("a"), Add("b"));
        // Set from code, the value changes without a word to the listeners; only the click below
        // is told, first to the one that goes off.
        a.Value = true;
        Assert.Empty(told);
        b.Click();
        Assert.Equal(["a False", "b True"], told);
        // A click on the toggle that is on would leave the group empty, so it stays on until
        // MayBeEmpty allows that.
        b.Click();
        Assert.True(b.Value);
        group.MayBeEmpty = true;
        b.Click();
        Assert.False(b.Value);
    }

    [Fact]
    public void AButtonTakesNoPressBeforeTheLastIsAnswered()
    {
        var button = Make<Button>();
        button.Object.AddComponent<HitArea>();
        var (clicks, isAnswered) = (0, false);
        button.Clicked.Add(() =>
        {
            clicks++;
            // Until this condition holds, further presses are dropped: of the two clicks below
            // only the first counts.
            Presses.Await(() => isAnswered);
        });
        button.Click();
        button.Click();
        Assert.Equal(1, clicks);
        isAnswered = true;
        button.Click();
        Assert.Equal(2, clicks);

        // Who clicks twice hasn't seen the answer, however soon it came; who clicks again has.
        void Click()
        {
            // Down and up get a frame each, at the centre, where the button stands.
            foreach (var down in (bool[])[true, false])
            {
                Input.TellMouse(new Vector2(768));
                Input.TellButton(MouseButton.Left, down);
                m_loop.Step();
            }
        }
        m_loop.Run(0.5);
        // The condition is already true here, so it isn't what swallows the second click; that one
        // simply comes too soon after the first. After half a second the next one counts again.
        Click();
        Click();
        Assert.Equal(3, clicks);
        m_loop.Run(0.5);
        Click();
        Assert.Equal(4, clicks);
    }

    /// <summary>Wherever it stands: on a control's own object it may come before the control or after it.</summary>
    [Fact]
    public void AGroupSwitchesControlsOff()
    {
        var outer = Make<ControlGroup>();
        var button = Make<Button>(outer.Object);
        var clicks = 0;
        button.Clicked.Add(() => clicks++);
        outer.Interactable = false;
        m_loop.Step();
        Assert.Equal(ControlState.Off, button.State);
        // Dropped, as the group is off. The click after switching it on counts at once, although
        // State follows only with the next step.
        button.Click();
        outer.Interactable = true;
        button.Click();
        Assert.Equal(1, clicks);
        m_loop.Step();
        Assert.Equal(ControlState.Normal, button.State);
        // This group comes after the button on the same object, while the one above stood on the
        // parent.
        button.Object.AddComponent<ControlGroup>().Interactable = false;
        m_loop.Step();
        Assert.Equal(ControlState.Off, button.State);
    }

    [Fact]
    public void TabLeadsFromFieldToFieldAsOneReads()
    {
        // The last is covered by the first.
        var fields = new[] { (0, 10), (0, 190), (150, 190), (10, 10) }.Reverse().Select(place =>
        {
            var field = Make<InputField>();
            field.Object.AddComponent<HitArea>();
            field.Object.Rect.AnchoredPosition = new Vector2(place.Item1, place.Item2);
            return field;
        }).Reverse().ToList();
        fields[1].Activate();
        // Y points up, so the row at 190 is read first: from its left field (1) to its right one
        // (2), then down to 0 and round again to 1. Field 3 is covered and must be passed over.
        foreach (var next in new[] { 2, 0, 1 })
        {
            Input.TellKey(Key.Tab, true);
            m_loop.Step();
            Input.TellKey(Key.Tab, false);
            m_loop.Step();
            Assert.True(fields[next].IsTyping);
        }
    }

    [Fact]
    public void AFieldTakesWhatItsFilterAndLimitAllow()
    {
        var field = Make<InputField>();
        var told = new List<string>();
        field.Changed.Add(text => told.Add(text));
        field.Limit = 5;
        // A zero character drops the letter, and any other takes its place. So "axbc" becomes
        // "ABC".
        field.Filter = (_, _, c) => c == 'x' ? '\0' : char.ToUpperInvariant(c);
        field.Text = "";
        Assert.Empty(told);

        field.Activate();
        Input.TellTyped("axbc");
        m_loop.Step();
        Assert.Equal("ABC", field.Text);
        // Typed text and keys are told separately: a letter alone presses no key.
        Assert.False(Input.IsDown(Key.A));

        // Three of five places are taken, so only the first two letters fit. They pass the filter
        // like typed ones and become capitals.
        Device.Clipboard = "de\nfg";
        Input.TellKey(Key.LeftControl, true);
        Input.TellKey(Key.V, true);
        m_loop.Step();
        Assert.Equal("ABCDE", field.Text);
        Input.TellKey(Key.LeftControl, false);
        Input.TellKey(Key.V, false);
        Input.TellKey(Key.Backspace, true);
        m_loop.Step();
        Assert.Equal("ABCD", field.Text);

        var submitted = "";
        field.Submitted.Add(text => submitted = text);
        // Letter and Enter come in the same frame. The letter must be taken first, or "ABCD" would
        // be submitted.
        Input.TellTyped("e");
        Input.TellKey(Key.Enter, true);
        m_loop.Step();
        Assert.Equal("ABCDE", submitted);
        Assert.False(field.IsTyping);
    }

    /// <summary>A battle ends, and its last keys still come when a dialog asks for a name.</summary>
    [Fact]
    public void AFieldThatOpensByItselfTakesNoKeyBeforeItWasSeen()
    {
        // Tells a key and, if it goes down, its letter, then lets a tenth of a second pass.
        void Type(Key key, string letter, bool down)
        {
            Input.TellKey(key, down);
            if (down)
                Input.TellTyped(letter);
            m_loop.Run(0.1);
        }
        // Held since before the field exists, and let go only while it is open.
        Type(Key.W, "w", true);
        var field = Make<InputField>();
        field.IsOnlyField = true;
        field.Activate();
        m_loop.Run(0.5);
        // The player hasn't noticed yet, and still steers and aims.
        Type(Key.F, "f", true);
        Type(Key.F, "f", false);
        Type(Key.W, "w", false);
        Type(Key.Space, " ", true);
        Type(Key.Space, " ", false);
        m_loop.Run(0.4);
        Assert.Equal("", field.Text);
        // Switching the object off and on and activating the field again makes it open anew, so
        // the early keys are ignored once more.
        field.Object.Active = false;
        m_loop.Step();
        field.Object.Active = true;
        field.Activate();
        Type(Key.W, "w", true);
        Type(Key.W, "w", false);
        Type(Key.D, "d", true);
        m_loop.Run(0.2);
        // Still held, it repeats.
        Input.TellRepeat(Key.D);
        Input.TellTyped("d");
        m_loop.Step();
        Type(Key.D, "d", false);
        // A new press, more than half a second after the second opening, is the first to write.
        // The D before it was pressed too early, so its repeat stays silent as well.
        Type(Key.A, "a", true);
        Assert.Equal(("a", true), (field.Text, field.IsTyping));
    }

    [Fact]
    public void KeysAreNamedByWhatIsPrintedOnThemAndShortcutsGoByThat()
    {
        var field = Make<InputField>();
        var names = 0;
        void Count() => names++;
        KeyNames.Changed += Count;
        // On a French keyboard, the first press tells.
        foreach (var (place, letter) in new[] { (Key.W, "z"), (Key.Q, "a"), (Key.A, "q"), (Key.E, "ê"), (Key.D, "d") })
        {
            Input.TellKey(place, true);
            Input.TellTyped(letter);
            m_loop.Step();
            Input.TellKey(place, false);
            m_loop.Step();
        }
        KeyNames.Changed -= Count;
        Assert.Equal(("Z", "A", "Q", "E", "D", "S", 3), (KeyNames.Of(Key.W), KeyNames.Of(Key.Q), KeyNames.Of(Key.A), KeyNames.Of(Key.E), KeyNames.Of(Key.D), KeyNames.Of(Key.S), names));

        field.Text = "all";
        field.Activate();
        Input.TellKey(Key.LeftControl, true);
        // The key in the place of Q is now named A, so with Control it selects all and Backspace
        // empties the field. Going by place, it would select nothing, and "al" would be left.
        Input.TellKey(Key.Q, true);
        m_loop.Step();
        Input.TellKey(Key.LeftControl, false);
        Input.TellKey(Key.Q, false);
        Input.TellKey(Key.Backspace, true);
        m_loop.Step();
        Assert.Equal("", field.Text);
    }

    [Fact]
    public void KeysThatWereDownBeforeWriteNothingUntilTheyAreLetGo()
    {
        var field = Make<InputField>();
        field.Object.Rect.AnchoredPosition = new Vector2(500);
        // Without a key only letters arrive, as when a key that is already down repeats.
        void Type(string letters, Key key = Key.None)
        {
            if (key != Key.None)
                Input.TellKey(key, true);
            Input.TellTyped(letters);
            m_loop.Step();
        }
        Input.TellKey(Key.W, true);
        Input.TellKey(Key.Enter, true);
        m_loop.Step();
        field.Activate();
        // The Enter held from before repeats too, and must not submit: the field is still typing
        // below.
        Input.TellRepeat(Key.Enter);
        Type("w");
        Type("ww");
        Assert.Equal(("", true), (field.Text, field.IsTyping));
        // In one frame comes a repeat of the old W and a fresh A. Only the "a" is written, and its
        // own repeat in the next frame is, too.
        Type("wa", Key.A);
        Type("a");
        Input.TellKey(Key.W, false);
        m_loop.Step();
        // Let go and pressed again, W writes like any other key: "aa" becomes "aaw".
        Type("w", Key.W);
        Assert.Equal("aaw", field.Text);

        // In a slow frame a key repeats and is let go.
        field.Deactivate();
        field.Activate();
        // The release arrives in the same frame as the letters. They still belong to the press
        // from before the activation, so they must not be written.
        Input.TellKey(Key.W, false);
        Type("ww");
        Assert.Equal("aaw", field.Text);
    }

    [Fact]
    public void AKeyHammeredInSlowFramesIsPressedAsOftenAndUpAtTheEnd()
    {
        var presses = 0;
        for (var frame = 0; frame < 9; frame++)
        {
            // Two taps in each of the first two frames make four. WasPressed can tell only one
            // press a frame, so the rest must be carried over into the empty frames that follow.
            for (var tap = 0; frame < 2 && tap < 2; tap++)
            {
                Input.TellKey(Key.W, true);
                Input.TellKey(Key.W, false);
            }
            m_loop.Step();
            presses += Input.WasPressed(Key.W) ? 1 : 0;
        }
        Assert.Equal((4, false), (presses, Input.IsDown(Key.W)));
    }

    [Fact]
    public void OnlyWhatCanBeClickedTakesTheKeysFromAField()
    {
        var (field, ground, button) = (Make<InputField>(), Make<HitArea>(), Make<Button>());
        button.Object.AddComponent<HitArea>();
        ground.Object.Rect.AnchoredPosition = new Vector2(300, 0);
        button.Object.Rect.AnchoredPosition = new Vector2(-300, 0);
        field.Activate();
        // The bare hit area comes first, since the field must still be typing after it; the button
        // then ends that.
        foreach (var (place, isTyping) in new[] { (300, true), (-300, false) })
        {
            Input.TellMouse(new Vector2(768 + place, 768));
            Input.TellButton(MouseButton.Left, true);
            m_loop.Step();
            Input.TellButton(MouseButton.Left, false);
            m_loop.Step();
            Assert.Equal(isTyping, field.IsTyping);
        }
    }

    private ScrollView MakeScroll(float contentHeight)
    {
        var view = Make<ScrollView>();
        view.Object.Rect.SizeDelta = new Vector2(200);
        view.Object.AddComponent<HitArea>();
        // Anchored and pivoted at the top edge and as wide as its parent. So Y is 0 at the top of
        // the list and grows as one scrolls down, as far as the content's height less 200.
        var content = SceneObject.Create("Content", view.Object).Rect;
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new Vector2(0, 1), Vector2.One, new Vector2(0.5f, 1));
        content.SizeDelta = new Vector2(0, contentHeight);
        view.Content = content;
        view.Horizontal = false;
        // Lets layout and view settle before a test measures or drags.
        m_loop.Step(2);
        return view;
    }

    [Fact]
    public void AListIsDraggedFlungAndSpringsBack()
    {
        var view = MakeScroll(1000);
        Assert.Equal(1, view.VerticalPosition, 0.001f);
        var middle = new Vector2(768);
        Input.TellMouse(middle);
        Input.TellButton(MouseButton.Left, true);
        m_loop.Step();
        // Moves the mouse up by 100 in five frames.
        for (var i = 1; i <= 5; i++)
        {
            Input.TellMouse(middle + new Vector2(0, 20 * i));
            m_loop.Step();
        }
        // The list may lag behind the mouse by up to 40, but never run ahead of it.
        Assert.InRange(view.Content!.AnchoredPosition.Y, 60, 100);
        var atRelease = view.Content.AnchoredPosition.Y;
        Input.TellButton(MouseButton.Left, false);
        // Nothing holds it now, so it is its own speed that carries it on.
        m_loop.Step(5);
        Assert.True(view.Content.AnchoredPosition.Y > atRelease + 20);

        view.StopMovement();
        // Pulled 90 beyond the top, where only the spring can bring it back.
        view.Content.AnchoredPosition = new Vector2(0, -90);
        m_loop.Run(1.5);
        Assert.Equal(0, view.Content.AnchoredPosition.Y, 2f);

        // Position 1 is the top and 0 the bottom: 1000 of content in a window of 200 leaves a way
        // of 800.
        view.VerticalPosition = 0;
        Assert.Equal(800, view.Content.AnchoredPosition.Y, 0.01f);
    }

    /// <summary>
    /// A content of 80 fits the window of 200, one of 1000 doesn't. The viewport narrows only if
    /// the bar is shown and takes room: 200 less 15 for the bar and 5 for the spacing is 180.
    /// </summary>
    [Theory]
    [InlineData(ScrollView.BarVisibility.Permanent, 80, true, 200)]
    [InlineData(ScrollView.BarVisibility.Permanent, 1000, true, 200)]
    [InlineData(ScrollView.BarVisibility.AutoHide, 80, false, 200)]
    [InlineData(ScrollView.BarVisibility.AutoHide, 1000, true, 200)]
    [InlineData(ScrollView.BarVisibility.AutoHideAndExpandViewport, 80, false, 200)]
    [InlineData(ScrollView.BarVisibility.AutoHideAndExpandViewport, 1000, true, 180)]
    public void AScrollbarStaysHidesOrGivesItsRoomBack(ScrollView.BarVisibility visibility, float contentHeight, bool isShown, float width)
    {
        var view = MakeScroll(contentHeight);
        var viewport = SceneObject.Create("Viewport", view.Object).Rect;
        viewport.Fill();
        view.Content!.Object.SetParent(viewport.Object);
        var bar = SceneObject.Create("Bar", view.Object).AddComponent<Scrollbar>();
        bar.Object.Rect.SetInset(RectEdge.Right, 0, 15);
        (view.Viewport, view.VerticalBar, view.VerticalBarVisibility, view.VerticalBarSpacing) = (viewport, bar, visibility, 5);
        m_loop.Step(2);

        Assert.Equal((isShown, width), (bar.Object.Active, viewport.Width));
        bar.Set(0, true);
        Assert.Equal(0, view.VerticalPosition, 0.001f);
        // Once taken from the view, the bar must not move it any more: the list stays at 1
        // although the bar goes to 0.5. A content that fits reads 0 whatever is set.
        view.VerticalBar = null;
        view.VerticalPosition = 1;
        bar.Set(0.5f, true);
        Assert.Equal(contentHeight > 200 ? 1 : 0, view.VerticalPosition, 0.001f);
    }

    [Fact]
    public void WithoutInertiaAListStopsWhereItIsLetGo()
    {
        var view = MakeScroll(1000);
        view.Inertia = false;
        view.Velocity = new Vector2(0, 500);
        m_loop.Step(5);
        // Without inertia the speed is dropped before it moves anything.
        Assert.Equal((Vector2.Zero, 0), (view.Velocity, view.Content!.AnchoredPosition.Y));

        // The slower the spring, the longer the way back.
        float AfterPull(float elasticity)
        {
            view.Elasticity = elasticity;
            view.Content.AnchoredPosition = new Vector2(0, -90);
            m_loop.Step(10);
            return view.Content.AnchoredPosition.Y;
        }
        // Both pulls start at -90, so the greater number is nearer to the top. After ten frames
        // the spring of 0.1 must be more than 20 ahead.
        Assert.True(AfterPull(1) < AfterPull(0.1f) - 20);
    }

    [Fact]
    public void WhatFitsItsWindowReadsAsTheEndAtWhichItLies()
    {
        var view = MakeScroll(80);
        Assert.False(view.NeedsVertical);
        // It lies at the top, where a long list would read 1, yet with no way to scroll it reads
        // 0.
        Assert.Equal(0, view.VerticalPosition);
    }
}
