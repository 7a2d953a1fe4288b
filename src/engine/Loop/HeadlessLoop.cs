namespace Zorth.Engine;

/// <summary>Runs the game without a window, in simulated time.</summary>
public sealed class HeadlessLoop : IDisposable
{
    private readonly TimeProvider m_oldProvider = GameTime.Provider;

    public HeadlessLoop(int width = 1600, int height = 900, float frameSeconds = 1 / 60f)
    {
        FrameSeconds = frameSeconds;
        GameLoop.Reset();
        GameTime.Provider = Time;
        SideWork.WaitsForWork = true;
        Chance.SetSeed(1);
        Device.UseScreen(width, height);
    }

    public MadeUpTime Time { get; } = new();

    public float FrameSeconds { get; set; }

    /// <summary>Raised before each frame, after the clock has moved; tests run their server here.</summary>
    public event Action? BeforeFrame;

    /// <summary>Raised after each frame.</summary>
    public event Action? AfterFrame;

    /// <summary>Changes the size of the screen, as if the player had resized the window.</summary>
    public void Resize(int width, int height)
    {
        Device.UseScreen(width, height);
        Step(2);
    }

    public void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            Time.Advance(FrameSeconds);
            BeforeFrame?.Invoke();
            GameLoop.Step(FrameSeconds);
            AfterFrame?.Invoke();
        }
    }

    public void Run(double seconds) => Step((int)Math.Ceiling(seconds / FrameSeconds));

    /// <summary>Runs frames until a condition is true; returns false if that doesn't happen within so many seconds of game time.</summary>
    public bool RunUntil(Func<bool> test, double seconds = 30)
    {
        for (var left = (int)Math.Ceiling(seconds / FrameSeconds); left > 0; left--)
        {
            if (test())
                return true;
            Step();
        }
        return test();
    }

    public void Dispose()
    {
        GameLoop.Reset();
        GameTime.Provider = m_oldProvider;
        SideWork.WaitsForWork = false;
        Chance.SetSeed(null);
    }
}
