namespace Zorth.Engine;

/// <summary>Runs the game without a window, in made-up time.</summary>
public sealed class HeadlessLoop : IDisposable
{
    private readonly TimeProvider m_oldProvider = GameTime.Provider;

    public HeadlessLoop(int width = 1600, int height = 900, float frameSeconds = 1 / 60f)
    {
        FrameSeconds = frameSeconds;
        GameLoop.Reset();
        GameTime.Provider = Time;
        SideWork.IsAwaited = true;
        Chance.MakeUp(1);
        Device.UseScreen(width, height);
    }

    public MadeUpTime Time { get; } = new();

    public float FrameSeconds { get; set; }

    /// <summary>Called before each frame, when time has moved: the other end of a wire steps here.</summary>
    public event Action? Before;

    /// <summary>Called after each frame, when all is as the player sees it.</summary>
    public event Action? After;

    /// <summary>Changes the size of the picture, as a player does with the window.</summary>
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
            Before?.Invoke();
            GameLoop.Step(FrameSeconds);
            After?.Invoke();
        }
    }

    public void Run(double seconds) => Step((int)Math.Ceiling(seconds / FrameSeconds));

    /// <summary>Runs until the test holds; false if it doesn't within the given game seconds.</summary>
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
        SideWork.IsAwaited = false;
        Chance.MakeUp(null);
    }
}
