/*
 * Turns the coasts of a map into polygons and derives islands, cover, water and routes from them.
 * The constructor checks the polygons at once, while land and water wait until first use: land is
 * the union of the coasts, water is the field's edge minus that land. Islands and cover match
 * coasts to polygons by index, so they need the array that the constructor got, in the same order.
 * The static methods share no results with an instance and work only on the outline they are
 * given.
 */
using System.Numerics;
using NetTopologySuite.Algorithm.Construct;
using NetTopologySuite.Geometries;
using NetTopologySuite.Operation.Buffer;
using NetTopologySuite.Operation.Overlay;
using NetTopologySuite.Operation.OverlayNG;
using NetTopologySuite.Triangulate.Polygon;

namespace Zorth.Engine;

/// <summary>Computes islands, water and routes from the coasts of a map. All points are rounded to a thousandth, so that every machine gets the same ones.</summary>
internal sealed class MapGeometry
{
    /// <summary>
    /// Routes keep this far from coasts and from the field's edge, so a channel narrower than 2.6
    /// is closed to them.
    /// </summary>
    private const double RouteDistance = 1.3;
    private static readonly PrecisionModel s_precision = new(1000);
    private static readonly GeometryFactory s_factory = new(s_precision);
    private static readonly BufferParameters s_round = new(3);

    private readonly Polygon[] m_polygons;
    private readonly Lazy<Geometry> m_land;
    private readonly Lazy<Geometry> m_water;

    /// <summary>
    /// A coast that crosses itself is refused here, while the map line is at hand for the error,
    /// because the overlays need valid polygons.
    /// </summary>
    public MapGeometry(Vector2[] edge, MapCoast[] coasts, RecipeLine map)
    {
        m_polygons = [.. coasts.Select(c => PolygonOf(c.Points))];
        for (var i = 0; i < m_polygons.Length; i++)
        {
            if (!m_polygons[i].IsValid)
                throw map.MakeError($"the {coasts[i].Kind.ToString().ToLowerInvariant()} at {coasts[i].Points[0]} crosses itself");
        }
        m_land = new(() => m_polygons.Length == 0 ? s_factory.CreatePolygon() : UnaryUnionNG.Union(m_polygons, s_factory, s_precision));
        m_water = new(() => OverlayNG.Overlay(PolygonOf(edge), m_land.Value, SpatialFunction.Difference, s_precision));
    }

    /// <summary>
    /// Outlines don't repeat their first point, but a polygon's ring must end where it began, so
    /// that point is added again.
    /// </summary>
    private static Polygon PolygonOf(Vector2[] points)
    {
        Coordinate At(Vector2 p) => new(s_precision.MakePrecise(p.X), s_precision.MakePrecise(p.Y));
        return s_factory.CreatePolygon([.. points.Select(At), At(points[0])]);
    }

    /// <summary>
    /// Reverses what PolygonOf does: drops the repeated end and makes the ring anticlockwise, holes
    /// included.
    /// </summary>
    private static Vector2[] PointsOf(LineString ring)
    {
        var points = ring.Coordinates[..^1].Select(c => new Vector2((float)c.X, (float)c.Y)).ToArray();
        if (Outlines.Area(points) < 0)
            Array.Reverse(points);
        return points;
    }

    /// <summary>
    /// Overlays and buffers may return one polygon, several or none, also mixed with lines and
    /// points; only polygons that aren't empty pass.
    /// </summary>
    private static IEnumerable<Polygon> Polygons(Geometry geometry)
    {
        for (var i = 0; i < geometry.NumGeometries; i++)
        {
            if (geometry.GetGeometryN(i) is Polygon { IsEmpty: false } polygon)
                yield return polygon;
        }
    }

    /// <summary>
    /// A negative distance shrinks. The union with a precision model puts the buffer's new corners
    /// on the grid of thousandths.
    /// </summary>
    private static Geometry Grown(Geometry geometry, double by) => UnaryUnionNG.Union(geometry.Buffer(by, s_round), s_precision);

    public MapIsland[] Islands(MapCoast[] coasts) => [.. Polygons(m_land.Value).Select(land => new MapIsland(
        PointsOf(land.ExteriorRing),
        [.. land.InteriorRings.Select(PointsOf)],
        [.. coasts.Where((_, i) => m_polygons[i].Intersects(land))]))];

    /// <summary>The prisms that stop shells and sight. On a beach they begin at the rock, not at the water.</summary>
    public MapPrism[] Cover(MapCoast[] coasts) => [.. coasts.SelectMany((coast, i) => coast.Kind switch
    {
        CoastKind.Reef => [],
        CoastKind.Beach => Polygons(Grown(m_polygons[i], -BeachWidth(coast))).Select(p => new MapPrism(PointsOf(p.ExteriorRing), coast.Height)),
        _ => [new MapPrism(coast.Points, coast.Height)],
    })];

    /// <summary>The width of a beach up to the rock.</summary>
    public static double BeachWidth(MapCoast coast) => Math.Min(1.5, Math.Sqrt(Math.Abs(Outlines.Area(coast.Points)) / Math.PI) / 3);

    /// <summary>Shrinks an outline by a distance, cuts out the given areas and returns the largest remaining piece; null if nothing is left.</summary>
    public static Vector2[]? Shrink(Vector2[] outline, double by, IEnumerable<MapArea>? taken = null)
    {
        Geometry left = PolygonOf(outline).Buffer(-by, s_round);
        foreach (var area in taken ?? [])
        {
            // Very narrow pieces are left out.
            var circle = s_factory.CreatePoint(new Coordinate(area.Place.X, area.Place.Y)).Buffer(area.Radius);
            // Shrinking and growing by 0.3 removes what is narrower than 0.6. It also rounds
            // corners, so outlines that the circle doesn't touch are spared.
            if (left.Intersects(circle))
                left = left.Difference(circle).Buffer(-0.3, s_round).Buffer(0.3, s_round);
        }
        // MaxBy returns null when no polygon is left, which the next line relies on.
        var largest = Polygons(left).MaxBy(p => p.Area);
        return largest == null || largest.Area < 0.05 ? null : PointsOf(largest.ExteriorRing);
    }

    /// <summary>The largest circle within an outline.</summary>
    public static MapArea CircleInside(Vector2[] outline)
    {
        // The radius line runs from the circle's middle to the nearest edge, so its start and
        // length give the circle, to a tolerance of 0.05.
        var line = MaximumInscribedCircle.GetRadiusLine(PolygonOf(outline), 0.05);
        return new(new((float)line.StartPoint.X, (float)line.StartPoint.Y), (float)line.Length);
    }

    /// <summary>Cuts a long outline into pieces that are about as long as wide, with gaps between them.</summary>
    public static IEnumerable<Vector2[]> Compact(Vector2[] outline, double longest, double gap)
    {
        Geometry left = PolygonOf(outline).Buffer(0);
        for (var piece = 0; piece < 6 && !left.IsEmpty; piece++)
        {
            var largest = Polygons(left).MaxBy(p => p.Area)!;
            if (largest.Area < 0.3)
                yield break;
            // With a radius of 2, longest 1.5 and gap 0.5, the piece reaches 3 from the middle and
            // 3.5 are removed, which leaves the gap to the next piece.
            var circle = CircleInside(PointsOf(largest.ExteriorRing));
            if (circle.Radius < 0.3f)
                yield break;
            var middle = s_factory.CreatePoint(new Coordinate(circle.Place.X, circle.Place.Y));
            var part = Polygons(largest.Intersection(middle.Buffer(circle.Radius * longest, 4))).MaxBy(p => p.Area);
            if (part != null)
                yield return PointsOf(part.ExteriorRing);
            left = left.Difference(middle.Buffer(circle.Radius * longest + gap));
        }
    }

    /// <summary>Triangulates the area between an outline and its holes; the triangles face upwards.</summary>
    public static MapTriangles Triangulate(Vector2[] outline, IEnumerable<Vector2[]> holes)
    {
        Geometry area = PolygonOf(outline).Buffer(0);
        foreach (var hole in holes)
            area = area.Difference(PolygonOf(hole).Buffer(0));
        return Triangles(area);
    }

    public MapTriangles BuildWater() => Triangles(m_water.Value);

    public MapTriangles BuildRoutes() => Triangles(Grown(m_water.Value, -RouteDistance));

    private static MapTriangles Triangles(Geometry area)
    {
        // Corners with equal coordinates share one number, also across polygons. Without that,
        // inner edges would seem to belong to a single triangle and pass for coasts.
        var numbers = new Dictionary<(double, double), int>();
        var points = new List<Vector2>();
        var indices = new List<int>();
        int NumberOf(Coordinate corner)
        {
            if (!numbers.TryGetValue((corner.X, corner.Y), out var number))
            {
                numbers.Add((corner.X, corner.Y), number = points.Count);
                points.Add(new((float)corner.X, (float)corner.Y));
            }
            return number;
        }
        foreach (var polygon in Polygons(area))
        {
            foreach (var triangle in Polygons(new ConstrainedDelaunayTriangulator(polygon).GetResult()))
            {
                var corners = triangle.ExteriorRing.Coordinates;
                var (a, b, c) = (corners[0], corners[1], corners[2]);
                // Clockwise from above: the front looks up.
                var clockwise = (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y) < 0;
                // For (0,0), (1,0), (0,1) the cross product is 1, so b and c are swapped.
                indices.AddRange([NumberOf(a), NumberOf(clockwise ? b : c), NumberOf(clockwise ? c : b)]);
            }
        }
        return new([.. points], [.. indices]);
    }
}
