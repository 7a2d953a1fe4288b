/*
 * Checks the maps in the content folder and the code that reads and builds them. The theory runs
 * once for each map file: it reads the map, builds its models and, if the map names a mode, goes
 * on to its water, its places and its rules. The private helpers turn triangle lists into edges,
 * polygons and groups for these checks. The other tests read small maps from strings and compare
 * what comes out with expected numbers.
 */
using System.Numerics;
using NetTopologySuite.Geometries;
using NetTopologySuite.Operation.Distance;

namespace Zorth.Engine.Tests;

public class MapTests
{
    /// <summary>Straight walls on multiples of this are taken for seams between tiles and dropped.</summary>
    private const float Seam = 7.68f;
    private const double Passage = 7;

    private static readonly string s_folder = Path.Combine(Content.Root, "maps");
    private static readonly GeometryFactory s_factory = new();

    /// <summary>
    /// Read from the folder, so a new map is tested without being listed here; sorted because
    /// GetFiles promises no order.
    /// </summary>
    public static TheoryData<string> Names => [.. Directory.GetFiles(s_folder, "*.txt").Select(f => Path.GetFileNameWithoutExtension(f)).Order()];

    [Theory, MemberData(nameof(Names))]
    public void AMapCanBeSailed(string name)
    {
        var map = MapFile.Read(Path.Combine(s_folder, name + ".txt"));
        Assert.True(name == map.Name, $"maps/{name}.txt begins with \"map {map.Name}\": it must have the file's name");
        // The parts are dropped: building them is the check, since a recipe that can't be built
        // throws.
        foreach (var model in map.Models)
            ModelLibrary.Shared.Parts(model.Model, ModelLevel.Far, model.Colours);
        if (map.Modes.Length == 0)
            return;

        // Edges used once are walls; none may be taken for a seam.
        var walls = Walls(map.Water).ToArray();
        foreach (var (a, b) in walls)
        {
            // The remainder is near 0 just above a multiple and near Seam just below, so both ends
            // count: 15.363 leaves 0.003 and 15.357 leaves 7.677.
            static bool OnSeam(float x) => MathF.Abs(x) % Seam is < 0.005f or > Seam - 0.005f;
            Assert.False(MathF.Abs(a.X - b.X) < 1e-4f && OnSeam(a.X) || MathF.Abs(a.Y - b.Y) < 1e-4f && OnSeam(a.Y), $"{a} to {b} runs along a seam");
        }

        Assert.True((Areas(map.Water), Areas(map.Routes)) == (1, 1), $"The water is in {Areas(map.Water)} pieces, and what ships reach of it in {Areas(map.Routes)}: all must hang together");
        var water = WaterOf(map);
        // Two ways to the same water, outline less islands and the sum of triangles: a gap or an
        // overlap among the triangles shifts only the second.
        Assert.Equal(water.Area, AreaOf(map.Water), 0.5);

        // A passage is wide enough or shut: drawn in by half a passage, the water keeps its pieces and islands.
        var narrow = water.Buffer(0.01 - Passage / 2);
        // The count is asked first, because water in several pieces is no Polygon and the cast
        // would throw.
        Assert.True(narrow.NumGeometries == 1 && ((Polygon)water).NumInteriorRings == ((Polygon)narrow).NumInteriorRings,
            $"Passages must be {Passage} wide or shut. Too narrow: {string.Join(", ", Straits((Polygon)water))}; so ships meet {narrow.NumGeometries} waters");

        var routes = s_factory.BuildGeometry([.. Triangles(map.Routes)]);
        foreach (var place in Places(map))
            Assert.True(routes.Distance(s_factory.CreatePoint(new Coordinate(place.X, place.Y))) < 0.01, $"{place} lies on no water");

        // The number must match exactly, so places left in a map without this mode fail too.
        var alone = map.Modes.Contains("alone") ? 10 : 0;
        Assert.True(map.FreeForAllStarts.Length == alone, $"There are {map.FreeForAllStarts.Length} places \"alone\", and its modes need {alone}");
        Assert.True(map.Safe.Length >= 3 && map.Safe[^1] == map.Safe[^2], $"The last two places \"safe\" must be the same one, where the circle ends: {string.Join(" ", map.Safe)}");
        Assert.True(map.Starts.All(start => start != null), "A side has no \"start\"");
        Assert.True(map.RespawnAreas.All(places => places.Length > 0), "A side has no \"back\", where ships return");
        Assert.True(!map.Modes.Contains("point") || map.Rings.Length > 0, "The mode \"point\" needs a \"ring\"");
        Assert.True(!map.Modes.Contains("flags") || map.Flags.All(flag => flag != null), "The mode \"flags\" needs a \"flag\" for each side");
        Assert.InRange(map.Amplitudes.Values.Max(), 0.9f, 1);
        Assert.Equal(0.25f, map.Amplitudes.Values.Min());
    }

    /// <summary>
    /// A start gives its five berths, 0 to 4, and not its middle, since an outer berth can lie on
    /// land where the middle doesn't. OfType drops flags that are null.
    /// </summary>
    private static IEnumerable<Vector2> Places(MapFile map) =>
    [
        .. map.Starts.SelectMany(s => Enumerable.Range(0, 5).Select(s!.Value.SpawnPoint)),
        .. map.RespawnAreas.SelectMany(r => r).Select(r => r.Place),
        .. map.Flags.OfType<MapArea>().Select(f => f.Place),
        .. map.Rings.Select(r => r.Place),
        .. map.FreeForAllStarts.Select(a => a.Place),
        .. map.LastCircles,
        .. map.Safe,
    ];

    private static Geometry WaterOf(MapFile map)
    {
        // CreatePolygon wants a closed ring, so the first point is added again at the end.
        Polygon Of(Vector2[] ring) => s_factory.CreatePolygon([.. ring.Append(ring[0]).Select(p => new Coordinate(p.X, p.Y))]);
        return map.Islands.Aggregate((Geometry)Of(map.Edge), (water, island) => water.Difference(Of(island.Outline)));
    }

    /// <summary>Where two shores come too near to each other.</summary>
    private static IEnumerable<string> Straits(Polygon water)
    {
        var shores = water.InteriorRings.Prepend(water.ExteriorRing).ToArray();
        // Skipping past its own index takes each pair of shores once: of three, 0-1, 0-2 and 1-2.
        return from a in shores.Index()
               from b in shores.Skip(a.Index + 1)
               let near = DistanceOp.NearestPoints(a.Item, b)
               where near[0].Distance(near[1]) < Passage
               select $"{near[0].Distance(near[1]):0.0} at {near[0].X:0.0},{near[0].Y:0.0}";
    }

    private static IEnumerable<Geometry> Triangles(MapTriangles triangles) =>
        triangles.Indices.Chunk(3).Select(t => s_factory.CreatePolygon([.. t.Append(t[0]).Select(i => new Coordinate(triangles.Points[i].X, triangles.Points[i].Y))]));

    private static double AreaOf(MapTriangles triangles) => Triangles(triangles).Sum(t => t.Area);

    /// <summary>
    /// The smaller index goes first in the key, so that neighbours who run along an edge in
    /// opposite ways meet in one group: triangles 0,1,2 and 0,2,3 share 0-2, which leaves the walls
    /// 0-1, 1-2, 2-3 and 0-3. Neighbours must share indices; equal points under two indices would
    /// look like walls.
    /// </summary>
    private static IEnumerable<(Vector2 A, Vector2 B)> Walls(MapTriangles triangles) =>
        triangles.Indices.Chunk(3).SelectMany(t => ((int, int)[])[(t[0], t[1]), (t[1], t[2]), (t[2], t[0])])
            .GroupBy(e => (Math.Min(e.Item1, e.Item2), Math.Max(e.Item1, e.Item2)))
            .Where(g => g.Count() == 1)
            .Select(g => (triangles.Points[g.Key.Item1], triangles.Points[g.Key.Item2]));

    /// <summary>Groups of triangles that share corners.</summary>
    private static int Areas(MapTriangles triangles)
    {
        var leaders = Enumerable.Range(0, triangles.Points.Length).ToArray();
        int Leader(int i) => leaders[i] == i ? i : leaders[i] = Leader(leaders[i]);
        // Leaders are relinked and not the corners themselves, or the rest of their groups would
        // be left behind. Triangles 0,1,2 and 2,3,4 both end under 0 and count as one area.
        foreach (var t in triangles.Indices.Chunk(3))
            leaders[Leader(t[1])] = leaders[Leader(t[2])] = Leader(t[0]);
        // Goes by the indices and not the points, so a point that no triangle uses is no area.
        return triangles.Indices.Select(Leader).Distinct().Count();
    }

    [Fact]
    public void GroupsTurnAndMirrorPlacesAndHeadings()
    {
        var map = MapReader.Read("a.txt", """
            map a field=40,30,10 modes=elimination
              group mirror
                start -30,5 80 gap=4
              group turn=4
                safe 0,20       // north, east, south, west
              group turn=2
                isle reef -10,0 2
              node Camera 1,2,3 10
            """);
        Assert.Equal(new(new(-30, 5), 80, 4), map.Starts[0]);
        // Mirroring negates x and turns the heading into 360 - 80.
        Assert.Equal(new(new(30, 5), 280, 4), map.Starts[1]);
        // Each quarter turn goes clockwise, and the last place comes twice, as AMapCanBeSailed
        // demands.
        Assert.Equal([new(0, 20), new(20, 0), new(0, -20), new(-20, 0), new(-20, 0)], map.Safe);
        // The text gives x, z and then the height, while the height is Y in the vector.
        Assert.Equal(new Vector3(1, 3, 2), map.FindNode("Camera")!.Value.Place);
        Assert.Equal(2, map.Islands.Length);
        Assert.Empty(map.Cover);
        Assert.InRange(map.LandDistance.Sample(-10, 0), 0.3f, 0.6f);
        Assert.InRange(map.LandDistance.Sample(0, 0), 7.7f, 9.2f);
        // Heading 80 looks right: the first berth lies to port.
        Assert.True(map.Starts[0]!.Value.SpawnPoint(0).Y > map.Starts[0]!.Value.SpawnPoint(4).Y);
    }

    [Fact]
    public void IslandsCarryWhatStandsOnThem()
    {
        const string ISLAND = "map a field=40,30,10\n  isle beach 5,5 6 seed=3\n  use lighthouse 5,5\n  use buoy 30,0";
        var map = MapReader.Read("a.txt", ISLAND);
        var pieces = MapScenery.Build(map, ModelLibrary.Shared, new(1, 1, 0));
        // The lighthouse joins the isle it stands on; the buoy at 30,0 makes a piece of its own.
        Assert.Equal(2, pieces.Length);
        var island = pieces[0];
        Assert.InRange(island.Near.Triangles, 1000, 4300);
        Assert.InRange(island.Far.Triangles, 300, 1600);
        Assert.Equal(island.Near.Positions.Length, island.Near.Sun.Length);
        Assert.Contains(1f, island.Near.Sun);
        Assert.Contains(0f, island.Near.Sun);
        // The lighthouse, 2.4 high, stands on the rock, not in it; the buoy floats.
        Assert.True(island.Near.Max.Y > 2.8f);
        Assert.InRange(pieces[1].Near.Min.Y, -0.2f, 0);
        Assert.Equal(island.Near.Positions, MapScenery.Build(map, ModelLibrary.Shared, new(1, 1, 0))[0].Near.Positions);
    }

    [Fact]
    public void LandKeepsItsTowersAndTreesWhenOneComesNearer()
    {
        var coast = MapReader.Read("a.txt", "map a field=40,30,10\n  isle cliff 0,0 9 height=6").Islands[0].Coasts[0];
        var (near, far) = (IslandBuilder.Build(coast, LandPaint.Named("sand"), true, false, []), IslandBuilder.Build(coast, LandPaint.Named("sand"), false, false, []));
        static float Top(IslandBuilder land) => land.Parts.SelectMany(p => p.Points).Max(p => p.Y);
        Assert.InRange(Top(near), Top(far) - 0.5f, Top(far) + 0.5f);
        var trees = far.Plants.Where(p => p.Model == "tree").ToArray();
        // Assert.All passes on an empty list, so there must be trees first.
        Assert.True(trees.Length > 5);
        Assert.All(trees, tree => Assert.Contains(near.Plants, p => p.Model == "tree" && Vector3.Distance(p.Place, tree.Place) < 0.6f));
    }

    [Fact]
    public void LandThrowsAShadowAndStopsWhatIsSeenToFly()
    {
        var map = MapReader.Read("a.txt", "map a field=40,30,10\n  isle cliff 0,0 6 height=6");
        // The sun stands toward -x at 45 degrees, so the shadow falls on the +x side and -8,0
        // stays lit.
        var sun = new Vector3(-1, 1, 0);
        var land = MapScenery.ComputeShadows(map, MapScenery.Build(map, ModelLibrary.Shared, sun), sun);
        Assert.InRange(land.Shadows.Sample(6.7f, 0), 0.5f, 1);
        Assert.Equal(0, land.Shadows.Sample(-8, 0));
        // The wall for shells is as wide up here as at the foot; the shell comes down on the grass behind its edge.
        var burst = land.FindExplosionPlace(new(-6, 5, 3), new(10, 0, 0));
        Assert.InRange(burst.X, -6, 0);
        Assert.InRange(burst.Y, 0.5f, 5);
        Assert.Equal(new(-30, 5, 0), land.FindExplosionPlace(new(-30, 5, 0), new(-10, 0, 0)));
    }

    [Theory]
    [InlineData("map a field=40,30,10\n  stone cheese", "a.txt(2): there is no stone \"cheese\", only sand, red, chalk, slate")]
    [InlineData("map a field=40,30,10\n  isle sand 0,0 3", "a.txt(2): unknown kind of coast \"sand\"")]
    [InlineData("map a field=40,30,10\n\n  ring 0,0", "a.txt(3): expected: ring x,z r")]
    [InlineData("map a field=40,30,10 modes=chess", "a.txt(1): unknown mode \"chess\"")]
    [InlineData("map a field=40,30,10\n  start 0,3 90", "a.txt(2): this belongs to a side, but lies in the middle")]
    public void AMistakeInAMapIsToldWithItsLine(string text, string message) =>
        Assert.Equal(message, Assert.Throws<RecipeException>(() => MapReader.Read("a.txt", text)).Message);
}
