/*
 * Checks the search for routes over water made of triangles. Make turns rows of text into a mesh
 * of unit squares and Route prints the corners found, so that the small tests compare plain
 * strings. The last test takes the maps in the content folder and samples the way between their
 * two starts.
 */
using System.Numerics;

namespace Zorth.Engine.Tests;

public class NavigationTests
{
    /// <summary>Water of unit squares; "#" is land.</summary>
    private static NavigationMesh Make(params string[] rows)
    {
        var width = rows[0].Length + 1;
        var points = new Vector2[width * (rows.Length + 1)];
        for (var i = 0; i < points.Length; i++)
            points[i] = new Vector2(i % width, i / width);
        var indices = new List<int>();
        for (var y = 0; y < rows.Length; y++)
        {
            for (var x = 0; x < rows[y].Length; x++)
            {
                var a = x + width * y;
                // Both triangles use the indices of the shared grid points, so neighbouring
                // squares hang together; with a width of 3, square 1 of row 0 has the corners 1,
                // 2, 5 and 4.
                if (rows[y][x] == '.')
                    indices.AddRange([a, a + 1, a + 1 + width, a, a + 1 + width, a + width]);
            }
        }
        return new NavigationMesh(new MapTriangles(points, [.. indices]));
    }

    private static string Route(NavigationMesh mesh, float x0, float y0, float x1, float y1)
    {
        var corners = new List<Vector2>();
        return mesh.FindRoute(new(x0, y0), new(x1, y1), corners) ? string.Join(" ", corners.Select(c => FormattableString.Invariant($"{c.X},{c.Y}"))) : "none";
    }

    [Fact]
    public void TheShortestWayBendsRoundTheCapes()
    {
        var mesh = Make(
            ".....",
            ".###.",
            ".###.",
            ".....",
            "####.",
            ".....");
        Assert.Equal("0.5,0.5 4.5,0.5", Route(mesh, 0.5f, 0.5f, 4.5f, 0.5f));
        Assert.Equal("0.5,2 1,3 3.5,3.5", Route(mesh, 0.5f, 2, 3.5f, 3.5f));
        Assert.Equal("0.5,3.5 4,4 4,5 0.5,5.5", Route(mesh, 0.5f, 3.5f, 0.5f, 5.5f));
        // From land the nearest water counts.
        Assert.Equal("1.2,1.5 0.5,2.5", Route(mesh, 1.2f, 1.5f, 0.5f, 2.5f));
    }

    [Fact]
    public void WhereNoWayLeadsThereIsNone()
    {
        var mesh = Make(".#.", ".#.");
        Assert.Equal("none", Route(mesh, 0.5f, 0.5f, 2.5f, 0.5f));
        Assert.Equal("none", Route(mesh, float.NaN, 0, 0, 0));
        Assert.Equal("none", Route(new NavigationMesh(new MapTriangles([], [])), 0, 0, 1, 1));
    }

    [Fact]
    public void EveryArenaCanBeCrossedWithinItsWater()
    {
        var corners = new List<Vector2>();
        foreach (var file in Directory.GetFiles(Path.Combine(Content.Root, "maps"), "*.txt"))
        {
            var map = MapFile.Read(file);
            var mesh = new NavigationMesh(map.Routes);
            // Only maps with exactly two starts, both set, are crossed.
            if (map.Starts is not [{ } left, { } right])
                continue;
            Assert.True(mesh.FindRoute(left.Place, right.Place, corners), map.Name);
            // The pairs are copied, because FindRoute below refills the same list.
            foreach (var (a, b) in corners.Zip(corners.Skip(1)).ToList())
            {
                for (var t = 0f; t <= 1; t += 0.05f)
                {
                    var place = Vector2.Lerp(a, b, t);
                    // The check rests on a route to a place off the water ending at the nearest
                    // water: the distance to the last corner then tells how far off the place
                    // lies.
                    mesh.FindRoute(place, place, corners);
                    Assert.True(Vector2.Distance(place, corners[^1]) < 0.01f, $"{map.Name}: {place} lies off the water");
                }
            }
        }
    }
}
