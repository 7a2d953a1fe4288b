namespace Zorth;

/// <summary>How fast the simulation runs, on both ends.</summary>
public static class Frames
{
    public const int PerSecond = 30;
}
