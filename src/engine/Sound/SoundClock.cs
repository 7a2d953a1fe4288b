namespace Zorth.Engine;

/// <summary>A clock that follows the played sound, for timing music. Without a sound device it follows the game's real time.</summary>
public static class SoundClock
{
    private static long s_frames;
    private static long s_stamp;

    public static double Now { get; private set; }

    /// <summary>Seconds since the last block of samples was mixed.</summary>
    internal static double SinceMixed => Math.Max(0, Now - (double)Mixer.Frames / Synth.Rate);

    internal static void Step()
    {
        if (!SoundDevice.IsOpen)
        {
            // A device that has just stopped may have left the clock a little ahead.
            Now = Math.Max(Now, (double)Mixer.Frames / Synth.Rate);
            return;
        }
        // The device takes samples in blocks: between them a stopwatch measures the time.
        if (Mixer.Frames != s_frames)
        {
            s_frames = Mixer.Frames;
            s_stamp = GameTime.Provider.GetTimestamp();
        }
        var since = Math.Min(3 * SoundDevice.BlockSeconds, GameTime.Provider.GetElapsedTime(s_stamp).TotalSeconds);
        Now = Math.Max(Now, (double)s_frames / Synth.Rate + since);
    }

    internal static void Reset()
    {
        s_frames = s_stamp = 0;
        Now = 0;
    }
}
