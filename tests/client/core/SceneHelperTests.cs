/*
 * Tests the helpers around scene objects: singletons, object pools, searches through descendants,
 * rectangle placement and gamepad input. A HeadlessLoop lives as long as each test, and Step moves
 * it on by a frame where a result is only due then. The two component singletons follow opposite
 * rules, since the latest scene singleton wins while the first persistent one stays.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class SceneHelperTests : IDisposable
{
    private sealed class Screen : SingletonBehaviour<Screen>;

    private sealed class Session : SingletonPersistentBehaviour<Session>;

    private sealed class Texts : Singleton<Texts>;

    private readonly HeadlessLoop m_loop = new();

    public void Dispose() => m_loop.Dispose();

    [Fact]
    public void TheLatestSceneSingletonCounts()
    {
        Assert.Null(Screen.Instance);
        var warnings = new List<string>();
        // A named function, so that the same handler can be taken off again. It listens only while
        // the two components are made.
        void Note(LogLevel level, string line) => warnings.Add(line);
        Log.Written += Note;
        var first = SceneObject.Create("a").AddComponent<Screen>();
        var second = SceneObject.Create("b").AddComponent<Screen>();
        Log.Written -= Note;
        Assert.StartsWith("Creating multiple instances of SingletonBehaviour<", Assert.Single(warnings));
        // Destroying the older one must not clear Instance, which already belongs to the second.
        first.Object.DestroyNow();
        Assert.Same(second, Screen.Instance);
        second.Object.DestroyNow();
        Assert.Null(Screen.Instance);
        Assert.Same(Texts.Instance, Texts.Instance);
    }

    [Fact]
    public void TheFirstPersistentSingletonStays()
    {
        var first = SceneObject.Create("a").AddComponent<Session>();
        var copy = SceneObject.Create("b").AddComponent<Session>();
        // The surplus copy is checked only after a frame, while the first remains the instance.
        m_loop.Step();
        Assert.Same(first, Session.Instance);
        Assert.False(copy.IsAlive());
        // Once the holder is destroyed the place is free, and the next one created takes it.
        first.Object.DestroyNow();
        Assert.Null(Session.Instance);
        Assert.Same(SceneObject.Create("c").AddComponent<Session>(), Session.Instance);
    }

    [Fact]
    public void PoolsHandOutWhatCameBackLast()
    {
        var template = new SceneObject("Number");
        var pool = new GameObjectPool(template, 2);
        Assert.True(template.Active);
        // Both clones are made in advance and wait inactive at the root of the scene, while the
        // template itself stays active.
        Assert.Equal(2, Scenes.Roots.Count(o => o is { Name: "Number(Clone)", Active: false }));
        var (a, b) = (pool.Alloc(), pool.Alloc());
        Assert.True(a.Active && b.Active);
        // The pool was made with 2, so a third request must create another object instead of
        // failing.
        var c = pool.Alloc();
        c.SetParent(a);
        // The object comes back inactive and without its parent. Otherwise it would share the fate
        // of a while waiting in the pool.
        pool.Free(c, true);
        Assert.Null(c.Parent);
        Assert.False(c.Active);
        Assert.Same(c, pool.Alloc());
    }

    [Fact]
    public void DescendantsAreFoundLevelByLevel()
    {
        var root = SceneObject.Create("A");
        var deep = SceneObject.Create("Slot1", SceneObject.Create("B", root));
        var near = SceneObject.Create("Slot2", SceneObject.Create("C", root));
        SceneObject.Create("Slot1", near);
        // There are two objects named Slot1, two and three levels below the root, and the nearer
        // one must be found.
        Assert.Same(deep, root.FindRecursive("Slot1"));
        Assert.Same(deep, root.FindRecursiveRegEx("^Slot"));
        // The pattern may match anywhere in a name, and the root's own name is not among the
        // results.
        Assert.Equal(["Slot1", "Slot2", "Slot1"], root.FindAllRecursiveRegEx("lot").Select(o => o.Name));
        Assert.Equal("A/B/Slot1", deep.GetFullPath());
        // The flag passes the layer on to children, while the neighbouring branch keeps layer 0.
        near.SetLayer(3, true);
        Assert.Equal([3, 3, 0], [near.Layer, near.Children[0].Layer, deep.Layer]);
    }

    [Theory]
    [InlineData(RectEdge.Left, 10, 60)]
    [InlineData(RectEdge.Right, 10, 340)]
    public void RectanglesKeepTheirAnchorsWhenMovedToAnEdge(RectEdge edge, float inset, float x)
    {
        var parent = new SceneObject("parent", rect: true);
        parent.Rect.SizeDelta = new Vector2(400, 300);
        var child = SceneObject.Create("child", parent);
        (child.Rect.AnchorMin, child.Rect.AnchorMax, child.Rect.SizeDelta) = (Vector2.Zero, Vector2.Zero, new(100, 50));
        // The child is 100 wide and placed by its centre. From the left that is 10 + 50 = 60, from
        // the right 400 - 10 - 50 = 340. Both count from the parent's left side, where the anchors
        // stay.
        child.Rect.SetInsetWithCurrentAnchors(edge, inset);
        Assert.Equal(x, child.Rect.AnchoredPosition.X);
    }

    [Fact]
    public void GamepadsAreSettledAtTheFirstQuestion()
    {
        JoystickInput.Initialize();
        var buttons = new bool[18];
        buttons[(int)PadButton.B] = true;
        // The raw value 1.7 at index 4 later reads as TriggerRight, cut to 1.
        Input.TellGamepads(["NVIDIA Controller v2"], [0, 0, 0, 0, 1.7f], buttons);
        Assert.Equal(0, JoystickInput.GetAxis(JoystickInput.Axis.TriggerLeft));
        Assert.StartsWith("StickLeftX 0\n", JoystickInput.Print());
        JoystickInput.Initialize();
        m_loop.Step();
        Assert.Equal(1, JoystickInput.GetAxis(JoystickInput.Axis.TriggerRight));
        Assert.True(JoystickInput.GetButtonDown(JoystickInput.Button.KeyB));
        m_loop.Step();
        // The button is still held, but "down" is true only in the frame in which the press
        // arrives.
        Assert.False(JoystickInput.GetButtonDown(JoystickInput.Button.KeyB));
        Assert.False(JoystickInput.IsPresent);
        Input.TellGamepads([], [], []);
        // Gamepad state is static, so the pads are removed and the mapping is reset for later
        // tests.
        JoystickInput.Initialize();
    }
}
