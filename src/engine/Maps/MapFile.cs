using System.Collections.Concurrent;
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
    public MapIsland[] Islands => m_islands.Value;
    public MapPrism[] Cover => m_cover.Value;

    public MapStart?[] Starts { get; init; } = [null, null];
    public MapArea?[] Flags { get; init; } = [null, null];

    /// <summary>Where a side's sunk ships return.</summary>
    public MapArea[][] Returns { get; init; } = [[], []];

    /// <summary>Berths of those who fight alone, drawn by lot.</summary>
    public MapSpawnPoint[] Alone { get; init; } = [];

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
    public MapTriangles Water => m_water.Value;

    /// <summary>Water that keeps its distance from land, for finding routes.</summary>
    public MapTriangles Routes => m_routes.Value;

    /// <summary>The share of the waves' height at a place, .25 by the coast to 1 on open water; 1 outside.</summary>
    public MapGrid Amplitudes => m_amplitudes.Value;

    static MapFile() => Content.Register("maps", path =>
        Content.FileAt(path.StartsWith("maps/", StringComparison.Ordinal) ? "" : "maps", path + ".txt") is { } file ? Read(file) : null);

    /// <summary>Water between a reef's stones foams, but isn't white all over.</summary>
    private const float ReefDistance = 0.45f;

    private static readonly ConcurrentDictionary<string, Lazy<MapFile?>> s_shared = new();

    private readonly Lazy<MapIsland[]> m_islands;
    private readonly Lazy<MapPrism[]> m_cover;
    private readonly Lazy<MapTriangles> m_water, m_routes;
    private readonly Lazy<MapGrid> m_amplitudes;
    private readonly WeakReference<MapGrid?> m_landDistance = new(null);

    /// <param name="geometry">Asked when somebody first wants to know: it takes a tenth of a second, and most only look at a map's modes or draw its chart.</param>
    internal MapFile(MapGeometry geometry)
    {
        m_islands = new(() => geometry.Islands(Coasts));
        m_cover = new(() => geometry.Cover(Coasts));
        m_water = new(geometry.Water);
        m_routes = new(geometry.Routes);
        m_amplitudes = new(() => MapDistance.Amplitudes(Coasts, MathF.Max(HalfWidth, HalfHeight)));
    }

    /// <summary>Distance to the nearest land for the sea's looks: 0 on land, a little on reefs; 512 x 512 samples, kept as long as a sea uses them.</summary>
    public MapGrid LandDistance
    {
        get
        {
            lock (m_landDistance)
            {
                if (m_landDistance.TryGetTarget(out var known))
                    return known;
                var grid = MapDistance.Grid(Coasts, 512, 2 * (MathF.Max(HalfWidth, HalfHeight) + 20), ReefDistance);
                m_landDistance.SetTarget(grid);
                return grid;
            }
        }
    }

    /// <summary>Reads a map file. A mistake is a <see cref="RecipeException"/> with file and line.</summary>
    public static MapFile Read(string path) => MapReader.Read(Path.GetFileName(path), Content.ReadTextFile(path));

    /// <summary>A map of the content folder by its name, read once; whoever needs it shares it, since nobody changes one. Null if there is none.</summary>
    public static MapFile? Shared(string name) =>
        s_shared.GetOrAdd(name, static name => new(() => Content.FileAt("maps", name + ".txt") is { } path ? Read(path) : null)).Value;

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
