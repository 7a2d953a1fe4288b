namespace Zorth;

/// <summary>The layers of scene objects: by them rays choose what they hit, and cameras what they draw.</summary>
public static class Layers
{
    public const int Default = 0;

    /// <summary>Rocks: they stop shells, but no camera.</summary>
    public const int SolidNoOcclusion = 1;
    public const int Ships = 2;
    public const int Shield = 3;

    /// <summary>Areas that only the rays of pointers hit.</summary>
    public const int Input = 4;

    /// <summary>Models that turn within a screen: only that screen's own camera draws them.</summary>
    public const int Stage = 5;

    /// <summary>The shop's sets in front of the harbour: a second camera draws them, so that they stay sharp.</summary>
    public const int Sets = 6;

    /// <summary>A mask of several layers, for rays; the others are the numbers of single ones.</summary>
    public const int Terrain = 1 << Default | 1 << SolidNoOcclusion;
}
