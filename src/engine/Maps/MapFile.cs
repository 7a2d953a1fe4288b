using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// A map as both ends of the wire know it, the same to the last digit: everything is rounded to a thousandth.
/// Places are (x, z), headings degrees clockwise from +z. What belongs to a side stands at index 0 for the left one (x below 0,
/// team 1) and at 1 for the right one.
/// </summary>
public sealed class MapFile
{
    public required string Name { get; init; }

    /// <summary>The sailable field is a rounded rectangle round the middle: half its width, half its height, the corners' radius.</summary>
    public required float HalfWidth { get; init; }
    public required float HalfHeight { get; init; }
    public required float Corner { get; init; }

    /// <summary>elimination, deathmatch, point, flags, alone; empty if no battle is fought here.</summary>
    public required string[] Modes { get; init; }

    public MapWaves Waves { get; init; }

    /// <summary>Sun, sky and tint by name.</summary>
    public string Light { get; init; } = "day";

    /// <summary>Colours of rock and grass by name.</summary>
    public string Stone { get; init; } = LandPaint.Usual;

    public MapCoast[] Coasts { get; init; } = [];
    public MapIsland[] Islands { get; init; } = [];
    public MapPrism[] Cover { get; init; } = [];

    public MapStart?[] Starts { get; init; } = [null, null];
    public MapArea?[] Flags { get; init; } = [null, null];

    /// <summary>Where a side's sunk ships return.</summary>
    public MapArea[][] Returns { get; init; } = [[], []];

    /// <summary>Berths of those who fight alone, drawn by lot.</summary>
    public MapBerth[] Alone { get; init; } = [];

    /// <summary>Middles of the last safe circle, drawn by lot.</summary>
    public Vector2[] Last { get; init; } = [];

    /// <summary>Capture points; the first counts wherever the rules have capture, the others in point control only.</summary>
    public MapArea[] Rings { get; init; } = [];

    /// <summary>Where bots go when they know of no enemy. The last one stands there twice, since the co-pilot never picks the last.</summary>
    public Vector2[] Safe { get; init; } = [];

    public MapModel[] Models { get; init; } = [];
    public MapNode[] Nodes { get; init; } = [];

    /// <summary>The field's edge, anticlockwise, and the buoys that mark it.</summary>
    public Vector2[] Edge { get; init; } = [];
    public Vector2[] Buoys { get; init; } = [];

    /// <summary>Sailable water up to the coasts: edges used by one triangle only are the walls.</summary>
    public required MapTriangles Water { get; init; }

    /// <summary>Water that keeps its distance from land, for finding routes.</summary>
    public required MapTriangles Routes { get; init; }

    /// <summary>The share of the waves' height at a place, .25 by the coast to 1 on open water; 1 outside.</summary>
    public required MapGrid Amplitudes { get; init; }

    static MapFile() => Content.Register("maps", path =>
        Content.FileAt(path.StartsWith("maps/", StringComparison.Ordinal) ? "" : "maps", path + ".txt") is { } file ? Read(file) : null);

    /// <summary>Water between a reef's stones foams, but isn't white all over.</summary>
    private const float REEF_DISTANCE = 0.45f;

    private readonly Lazy<MapGrid> m_landDistance;

    public MapFile() => m_landDistance = new(() => MapDistance.Grid(Coasts, 512, 2 * (MathF.Max(HalfWidth, HalfHeight) + 20), REEF_DISTANCE));

    /// <summary>Distance to the nearest land for the sea's looks: 0 on land, a little on reefs; 512 x 512 samples, made when first asked for.</summary>
    public MapGrid LandDistance => m_landDistance.Value;

    /// <summary>Reads a map file; Content.Load shares those of the game by name. A mistake is a <see cref="RecipeException"/> with file and line.</summary>
    public static MapFile Read(string path) => MapReader.Read(Path.GetFileName(path), File.ReadAllText(path));

    public MapNode? FindNode(string name)
    {
        foreach (var node in Nodes)
        {
            if (node.Name == name)
                return node;
        }
        return null;
    }
}
