namespace Zorth.Engine;

/// <summary>The game's clocks. All of them follow one <see cref="TimeProvider"/>, which tests replace.</summary>
public static class GameTime
{
    /// <summary>The most seconds that one frame can add to the clocks.</summary>
    public const float LongestFrame = 0.25f;

    public const float FixedDelta = 0.02f;

    /// <summary>The most seconds that one frame can add to <see cref="SeenTime"/>.</summary>
    private const float LongestSeenFrame = 0.1f;

    private static double s_sceneStart;
    private static float s_scale = 1;

    /// <summary>The source of the time for all clocks, those of the network too.</summary>
    public static TimeProvider Provider { get; set; } = TimeProvider.System;

    /// <summary>Seconds since the start, with <see cref="Scale"/> applied.</summary>
    public static double Time { get; private set; }

    /// <summary>Seconds since the start, without <see cref="Scale"/>; the sum of all frames.</summary>
    public static double RealTime { get; private set; }

    /// <summary>
    /// Seconds in which the player could see something: long frames add little, since the picture stands still. Never reset, so that objects that outlive
    /// a session can compare it.
    /// </summary>
    public static double SeenTime { get; private set; }

    /// <summary>The length of this frame in seconds, with <see cref="Scale"/> applied.</summary>
    public static float Delta { get; private set; }

    /// <summary>The length of this frame in seconds, without <see cref="Scale"/>.</summary>
    public static float RealDelta { get; private set; }

    /// <summary>Seconds since the scene was loaded, with <see cref="Scale"/> applied.</summary>
    public static float SinceSceneLoad => (float)(Time - s_sceneStart);

    public static int Frame { get; private set; }

    /// <summary>The speed of game time: 1 is normal, 0 pauses it.</summary>
    public static float Scale
    {
        get => s_scale;
        set => s_scale = Math.Clamp(value, 0, 100);
    }

    public static DateTimeOffset UtcNow => Provider.GetUtcNow();

    public static DateTimeOffset LocalNow => Provider.GetLocalNow();

    /// <summary>Converts a moment to the player's time zone.</summary>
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
