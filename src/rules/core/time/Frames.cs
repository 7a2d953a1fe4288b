namespace Zorth;

/// <summary>How many frames a second the simulation has, on client and server.</summary>
public static class Frames
{
    public const int PerSecond = 30;
}
