/*
 * Checks when components are told of their life, how objects are copied and destroyed, how scenes
 * change, how routines run, and how angles turn. Teller and the routines write each event into
 * s_told, and a test compares Told(), which joins and empties the list, with the exact sequence it
 * expects. The list is static because nested classes write to it, so the constructor empties it
 * before each test. What happens at once is checked before m_loop.Step(), what waits for a frame
 * after it.
 */
using System.Collections;

namespace Zorth.Engine.Tests;

public sealed class LifecycleTests : IDisposable
{
    private static readonly List<string> s_told = [];
    private readonly HeadlessLoop m_loop = new();

    public LifecycleTests() => s_told.Clear();

    public void Dispose() => m_loop.Dispose();

    private class Teller : Behaviour
    {
        [Bound] public string Name = "";
        /// <summary>
        /// Creating and Updating let a test step in at the very moment of the call, as when one
        /// object switches off another while both wake.
        /// </summary>
        public Action? Creating;
        public Action? Updating;

        private void Tell(string what) => s_told.Add($"{Name}.{what}");

        protected internal override void OnCreate()
        {
            Tell("create");
            Creating?.Invoke();
        }

        protected internal override void OnEnable() => Tell("enable");
        protected internal override void OnStart() => Tell("start");
        protected internal override void OnUpdate()
        {
            Tell("update");
            Updating?.Invoke();
        }

        protected internal override void OnLateUpdate() => Tell("late");
        protected internal override void OnDisable() => Tell("disable");
        protected internal override void OnDestroy() => Tell("destroy");
    }

    [UpdateOrder(-5)]
    private sealed class EarlyTeller : Teller;

    /// <summary>
    /// The name is set in the callback, which runs before OnCreate; set afterwards, the first event
    /// would lack it.
    /// </summary>
    private static Teller Add(SceneObject o, string name) => o.AddComponent<Teller>(t => t.Name = name);

    private static string Told()
    {
        var all = string.Join(" ", s_told);
        s_told.Clear();
        return all;
    }

    [Fact]
    public void WakesInTwoWalksParentFirstAndOnlyOnce()
    {
        var parent = new SceneObject("parent") { Active = false };
        var child = new SceneObject("child");
        child.SetParent(parent);
        Add(parent, "p");
        Add(child, "c");
        Scenes.Add(parent);
        Assert.Equal("", Told());
        // All creates come before the first enable, so in OnEnable a parent can count on its
        // children having been created.
        parent.Active = true;
        Assert.Equal("p.create c.create p.enable c.enable", Told());
        m_loop.Step();
        Assert.Equal("p.start c.start p.update c.update p.late c.late", Told());
        // Off and on again repeats disable and enable, but not create.
        parent.Active = false;
        parent.Active = true;
        Assert.Equal("p.disable c.disable p.enable c.enable", Told());
    }

    [Fact]
    public void WhoIsSwitchedOffBeforeItsTurnIsPassedOver()
    {
        var parent = new SceneObject("parent");
        var child = new SceneObject("child");
        child.SetParent(parent);
        // Switched off by its parent's OnCreate, the child is passed over in both walks and tells
        // nothing.
        Add(parent, "p").Creating = () => child.Active = false;
        Add(child, "c");
        Scenes.Add(parent);
        Assert.Equal("p.create p.enable", Told());
    }

    [Fact]
    public void WhoWakesInAnUpdateIsStartedAtOnceButUpdatedInTheNextFrame()
    {
        var first = Add(SceneObject.Create("first"), "a");
        first.Updating = () =>
        {
            // Cleared first, or each further update would make another object.
            first.Updating = null;
            Add(SceneObject.Create("second"), "b");
        };
        m_loop.Step();
        // The newcomer is started within the same frame and gets its late update, but no update
        // before the next one.
        Assert.Equal("a.create a.enable a.start a.update b.create b.enable b.start a.late b.late", Told());
        m_loop.Step();
        Assert.Equal("a.update b.update a.late b.late", Told());
    }

    [Fact]
    public void OrdersByNumberThenByWaking()
    {
        Add(SceneObject.Create("a"), "a");
        // Wakes second, but its order of -5 puts it before the default in both kinds of update.
        SceneObject.Create("e").AddComponent<EarlyTeller>(t => t.Name = "e");
        m_loop.Step();
        // Throws away the first frame, which also tells of creating and starting.
        Told();
        m_loop.Step();
        Assert.Equal("e.update a.update e.late a.late", Told());
    }

    [Fact]
    public void DestroyTakesItOutAtOnceAndTellsAtTheEndOfTheFrame()
    {
        var parent = SceneObject.Create("parent");
        var child = SceneObject.Create("child", parent);
        var teller = Add(child, "c");
        m_loop.Step();
        Told();
        child.Destroy();
        // The tree and the search no longer know it, but until the end of the frame the object
        // itself is still alive. After that, using it throws.
        Assert.Empty(parent.Children);
        Assert.Null(Scenes.FindOne<Teller>());
        Assert.True(child.IsAlive());
        m_loop.Step();
        Assert.Equal("c.disable c.destroy", Told());
        Assert.False(child.IsAlive());
        Assert.False(teller.IsAlive());
        Assert.Throws<MissingObjectException>(() => child.Active = false);
    }

    [Fact]
    public void WhoNeverWokeGetsNoDestroy()
    {
        var o = SceneObject.Create("o");
        // Off before the component is added, so OnCreate never runs, and without it there is no
        // OnDestroy either.
        o.Active = false;
        Add(o, "o");
        o.DestroyNow();
        Assert.Equal("", Told());
    }

    private sealed class Holder : Behaviour
    {
        [Bound] public SceneObject? Inside;
        [Bound] public SceneObject? Outside;
        [Bound] public List<Holder> Others = [];
        [Bound] public UiEvent Click = new();
        public int Unbound = 1;
    }

    [Fact]
    public void CopiesPointIntoTheCopyAndTakeBoundFieldsOnly()
    {
        var outside = SceneObject.Create("outside");
        var source = SceneObject.Create("Mine");
        var child = SceneObject.Create("child", source);
        var holder = source.AddComponent<Holder>();
        (holder.Inside, holder.Outside, holder.Unbound) = (child, outside, 2);
        // Refers to itself, so that the copy must also redirect what lies in a list.
        holder.Others.Add(holder);
        var clicks = 0;
        holder.Click.Add(() => clicks++);
        var copy = source.Copy();
        var copied = copy.Require<Holder>();
        Assert.Equal("Mine(Clone)", copy.Name);
        // What pointed into the source points to the same place in the copy; what pointed outside
        // still points there.
        Assert.Same(copy.Children[0], copied.Inside);
        Assert.Same(outside, copied.Outside);
        Assert.Same(copied, copied.Others[0]);
        // The field isn't bound, so the copy has the 1 of its initializer and not the 2 set above.
        Assert.Equal(1, copied.Unbound);
        copied.Click.Invoke();
        // The event is bound, but a listener added by code doesn't come along.
        Assert.Equal(0, clicks);
    }

    [Fact]
    public void AnExceptionEndsOnlyThatCall()
    {
        var lines = new List<string>();
        void Take(LogLevel level, string text) => lines.Add(text);
        Log.Written += Take;
        // Made first, so its exception comes before the good one's update in the same frame, which
        // must still run.
        Add(SceneObject.Create("bad"), "bad").Updating = () => throw new InvalidOperationException("ouch");
        Add(SceneObject.Create("good"), "good");
        m_loop.Step();
        Log.Written -= Take;
        Assert.Contains("good.update", Told());
        Assert.Contains(lines, l => l.Contains("bad") && l.Contains("ouch"));
    }

    [Fact]
    public void SceneChangesEndTheOldOneFirstAndTheLatestRequestWins()
    {
        // The reader is static and shared, so it is put back in the finally block.
        var reader = Scenes.Reader;
        Scenes.Reader = name =>
        {
            var root = new SceneObject(name);
            Add(root, name);
            return [root];
        };
        try
        {
            Add(SceneObject.Create("old"), "old");
            var kept = SceneObject.Create("kept");
            kept.KeepAcrossScenes();
            Scenes.Loaded += name => s_told.Add($"loaded {name}");
            m_loop.Step();
            Told();
            var dropped = Scenes.Load("one");
            // A second request before the frame ends drops the first: nothing named "one" is ever
            // created.
            Scenes.Load("two");
            Assert.True(dropped.IsDropped);
            m_loop.Step();
            // The old scene finishes its frame and is destroyed before the new one is created, and
            // Loaded comes only when the new one is enabled.
            Assert.Equal("old.update old.late old.disable old.destroy two.create two.enable loaded two", Told());
            Assert.True(kept.IsAlive());
            Assert.Equal("two", Scenes.ActiveName);
        }
        finally
        {
            Scenes.Reader = reader;
        }
    }

    private sealed class Runner : Behaviour;

    /// <summary>
    /// Tells its name before each wait. The finally block runs both at a normal end and when the
    /// routine is disposed of half way, so "ends" without "cleaned", or the reverse, shows which it
    /// was.
    /// </summary>
    private IEnumerable<object?> Steps(string name, params object?[] waits)
    {
        try
        {
            foreach (var wait in waits)
            {
                s_told.Add(name);
                yield return wait;
            }
            s_told.Add(name + " ends");
        }
        finally
        {
            s_told.Add(name + " cleaned");
        }
    }

    /// <summary>
    /// To wait for a single frame, pass (object?)null: a bare null would be taken for the whole
    /// array and not for one wait.
    /// </summary>
    private IEnumerator Run(string name, params object?[] waits) => Steps(name, waits).GetEnumerator();

    [Fact]
    public void RoutinesStepAtOnceThenOnceAFrame()
    {
        var runner = SceneObject.Create("r").AddComponent<Runner>();
        // Starting runs to the first wait. Then each step passes one: the null, then Seconds(0),
        // which also costs a frame. The inner routine begins in the frame that reaches it, and
        // when it ends the outer goes on in that same frame, up to its end after EndOfFrame.
        runner.StartRoutine(Run("a", null, Wait.Seconds(0), Run("inner", (object?)null), Wait.EndOfFrame));
        Assert.Equal("a", Told());
        m_loop.Step();
        Assert.Equal("a", Told());
        m_loop.Step();
        Assert.Equal("a inner", Told());
        m_loop.Step();
        Assert.Equal("inner ends inner cleaned a a ends a cleaned", Told());
    }

    [Fact]
    public void AwaitedRoutinesCostNoExtraFrameAndEndsCleanUpInnermostFirst()
    {
        var runner = SceneObject.Create("r").AddComponent<Runner>();
        var inner = runner.StartRoutine(Run("i", (object?)null));
        // The outer waits for a routine that already runs on its own, and ends in the same frame
        // as that one.
        runner.StartRoutine(Run("o", inner));
        Told();
        m_loop.Step();
        Assert.Equal("i ends i cleaned o ends o cleaned", Told());
        var routine = runner.StartRoutine(Run("o", Run("i", Wait.Seconds(5))));
        Told();
        // Disabling the component leaves its routines running; switching off the object ends them
        // at once, the inner one first.
        runner.Enabled = false;
        m_loop.Step();
        Assert.False(routine.HasEnded);
        runner.Object.Active = false;
        Assert.True(routine.HasEnded);
        Assert.Equal("i cleaned o cleaned", Told());
    }

    private sealed class Beginner : Behaviour
    {
        public int Heard;
        public static Action? News;
        /// <summary>
        /// Must be set before the component is added, since OnEnable calls it.
        /// </summary>
        public static Func<IEnumerator> Waking = null!;

        protected internal override void OnEnable()
        {
            void Hear() => Heard++;
            News += Hear;
            // Takes the listener off again when the component is switched off, but not while its
            // object only rests: News is still heard then.
            AtEnd(() => News -= Hear, true);
            StartRoutine(Waking());
        }
    }

    [Fact]
    public void RoutinesStandStillWhileTheirObjectRestsAndListenersDoNot()
    {
        var o = SceneObject.Create("o");
        var child = SceneObject.Create("child", o);
        Beginner.Waking = () => Run("enabled", Wait.Seconds(1));
        var beginner = o.AddComponent<Beginner>();
        beginner.StartRoutine(Run("asked", Wait.Seconds(1)));
        child.AddComponent<Runner>().StartRoutine(Run("child", Wait.Seconds(1)));
        Assert.Equal("enabled asked child", Told());
        o.Rest();
        beginner.StartRoutine(Run("meanwhile", Wait.Seconds(0)));
        Beginner.News!();
        m_loop.Run(2);
        child.Active = false;
        // Resting ends only the routine that began with waking. The child's isn't cleaned yet,
        // though its object is off, since nothing under a resting object moves.
        Assert.Equal("enabled cleaned", Told());
        Assert.Equal(1, beginner.Heard);
        // What begins with waking begins anew, what was asked for goes on, and what was switched off meanwhile has ended.
        o.Active = true;
        Assert.Equal("enabled child cleaned", Told());
        m_loop.Run(0.5);
        Beginner.News!();
        // The second of waiting went by during the rest, so "asked" ends soon after it. The
        // routine started meanwhile runs only now, and the renewed "enabled" still has half a
        // second to go.
        Assert.Equal("asked ends asked cleaned meanwhile meanwhile ends meanwhile cleaned", Told());
        // One call adds one, so waking again hasn't added a second listener.
        Assert.Equal(2, beginner.Heard);
        o.Rest();
        o.Active = false;
        Assert.Null(Beginner.News);
    }

    [Fact]
    public void ARoutineThatEndsItselfIsCleanedOnce()
    {
        var runner = SceneObject.Create("r").AddComponent<Runner>();
        IEnumerator Self()
        {
            try
            {
                yield return null;
                // Switches off its own object in the middle of a step. The code runs on to the
                // next yield and no further, and the finally block must run just once.
                runner.Object.Active = false;
                yield return null;
                s_told.Add("never");
            }
            finally
            {
                s_told.Add("cleaned");
            }
        }
        runner.StartRoutine(Self());
        m_loop.Step(3);
        Assert.Equal("cleaned", Told());
    }

    [Fact]
    public void AnglesTurnLikeYawPitchRoll()
    {
        // The pitches stay within 90 degrees either way, so each rotation has one set of angles to
        // come back to, allowing for rounding.
        foreach (var degrees in new System.Numerics.Vector3[] { new(20, 130, -40), new(-70, 5, 10), new(0, -90, 0) })
        {
            var back = Angles.FromQuaternion(Angles.ToQuaternion(degrees));
            Assert.True(System.Numerics.Vector3.Distance(degrees, back) < 0.01f, $"{degrees} came back as {back}");
        }
        var down = new Transform { LocalAngles = new(30, 0, 0) };
        // A positive pitch turns the forward axis, Z, downwards.
        Assert.True(System.Numerics.Vector3.Transform(System.Numerics.Vector3.UnitZ, down.LocalRotation).Y < 0);
    }
}
