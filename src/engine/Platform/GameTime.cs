namespace Zorth.Engine;

/// <summary>The game's clocks. All of them come from one <see cref="TimeProvider"/>, which tests make up.</summary>
public static class GameTime
{
    /// <summary>A longer frame counts for no more than this.</summary>
    public const float LongestFrame = 0.25f;

    public const float FixedDelta = 0.02f;

    /// <summary>The same for what can be seen.</summary>
    private const float LongestSeenFrame = 0.1f;

    private static double s_sceneStart;
    private static float s_scale = 1;

    /// <summary>Where every clock, the network's too, takes its time from.</summary>
    public static TimeProvider Provider { get; set; } = TimeProvider.System;

    /// <summary>Game seconds since the start; they follow the scale.</summary>
    public static double Time { get; private set; }

    /// <summary>Real seconds since the start, as far as frames counted them.</summary>
    public static double RealTime { get; private set; }

    /// <summary>
    /// Seconds in which something could be seen: what comes up during a hitch hasn't been seen any longer. It never goes back, so that what outlives a
    /// session can compare it.
    /// </summary>
    public static double SeenTime { get; private set; }

    /// <summary>Game seconds of this frame.</summary>
    public static float Delta { get; private set; }

    /// <summary>Real seconds of this frame.</summary>
    public static float RealDelta { get; private set; }

    /// <summary>Game seconds since the scene was loaded.</summary>
    public static float SinceSceneLoad => (float)(Time - s_sceneStart);

    public static int Frame { get; private set; }

    /// <summary>How fast game time runs; 0 stands still.</summary>
    public static float Scale
    {
        get => s_scale;
        set => s_scale = Math.Clamp(value, 0, 100);
    }

    public static DateTimeOffset UtcNow => Provider.GetUtcNow();

    public static DateTimeOffset LocalNow => Provider.GetLocalNow();

    /// <summary>The same moment on the player's own clock.</summary>
    public static DateTimeOffset ToLocal(DateTimeOffset moment) => TimeZoneInfo.ConvertTime(moment, Provider.LocalTimeZone);

    internal static double FixedDue;

    internal static void Advance(float seconds)
    {
        Frame++;
        RealDelta = Math.Clamp(seconds, 0, LongestFrame);
        Delta = RealDelta * s_scale;
        RealTime += RealDelta;
        SeenTime += Math.Min(RealDelta, LongestSeenFrame);
        Time += Delta;
        FixedDue += Delta;
    }

    internal static void SceneLoaded() => s_sceneStart = Time;

    internal static void Reset()
    {
        Time = RealTime = s_sceneStart = FixedDue = 0;
        Delta = RealDelta = 0;
        s_scale = 1;
    }
}
