namespace Zorth;

/// <summary>Layers of scene objects, by which rays and cameras choose.</summary>
public static class Layers
{
    public const int Default = 0;

    /// <summary>Rocks: they stop shells, but no camera.</summary>
    public const int SolidNoOcclusion = 1;
    public const int Ships = 2;
    public const int Shield = 3;

    /// <summary>What only pointers meet.</summary>
    public const int Input = 4;

    /// <summary>Things that only a screen shows, on its own turntable.</summary>
    public const int Stage = 5;

    /// <summary>Sets before the harbour, which a camera of their own sees.</summary>
    public const int Sets = 6;

    public const int Terrain = 1 << Default | 1 << SolidNoOcclusion;
}
