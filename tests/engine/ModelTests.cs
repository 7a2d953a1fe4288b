/*
 * Checks the recipes of the shared library and the code that builds, paints and keeps models. The
 * first test builds each recipe at each level in parallel and gathers what is wrong, with more
 * rules for the models in s_ships, which come from the ship templates. The others make small
 * libraries from strings, or compare a result with another way to the same answer: a tree of
 * triangles with single triangles, a picture read after damage with the one painted before.
 */
using System.Numerics;

namespace Zorth.Engine.Tests;

public class ModelTests
{
    /// <summary>The models of all ships that are sailed.</summary>
    private static readonly HashSet<string> s_ships = [.. Directory.EnumerateFiles(Path.Combine(Content.Root, "templates", "ships"))
        .Select(Content.ReadXmlFile).Where(ship => ship.Attribute("of")?.Value == "ships/hull").Select(ship => ship.Attribute("model")!.Value)];

    [Fact]
    public void EveryRecipeBuildsClosedPartsWithinItsLimitsAtEveryLevel()
    {
        var library = ModelLibrary.Shared;
        Assert.Empty(library.Problems);
        // Without ships, the checks on ships below would pass unnoticed.
        Assert.NotEmpty(s_ships);
        // Filled from several threads, and sorted at the end because the order of arrival is
        // chance.
        var wrong = new System.Collections.Concurrent.ConcurrentBag<string>();
        Parallel.ForEach(library.Names, name =>
        {
            foreach (var level in Enum.GetValues<ModelLevel>())
            {
                ModelBuilder.Result built;
                try
                {
                    built = library.Parts(name, level);
                }
                catch (RecipeException e)
                {
                    wrong.Add(e.Message);
                    continue;
                }
                var nodes = built.Nodes.Select(n => n.Name).ToHashSet();
                // A ship is known by the templates, a weapon by its node "Muzzle"; a ship's muzzle
                // is looked for in the model with ".gun" added to its name.
                var (ship, weapon) = (s_ships.Contains(name), nodes.Contains("Muzzle"));
                var triangles = built.Parts.Sum(p => p.Faces.Count);
                if ((ship || weapon) && triangles > ModelRules.For(level).Limit(weapon))
                    wrong.Add($"{name}, {level}: {triangles} triangles");
                if (ship && (!nodes.IsSupersetOf(["Weapon", "Flag", "Funnel", "Rudder"]) || !library.Parts(name + ".gun", level).Nodes.Any(n => n.Name == "Muzzle")))
                    wrong.Add($"{name}, {level}: a node is missing");
                if (ship && built.Feet.Length == 0)
                    wrong.Add($"{name}, {level}: no outline at the waterline");
                if (ship && library.Get(name, level).Colours.SequenceEqual(library.Get(name, level, "skin=#010203").Colours))
                    wrong.Add($"{name}, {level}: its skin changes nothing");
                foreach (var part in built.Parts)
                {
                    var edges = part.Faces.SelectMany(f => ((int, int)[])[(f.A, f.B), (f.B, f.C), (f.C, f.A)]).ToArray();
                    // Closed means that each directed edge occurs once and its reverse does too. A
                    // tetrahedron has 12 in 6 pairs; without one face 9 are left, and three of
                    // them lack their partner.
                    var once = edges.ToHashSet();
                    if (once.Count != edges.Length || edges.Any(e => !once.Contains((e.Item2, e.Item1))))
                        wrong.Add($"{name}, {level}: a part with {part.Faces.Count} triangles at {part.Points[0]} isn't closed");
                }
            }
        });
        Assert.True(wrong.IsEmpty, string.Join('\n', wrong.Order()));
    }

    /// <summary>
    /// The last column is a piece of the message. A wrong argument is told at the line that uses
    /// the model, not inside that model, and a model that uses itself must end in an error, not in
    /// endless recursion.
    /// </summary>
    [Theory]
    [InlineData("model a\n  box 0,0,0 1,1 red", "2", "1,1")]
    [InlineData("model a\n  box 0,0,0 1,1,1 rde", "2", "rde")]
    [InlineData("model a\n\n  // a remark\n  ball 0,0,0 1 red size=3", "4", "size")]
    [InlineData("model a\n  use b 0,0,0", "2", "b")]
    [InlineData("model a\n  use a 0,0,0", "2", "without an end")]
    [InlineData("model a paint=red\n  use c 0,0,0 trim=red\nmodel c\n  ball 0,0,0 1 red", "2", "trim")]
    [InlineData("model a\n  box 0,0,0 1,1,1 red along=0,1,2", "2", "hull")]
    [InlineData("model a\n  tube 0,0,0 0,0,0 0,1,0 hard r=.1 red", "2", "no shape")]
    public void AMistakeInARecipeIsToldWithItsLine(string text, string line, string about)
    {
        // The constructor must accept the text, since the error is expected from Get. The first
        // file defines red, so that red is no mistake in the second.
        var library = new ModelLibrary([("x.txt", "colour red #FF0000"), ("a.txt", text)]);
        var problem = Assert.Throws<RecipeException>(() => library.Get("a", ModelLevel.Near));
        Assert.StartsWith($"a.txt({line}): ", problem.Message);
        Assert.Contains(about, problem.Message);
    }

    [Fact]
    public void ColoursReachWhereTheyShould()
    {
        var library = new ModelLibrary([("a.txt", """
            colour red #FF0000
            colour team #00FF00
            model ship skin=#0000FF
              use part 0,0,0 trim=skin
              use part 0,2,0
            model part trim=red
              box 0,0,0 1,1,1 trim
              box 0,1.2,0 1,.1,1 skin
              box 0,1.4,0 1,.1,1 team
            """)]);
        var mesh = library.Get("ship", ModelLevel.Far, "skin=#FFFFFF");
        // Height tells the boxes apart: the second use lies 2 higher, so its boxes are at 2, 3.2
        // and 3.4. FindIndex gives -1 where nothing matches, and the lookup then throws.
        uint At(float height) => mesh.Colours[Array.FindIndex(mesh.Positions, p => MathF.Abs(p.Y - height) < 1e-4f)];
        Assert.Equal(0xFFFFFFu, At(0) & 0xFFFFFF);
        // Red sits in the lowest byte. This use passes no trim, so the default holds, while skin
        // reaches the part without being passed.
        Assert.Equal(0x0000FFu, At(2) & 0xFFFFFF);
        Assert.Equal(0xFFFFFFu, At(3.2f) & 0xFFFFFF);
        Assert.True(ModelMesh.ReadAlpha(At(3.4f)).Team);
        Assert.False(ModelMesh.ReadAlpha(At(3.2f)).Team);
    }

    [Fact]
    public void APictureShowsTheModelFromItsViewOnClearGround()
    {
        // A red arm to the right and a green one ahead: seen from port, ahead is on the left.
        var library = new ModelLibrary([("a.txt", """
            model a view=90,10
              box 0,0,1 .2,.2,2 #00FF00
              box 0,0,0 .2,1,.2 #FF0000
            """)]);
        var picture = ModelPainter.Paint(library, "a", 64);
        uint At(int x, int y) => picture.Pixels[y * 64 + x];
        Assert.Equal(0u, At(2, 2));
        Assert.Equal(0xFFu, At(10, 42) >> 24);
        Assert.True((At(10, 42) >> 8 & 255) > (At(10, 42) & 255));
        Assert.True((At(58, 25) & 255) > (At(58, 25) >> 8 & 255));
        Assert.Equal(picture.Pixels, ModelPainter.Paint(library, "a", 64).Pixels);
    }

    /// <summary>
    /// A spread of 0 puts all middles but the first at the origin, since Pow(0, 0) is 1; 1e4 makes
    /// the last lie nearly 10000 times as far out as the first would.
    /// </summary>
    [Theory]
    [InlineData(300, 1)]
    [InlineData(300, 0)]
    [InlineData(200, 1e4)]
    public void RaysMeetInATreeWhatTheyMeetOneByOne(int count, double spread)
    {
        var dice = new Random(count);
        Vector3 Point(float size) => size * new Vector3(dice.NextSingle() - 0.5f, dice.NextSingle() - 0.5f, dice.NextSingle() - 0.5f);
        // Each next one lies further away, so that no place parts them into equal halves.
        var middles = Enumerable.Range(0, count).Select(i => Point(4) * (float)Math.Pow(spread, (double)i / count)).ToList();
        var corners = middles.SelectMany(middle => (Vector3[])[middle + Point(1), middle + Point(1), middle + Point(1)]).ToArray();
        var tree = new TriangleTree(corners);
        var single = corners.Chunk(3).Select(triangle => new TriangleTree(triangle)).ToList();
        for (var i = 0; i < 500; i++)
        {
            var (from, to) = (Point(6), Vector3.Normalize(Point(1)));
            // Min skips the misses and gives null if all missed. The tree must find exactly the
            // same way, as no tolerance is given.
            var nearest = single.Select(t => t.Hit(from, to, 5)?.Way).Min();
            Assert.Equal(nearest, tree.Hit(from, to, 5)?.Way);
            Assert.Equal(nearest != null, tree.Blocks(from, to, 5));
        }
    }

    [Fact]
    public void AKeptPictureThatIsDamagedIsPaintedAnew()
    {
        var painted = ModelPictures.Get(ModelLibrary.Shared, "coins", 64).Pixels;
        var file = new DirectoryInfo(Path.Combine(UserFolder.Path, "pictures")).EnumerateFiles("*", SearchOption.AllDirectories).MaxBy(file => file.LastWriteTimeUtc)!.FullName;
        var good = File.ReadAllBytes(file);
        // The step is more than a fortieth of the length, so at most 40 places are tried, and + 1
        // keeps it above zero for short files: 1000 bytes give a step of 26 and 39 places.
        for (var at = 0; at < good.Length; at += good.Length / 40 + 1)
        {
            var damaged = good.ToArray();
            damaged[at] ^= 4;
            File.WriteAllBytes(file, damaged);
            Assert.Equal(painted, ModelPictures.Get(ModelLibrary.Shared, "coins", 64).Pixels);
        }
    }
}
