namespace Zorth.Engine;

/// <summary>Something that a routine can wait for by yielding it. <see cref="IsOver"/> is asked at once and then in every frame.</summary>
public abstract class Wait
{
    public abstract bool IsOver { get; }

    /// <summary>Called when a routine begins to wait, so that one object can be used again.</summary>
    protected internal virtual void Begin() { }

    /// <summary>Waits until the frame has been drawn.</summary>
    public static Wait EndOfFrame { get; } = new Mark();

    /// <summary>Waits for the next fixed step.</summary>
    public static Wait FixedStep { get; } = new Mark();

    /// <summary>Waits for some seconds of game time; 0 waits for the next frame.</summary>
    public static Wait Seconds(double seconds) => new TimeWait(seconds, false);

    /// <summary>Waits for some seconds of real time, whatever the game's time scale.</summary>
    public static Wait RealSeconds(double seconds) => new TimeWait(seconds, true);

    public static Wait Until(Func<bool> test) => new TestWait(test);

    private sealed class Mark : Wait
    {
        public override bool IsOver => true;
    }

    internal sealed class TimeWait(double seconds, bool real) : Wait
    {
        private double m_until;

        private double Now => real ? GameTime.RealTime : GameTime.Time;

        protected internal override void Begin() => m_until = Now + seconds;

        public override bool IsOver => Now >= m_until - 1e-9;
    }

    private sealed class TestWait(Func<bool> test) : Wait
    {
        public override bool IsOver => test();
    }
}
