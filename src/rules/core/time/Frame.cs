using System.Globalization;

namespace Zorth;

/// <summary>A simulation frame: its number since the map instance began and its time. Compared by number.</summary>
public readonly struct Frame(uint id, SyncedTime time) : IEquatable<Frame>, IComparable<Frame>
{
    public const float FrameLength = 1f / Frames.PerSecond;

    private const uint FramesPerDay = 86_400 * Frames.PerSecond;

    public readonly uint Id = id;
    public readonly SyncedTime Time = time;

    public Frame AddSeconds(float seconds) => this + SecondsToFrames(seconds);

    public static int SecondsToFrames(float seconds) => (int)(seconds * Frames.PerSecond);

    public static float FramesToSeconds(int frames) => frames * FrameLength;

    public static float FramesToSeconds(uint frames) => (int)frames * FrameLength;

    /// <summary>Seconds since frame 0, starting anew each day so that a float still tells milliseconds.</summary>
    public static float FramesToSecondsWrapped(uint frames) => frames % FramesPerDay * FrameLength;

    /// <summary>Frames from the second to the first; negative when the first is the earlier one.</summary>
    public static int operator -(Frame a, Frame b) => (int)(a.Id - b.Id);

    public static Frame operator +(Frame frame, int count) => new(frame.Id + (uint)count, frame.Time.PlusFrames(count));
    public static Frame operator -(Frame frame, int count) => new(frame.Id - (uint)count, frame.Time.PlusFrames(-count));
    public static Frame operator +(Frame frame, uint count) => frame + (int)count;
    public static Frame operator -(Frame frame, uint count) => frame - (int)count;

    public static bool operator ==(Frame a, Frame b) => a.Id == b.Id;
    public static bool operator !=(Frame a, Frame b) => a.Id != b.Id;
    public static bool operator <(Frame a, Frame b) => a.Id < b.Id;
    public static bool operator >(Frame a, Frame b) => a.Id > b.Id;
    public static bool operator <=(Frame a, Frame b) => a.Id <= b.Id;
    public static bool operator >=(Frame a, Frame b) => a.Id >= b.Id;

    public bool Equals(Frame other) => Id == other.Id;

    public override bool Equals(object? obj) => obj is Frame other && Id == other.Id;

    public override int GetHashCode() => Id.GetHashCode();

    public int CompareTo(Frame other) => Id.CompareTo(other.Id);

    public override string ToString() => Id.ToString(CultureInfo.InvariantCulture);
}
