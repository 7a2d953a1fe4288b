using System.Collections.Concurrent;
using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// A map that has been read from its file. All numbers are rounded to a thousandth, so that client and server get exactly the same.
/// Places are (x, z), headings are degrees clockwise from +z. Arrays by side have index 0 for the left side (x below 0, team 1) and 1 for the right one.
/// </summary>
public sealed class MapFile
{
    public required string Name { get; init; }

    /// <summary>Half the width of the field in which ships can sail: a rectangle around the origin, whose corners are round.</summary>
    public required float HalfWidth { get; init; }
    public required float HalfHeight { get; init; }
    public required float Corner { get; init; }

    /// <summary>The game modes of the map: elimination, deathmatch, point, flags, alone; empty if it has no battles.</summary>
    public required string[] Modes { get; init; }

    public MapWaves Waves { get; init; }

    /// <summary>The name of the daylight, see <see cref="Daylight"/>.</summary>
    public string Light { get; init; } = "day";

    /// <summary>The name of the colours for rock and grass, see <see cref="LandPaint"/>.</summary>
    public string Stone { get; init; } = LandPaint.Usual;

    public MapCoast[] Coasts { get; init; } = [];
    public MapIsland[] Islands => m_islands.Value;
    public MapPrism[] Cover => m_cover.Value;

    public MapStart?[] Starts { get; init; } = [null, null];
    public MapArea?[] Flags { get; init; } = [null, null];

    /// <summary>The areas where sunk ships return, by side.</summary>
    public MapArea[][] RespawnAreas { get; init; } = [[], []];

    /// <summary>Starting places for battles without teams, assigned at random.</summary>
    public MapSpawnPoint[] FreeForAllStarts { get; init; } = [];

    /// <summary>Possible middles of the last safe circle in such battles, of which one is chosen at random.</summary>
    public Vector2[] LastCircles { get; init; } = [];

    /// <summary>The capture points. The first is used in all modes with capture, the others only in point control.</summary>
    public MapArea[] Rings { get; init; } = [];

    /// <summary>Where bots go when they know of no enemy. The last place is listed twice, since the co-pilot never picks the last.</summary>
    public Vector2[] Safe { get; init; } = [];

    public MapModel[] Models { get; init; } = [];
    public MapNode[] Nodes { get; init; } = [];

    /// <summary>The edge of the field, anticlockwise. The places in <see cref="Buoys"/> mark it.</summary>
    public Vector2[] Edge { get; init; } = [];
    public Vector2[] Buoys { get; init; } = [];

    /// <summary>The water up to the coasts, as triangles. Edges that belong to only one triangle are coasts.</summary>
    public MapTriangles Water => m_water.Value;

    /// <summary>The water without a margin near land, for finding routes.</summary>
    public MapTriangles Routes => m_routes.Value;

    /// <summary>A factor for the height of the waves: from 0.25 at coasts to 1 on open water.</summary>
    public MapGrid Amplitudes => m_amplitudes.Value;

    static MapFile() => Content.Register("maps", path =>
        Content.FileAt(path.StartsWith("maps/", StringComparison.Ordinal) ? "" : "maps", path + ".txt") is { } file ? Read(file) : null);

    /// <summary>The distance that reefs add in <see cref="LandDistance"/>, so that there is some foam between their stones.</summary>
    private const float ReefDistance = 0.45f;

    private static readonly ConcurrentDictionary<string, Lazy<MapFile?>> s_shared = new();

    private readonly Lazy<MapIsland[]> m_islands;
    private readonly Lazy<MapPrism[]> m_cover;
    private readonly Lazy<MapTriangles> m_water, m_routes;
    private readonly Lazy<MapGrid> m_amplitudes;
    private readonly WeakReference<MapGrid?> m_landDistance = new(null);

    /// <param name="geometry">Computes water and routes when they are first needed, since that takes a tenth of a second and most callers don't need them.</param>
    internal MapFile(MapGeometry geometry)
    {
        m_islands = new(() => geometry.Islands(Coasts));
        m_cover = new(() => geometry.Cover(Coasts));
        m_water = new(geometry.BuildWater);
        m_routes = new(geometry.BuildRoutes);
        m_amplitudes = new(() => MapDistance.Amplitudes(Coasts, MathF.Max(HalfWidth, HalfHeight)));
    }

    /// <summary>The distance to the nearest land, for drawing the sea: 0 on land and small on reefs. It has 512 x 512 samples and is freed when no sea uses it.</summary>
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

    /// <summary>Reads a map file. Throws a <see cref="RecipeException"/> with file and line if it has errors.</summary>
    public static MapFile Read(string path) => MapReader.Read(Path.GetFileName(path), Content.ReadTextFile(path));

    /// <summary>Returns a map of the content folder by its name; null if there is none. Each is read once and shared.</summary>
    public static MapFile? Load(string name) =>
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
