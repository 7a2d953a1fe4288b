/*
 * Pins how ZorthEvent treats its listeners: duplicates, changes made during a call, exceptions,
 * and listening tied to a component's life. The tests record calls as strings in m_calls, so order
 * and number can be compared. Changes made inside a pass are held back until the outermost Invoke
 * has ended.
 */
namespace Zorth.Client.Tests;

public class EventTests
{
    /// <summary>
    /// Not readonly, because += on a field assigns the operator's result back to it.
    /// </summary>
    private static ZorthEvent<int> s_changed = new();

    private readonly List<string> m_calls = [];
    private readonly ZorthEvent m_event = new();

    private void A() => m_calls.Add("A");

    private void B() => m_calls.Add("B");

    [Fact]
    public void TheSameListenerCountsOnce()
    {
        // m_event is readonly, so the operators work on a local. They must return the same event,
        // or the listeners would end up elsewhere.
        var e = m_event;
        e += A;
        e += A;
        e += B;
        m_event.Invoke();
        Assert.Equal(["A", "B"], m_calls);
        e -= A;
        e -= B;
        // Removing a listener that is no longer there has no effect.
        e -= B;
        Assert.False(m_event.HasListeners);
        Assert.Same(m_event, e);
    }

    [Fact]
    public void ListenersGetTheValue()
    {
        var sum = 0;
        Action<int> add = n => sum += n;
        s_changed += add;
        s_changed.Invoke(3);
        s_changed -= add;
        s_changed.Invoke(4);
        Assert.Equal(3, sum);
    }

    [Fact]
    public void ChangesMadeWhileListenersAreCalledCountFromTheNextOutermostPass()
    {
        var depth = 0;
        void Outer()
        {
            m_calls.Add("outer");
            if (depth++ > 0)
                return;
            m_event.RemoveListener(Outer);
            m_event.RemoveListener(A);
            m_event.AddListener(A);
            m_event.AddListener(B);
            m_event.AddListener(Late);
            m_event.RemoveListener(Late);
            // The nested pass still sees the old listeners, Outer and A. It records "outer" and
            // "A", and then the outer pass goes on to its own A.
            m_event.Invoke();
        }
        void Late() => m_calls.Add("late");
        m_event.AddListener(Outer);
        m_event.AddListener(A);

        m_event.Invoke();
        Assert.Equal(["outer", "outer", "A", "A"], m_calls);
        m_calls.Clear();
        m_event.Invoke();
        // B took the place that the outer listener left.
        Assert.Equal(["B", "A"], m_calls);
    }

    [Fact]
    public void AFailingListenerEndsThePassButNotTheEvent()
    {
        void Fail()
        {
            // Takes effect although the pass ends in an exception: the next Invoke no longer calls
            // Fail and reaches A.
            m_event.RemoveListener(Fail);
            throw new InvalidOperationException("mine");
        }
        m_event.AddListener(Fail);
        m_event.AddListener(A);
        Assert.Equal("mine", Assert.Throws<InvalidOperationException>(m_event.Invoke).Message);
        Assert.Empty(m_calls);
        m_event.Invoke();
        Assert.Equal(["A"], m_calls);
    }

    [Fact]
    public void ListeningLastsUntilSwitchedOffOrDestroyedByWhereItBegan()
    {
        using var loop = new Engine.HeadlessLoop();
        var listener = Engine.SceneObject.Create("Listener").AddComponent<Listener>();
        (listener.Heard, listener.Calls) = (m_event, m_calls);
        // Heard was still null when the component was first enabled. Switching it off and on runs
        // OnEnable again, now with an event to listen to.
        listener.Enabled = false;
        listener.Enabled = true;
        loop.Step();
        m_event.Invoke();
        Assert.Equal(["enabled", "started"], m_calls.Order());
        // What was begun in OnEnable ends here, while what was begun in OnStart lasts until the
        // object is destroyed.
        listener.Enabled = false;
        m_event.Invoke();
        Assert.Equal(["enabled", "started", "started"], m_calls.Order());
        listener.Object.DestroyNow();
        Assert.False(m_event.HasListeners);
    }

    private sealed class Listener : Engine.Behaviour
    {
        public ZorthEvent? Heard;
        public List<string> Calls = [];

        protected override void OnEnable()
        {
            if (Heard != null)
                this.Listen(Heard, () => Calls.Add("enabled"));
        }

        protected override void OnStart() => this.Listen(Heard!, () => Calls.Add("started"));
    }
}
