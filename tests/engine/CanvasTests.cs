/*
 * Checks how a Canvas turns a tree of graphics into painted quads: their order, fading, masking
 * and rebuilding, the room they find in the atlas, and keys that act as fingers. xUnit makes a new
 * instance for each test, so each has its own loop and canvas. A test puts objects under m_canvas,
 * steps the loop, and then reads CanvasDrawing.Painted or the Built counters of the small graphics
 * declared here. After a change it must step again before it looks.
 */
using System.Numerics;

namespace Zorth.Engine.Tests;

public sealed class CanvasTests : IDisposable
{
    /// <summary>
    /// A canvas is 1536 units high, so in this window a unit is a pixel, and what stands in the
    /// middle is at 768.
    /// </summary>
    private readonly HeadlessLoop m_loop = new(1536, 1536);
    private readonly SceneObject m_canvas = new("Canvas", true);

    private sealed class Patch : Graphic
    {
        public int Built;

        protected internal override float Reach => 0;

        protected internal override void Build(UiMesh mesh)
        {
            Built++;
            mesh.AddRectangle(Rect.Rect, Colour);
        }
    }

    /// <summary>Needs so much room in the atlas that what it put there first is thrown away.</summary>
    private sealed class Glutton : Graphic
    {
        public int Built;

        protected internal override void Build(UiMesh mesh)
        {
            mesh.AddRectangle(Rect.Rect, Colour);
            // Only the first build fills the atlas until its generation changes. If the second did
            // so too, each rebuild would call for another.
            for (var before = UiAtlas.Generation; Built == 0 && UiAtlas.Generation == before;)
                UiAtlas.Put(1000, 1000, new byte[4_000_000]);
            Built++;
        }
    }

    /// <summary>As large as the pictures of a full screen of 3840 x 2160, all seen at once.</summary>
    private sealed class Feast : Graphic
    {
        private static readonly byte[] s_pixels = new byte[4_000_000];

        public int Built;

        protected internal override void Build(UiMesh mesh)
        {
            Built++;
            // Each picture has 1000 x 1000 pixels of four bytes and is put separately, so it needs
            // a place of its own though the bytes are the same.
            for (var i = 0; i < 20; i++)
                mesh.AddQuad(Rect.Rect, UiAtlas.Put(1000, 1000, s_pixels), 0xFFFFFFFF);
        }
    }

    public CanvasTests()
    {
        m_canvas.AddComponent<Canvas>();
        Scenes.Add(m_canvas);
    }

    public void Dispose() => m_loop.Dispose();

    private static Patch Make(SceneObject parent, string colour, float x = 0)
    {
        var o = SceneObject.Create(colour, parent);
        o.Rect.AnchoredPosition = new Vector2(x, 0);
        return o.AddComponent<Patch>(p => p.Colour = Colour.Parse(colour));
    }

    /// <summary>The colours of all painted quads, those in front last.</summary>
    private List<string> Painted()
    {
        m_loop.Step();
        var colours = new List<string>();
        // A quad has four vertices, and the first one's colour stands for all of it.
        for (var i = 0; i < CanvasDrawing.Painted.Length; i += 4)
            colours.Add($"{CanvasDrawing.Painted[i].Colour:X8}");
        return colours;
    }

    /// <summary>
    /// The highest byte is printed first, so the digits read alpha, blue, green, red: #FF0000
    /// becomes FF0000FF.
    /// </summary>
    private const string Red = "FF0000FF", Green = "FF00FF00", Blue = "FFFF0000";

    [Fact]
    public void TreeOrderIsDrawingOrderButForCanvasesWithAnOrderOfTheirOwn()
    {
        var red = Make(m_canvas, "#FF0000");
        // Depth must not matter: red stays behind the others although it is moved along Z.
        red.Transform.LocalPosition = new Vector3(0, 0, 500);
        Make(red.Object, "#00FF00");
        Make(m_canvas, "#0000FF");
        Assert.Equal([Red, Green, Blue], Painted());
        Assert.Equal(1, CanvasDrawing.Calls);

        // A canvas within the canvas keeps its place in the tree until it gets an Order; then it
        // moves with its children, so green goes to the front along with red.
        var layer = red.Object.AddComponent<Canvas>();
        Assert.Equal([Red, Green, Blue], Painted());
        layer.Order = 5;
        Assert.Equal([Blue, Red, Green], Painted());
        layer.UseTreeOrder();
        Assert.Equal([Red, Green, Blue], Painted());
    }

    [Fact]
    public void GroupsFadePremultipliedAndMasksCutTheCorners()
    {
        var window = SceneObject.Create("Window", m_canvas);
        window.Rect.SizeDelta = new Vector2(100);
        window.AddComponent<Mask>();
        Make(window, "#FF0000", 75);
        Assert.Equal([Red], Painted());
        // The window reaches from 718 to 818 and the patch, 100 wide, from 793 to 893. The mask
        // cuts it at 818, which leaves 768 + 25 to 768 + 50.
        var xs = CanvasDrawing.Painted.ToArray().Select(v => v.Position.X).Distinct().Order();
        Assert.Equal([768 + 25f, 768 + 50f], xs);

        // Premultiplied, half opacity halves the red as well as the alpha: both go from FF to 7F.
        // At zero no quad is painted at all.
        window.AddComponent<ControlGroup>().Opacity = 0.5f;
        Assert.Equal(["7F00007F"], Painted());
        window.Get<ControlGroup>()!.Opacity = 0;
        Assert.Empty(Painted());
    }

    [Fact]
    public void AGraphicWhosePivotMovesIsDrawnWhereItStands()
    {
        var patch = Make(m_canvas, "#FF0000");
        // Draws it once with the old pivot, so that the move has to correct something already
        // built.
        Painted();
        patch.Rect.Pivot = Vector2.Zero;
        Painted();
        Assert.Equal([768, 768 + 100f], CanvasDrawing.Painted.ToArray().Select(v => v.Position.X).Distinct().Order());
    }

    [Fact]
    public void OnlyWhatIsSeenAndChangedIsBuilt()
    {
        var away = Make(m_canvas, "#FF0000", 5000);
        var here = Make(m_canvas, "#00FF00");
        m_loop.Step(3);
        Assert.Equal((0, 1), (away.Built, here.Built));
        // Coming into view costs the first build, while moving what is already built costs none;
        // only the new size below does.
        away.Object.Rect.AnchoredPosition = Vector2.Zero;
        here.Object.Rect.AnchoredPosition = new Vector2(10);
        m_loop.Step(3);
        Assert.Equal((1, 1), (away.Built, here.Built));
        here.Object.Rect.SizeDelta = new Vector2(50);
        m_loop.Step(3);
        Assert.Equal(2, here.Built);
    }

    [Fact]
    public void KeysLendAFingerWhereverTheControlStandsUnlessAScreenFillsTheWindow()
    {
        var stick = Make(m_canvas, "#FF0000").Object;
        stick.AddComponent<Slider>();
        var button = Make(m_canvas, "#00FF00", 300).Object;
        var clicks = 0;
        button.AddComponent<Button>().Clicked.Add(() => clicks++);
        button.AddComponent<KeyFinger>().SetKeys(press: Key.Space);
        stick.AddComponent<KeyFinger>(k => k.Reach = 0.25f).SetKeys(left: Key.A, right: Key.D);

        void Tap(Key key)
        {
            Input.TellKey(key, true);
            m_loop.Step(4);
            Input.TellKey(key, false);
            m_loop.Step(4);
        }

        Tap(Key.Space);
        Tap(Key.D);
        Assert.Equal((1, 0.75f), (clicks, stick.Require<Slider>().Value));
        // From 0.75 a step of 0.25 would lead to 0.5. That it ends at 0.25 shows that the finger
        // reaches out from the middle each time.
        Tap(Key.A);
        Assert.Equal(0.25f, stick.Require<Slider>().Value, 0.001f);

        // Neither a patch on top of the button nor a place far outside the window stops the key,
        // so two more clicks come. Only the patch of 4000, which covers the whole window, does.
        Make(m_canvas, "#0000FF", 300).Object.Rect.SizeDelta = new Vector2(400);
        Tap(Key.Space);
        button.Rect.AnchoredPosition = new Vector2(5000);
        Tap(Key.Space);
        Assert.Equal(3, clicks);
        Make(m_canvas, "#0000FF").Object.Rect.SizeDelta = new Vector2(4000);
        Tap(Key.Space);
        Assert.Equal(3, clicks);
    }

    /// <summary>Else a text would lack its first letters until it changes.</summary>
    [Fact]
    public void WhatTheAtlasForgotHalfWayIsBuiltAgain()
    {
        var glutton = SceneObject.Create("Glutton", m_canvas).AddComponent<Glutton>();
        m_loop.Step();
        Assert.Equal(2, glutton.Built);
        m_loop.Step();
        Assert.Equal(2, glutton.Built);
    }

    [Fact]
    public void AllThatIsSeenAtOnceFindsRoom()
    {
        var feast = SceneObject.Create("Feast", m_canvas).AddComponent<Feast>();
        m_loop.Step();
        var (built, generation) = (feast.Built, UiAtlas.Generation);
        m_loop.Step();
        Assert.Equal((built, generation), (feast.Built, UiAtlas.Generation));
        Assert.Equal(20, Enumerable.Range(0, 20).Select(i => CanvasDrawing.Painted[i * 4].Uv).Distinct().Count());
    }
}
