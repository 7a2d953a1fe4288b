/*
 * Checks the content folder against the code that uses it: templates, components, tutorial
 * targets, guns on their ships, and sprites. The tests share no state but the assemblies that the
 * static constructor loads, so they can run in any order. Most gather their problems in a list and
 * assert at the end, so that one run names all that it found. Two of them compare geometry from
 * ModelLibrary, triangle by triangle or with rays against a hull.
 */
using System.Numerics;
using System.Reflection;
using System.Text.RegularExpressions;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Every template and sprite of the content folder is sound, down to the last reference.</summary>
public sealed class ContentTests
{
    /// <summary>
    /// Runs before the first test, so that the components of these assemblies can be found when
    /// templates name them.
    /// </summary>
    static ContentTests()
    {
        // Templates name components of the whole game.
        foreach (var name in (string[])["Zorth.Client", "Zorth.Practice"])
            Assembly.Load(name);
    }

    [Fact]
    public void EveryTemplateCanBeBuilt()
    {
        // Handed to Templates.Check as a further test of each component. Null means no fault, and
        // a renderer with an empty model name passes.
        static string? FindFault(Component component) =>
            component is ModelRenderer { Model: not "" } shown && !ModelLibrary.Shared.Has(shown.Model) ? $"there is no model \"{shown.Model}\"" : null;

        var problems = Templates.AllPaths().SelectMany(path => Templates.Check(path, FindFault)).Select(p => p.ToString()).Distinct();
        Assert.True(!problems.Any(), string.Join('\n', problems));
    }

    [Fact]
    public void EveryPartThatAClassLooksForIsNamedByATemplate()
    {
        var forgotten = Templates.FindUnsetParts();
        Assert.True(forgotten.Count == 0, "No template names these parts, so they are never shown. What finds its part by itself needs no [Bound].\n" + string.Join('\n', forgotten));
    }

    /// <summary>Neither a template nor code nor a scene: nobody would see whether it works, and it looks as if it could go.</summary>
    [Fact]
    public void EveryComponentHasAPlace()
    {
        var assemblies = ((string[])["Zorth.Engine", "Zorth.Rules", "Zorth.Client", "Zorth.Practice", "gullwake"]).Select(Assembly.Load).ToList();
        var used = Templates.FindUsedComponents();
        // The scenes' own assembly counts as a place of use, but its components aren't asked for a
        // place themselves: it is appended here and is missing from the list below.
        used.UnionWith(assemblies.Append(typeof(ContentTests).Assembly).SelectMany(assembly => assembly.GetTypes()).SelectMany(CompiledCode.MethodsOf).SelectMany(CompiledCode.MadeIn));
        // A component also counts as used when a type derived from it is, hence IsAssignableTo and
        // not a plain lookup. Abstract ones are left out, as nobody can make them.
        var idle = assemblies.SelectMany(assembly => assembly.GetTypes()).Where(type => type.IsSubclassOf(typeof(Component)) && !type.IsAbstract)
            .Where(type => !used.Any(other => other.IsAssignableTo(type))).Select(type => type.Name);
        Assert.True(!idle.Any(), "No template names these components, and no code or scene makes them. One that is meant for later gets a scene in tests/scenes.\n" + string.Join('\n', idle));
    }

    /// <summary>Else the tutorial waits for ever. What code makes (lists, numbered slots) is left out.</summary>
    [Fact]
    public void EveryPartThatATutorialPointsAtIsThere()
    {
        const string dialogs = "Hub/Layers/Dialogs/";
        var lines = new List<int>();
        var rows = CSV.Parse(Content.ReadText("tables/tutorials.csv")!, lines);
        var problems = new List<string>();
        // lines runs beside rows and gives each row's line in the file for the message. The first
        // row holds the column names.
        foreach (var (row, line) in rows.Zip(lines).Skip(1))
        {
            if (row[Array.IndexOf(rows[0], "Highlight")] is not { Length: > 0 } target)
                continue;
            // Cuts the target down to what a template itself contains.
            // "Hub/Layers/Dialogs/Shop/List/Viewport/Content/Row" becomes "Shop/List", and
            // "Shop/Slots/Slot (3)" becomes "Shop/Slots". What stands before the first slash is
            // the template, the rest the path within it.
            var path = Regex.Replace(target.Replace(dialogs, ""), @"/(Viewport/Content/.*|[^/]+ \(\d+\))$", "").Split('/', 2);
            if (Content.Load<SceneObject>(path[0])?.Find(path[1]) == null)
                problems.Add($"content/tables/tutorials.csv:{line}: nothing stands at {target}");
        }
        Assert.True(problems.Count == 0, string.Join('\n', problems));
    }

    /// <summary>On deck a gun is put together of parts, its picture is one model: both have the same number of triangles in each colour.</summary>
    [Fact]
    public void WhatStandsOnDeckLooksLikeItsPicture()
    {
        // Takes the indices in threes, gives each triangle the colour of its first corner without
        // the top byte, and counts. Sorting by colour makes the text independent of the order of
        // parts: 12 triangles of 00FF00 read "12 of 00FF00".
        static string Describe(IEnumerable<(string Model, string Colours)> models) => string.Join(", ", models.Select(part => ModelLibrary.Shared.Get(part.Model, ModelLevel.Near, part.Colours))
            .SelectMany(mesh => mesh.Indices.Chunk(3).Select(corners => mesh.Colours[corners[0]] & 0xFFFFFF))
            .CountBy(colour => colour).OrderBy(of => of.Key).Select(of => $"{of.Value} of {of.Key:X6}"));

        var items = CSV.Parse(Content.ReadText("tables/items.csv")!);
        var (icon, prefab) = (Array.IndexOf(items[0], "Icon"), Array.IndexOf(items[0], "Prefab"));
        var guns = items.Skip(1).Where(row => row[prefab]?.StartsWith("weapons/", StringComparison.Ordinal) == true).Select(row => (Icon: row[icon]!, Prefab: row[prefab]!)).Distinct().ToList();
        // Assert.All passes on an empty list, so a renamed column or folder would otherwise go
        // unnoticed.
        Assert.NotEmpty(guns);
        Assert.All(guns, gun =>
        {
            // A sprite's model is a name, optionally followed by a space and its colours. Only the
            // first space divides, so "gun red blue" gives "gun" and "red blue".
            var picture = Sprite.Load(gun.Icon)!.Model!.Split(' ', 2);
            var onDeck = Content.Load<SceneObject>(gun.Prefab)!.GetAllInChildren<ModelRenderer>(true);
            // The icon stands on both sides so that a failure names the gun; it can't cause a
            // difference itself.
            Assert.Equal($"{gun.Icon}: {Describe([(picture[0], picture.ElementAtOrDefault(1) ?? "")])}", $"{gun.Icon}: {Describe(onDeck.Select(part => (part.Model, part.Colours)))}");
        });
    }

    /// <summary>Raised as in the harbour, and level as in battle, ahead and to the side: the bow is high on some ships.</summary>
    [Fact]
    public void GunsStandOnDeckAndClearTheBow()
    {
        var (ships, guns) = (Prefabs("ships", "ships/"), Prefabs("items", "weapons/"));
        Assert.NotEmpty(ships);
        Assert.NotEmpty(guns);
        var problems = new List<string>();
        foreach (var ship in ships)
        {
            var shape = ModelLibrary.Shared.Get(Content.Load<SceneObject>(ship)!.Get<ModelRenderer>()!.Model, ModelLevel.Near);
            // The hull stays at the origin, so places in the ship's model can be used as world
            // positions for rays and guns.
            var hull = new SceneObject("Hull").AddComponent<MeshCollider>(collider => collider.Mesh = Mesh.From(shape));
            Assert.True(shape.TryFindNode("Weapon", out var place));
            // The ray starts 0.01 above the gun's place and reaches 0.03 down, so the deck has to
            // lie between there and 0.02 below it.
            if (hull.Raycast(new Ray(place.Place.Translation + Vector3.UnitY * 0.01f, -Vector3.UnitY), 0.03f) == null)
                problems.Add($"{ship}: guns float above the deck");
            foreach (var prefab in guns)
            {
                var gun = Content.Load<SceneObject>(prefab)!.CopyDetached();
                gun.Transform.LocalPosition = place.Place.Translation;
                // The raised pose has to come first: levelling changes the gun's barrel, and the
                // same copy is used for all three poses.
                foreach (var (turn, isLevel) in ((float, bool)[])[(0, false), (0, true), (45, true)])
                {
                    gun.Transform.LocalAngles = new Vector3(0, turn, 0);
                    if (isLevel)
                        gun.Get<Turret>()!.Barrel?.Transform.LocalAngles = Vector3.Zero;
                    // Each edge is followed as a ray no longer than the edge itself. A hit counts
                    // only if the point touched belongs to the barrel, because an edge may begin
                    // there and end in the gun's foot.
                    if (Edges(gun).Any(edge => hull.Raycast(new Ray(edge.From, edge.To - edge.From), Vector3.Distance(edge.From, edge.To)) is { } hit && IsBarrel(gun, hit.Point)))
                        problems.Add($"{ship}: {prefab}, turned by {turn} degrees{(isLevel ? ", level" : "")}");
                }
            }
        }
        Assert.True(problems.Count == 0, string.Join('\n', problems));

        static List<string> Prefabs(string table, string folder)
        {
            var rows = CSV.Parse(Content.ReadText($"tables/{table}.csv")!);
            // OfType drops rows without a prefab, and Distinct keeps items that share one from
            // being tried repeatedly.
            return [.. rows.Skip(1).Select(row => row[Array.IndexOf(rows[0], "Prefab")]).OfType<string>().Where(prefab => prefab.StartsWith(folder, StringComparison.Ordinal)).Distinct()];
        }

        // A gun's foot may stand in the deck, and its rear may touch a house or a sail.
        static bool IsBarrel(SceneObject gun, Vector3 point) => gun.Transform.ToLocal(point) is { Y: > 0.05f, Z: > 0.17f };

        // Each triangle gives its three edges, 0 to 1, 1 to 2 and 2 to 0, in world space as the
        // gun is turned at that moment. An edge is kept if at least one end belongs to the barrel.
        static IEnumerable<(Vector3 From, Vector3 To)> Edges(SceneObject gun) =>
            from part in gun.GetAllInChildren<ModelRenderer>(true)
            let mesh = ModelLibrary.Shared.Get(part.Model, ModelLevel.Near)
            let corners = mesh.Positions.Select(part.Transform.ToWorld).ToArray()
            from triangle in mesh.Indices.Chunk(3)
            from i in Enumerable.Range(0, 3)
            let edge = (From: corners[triangle[i]], To: corners[triangle[(i + 1) % 3]])
            where IsBarrel(gun, edge.From) || IsBarrel(gun, edge.To)
            select edge;
    }

    [Fact]
    public void EverySpriteCanBeDrawn()
    {
        var problems = Sprite.AllPaths().GroupBy(path => path).Where(same => same.Count() > 1).Select(same => $"{same.Key} is drawn {same.Count()} times: only the first is ever shown").ToList();
        foreach (var path in Sprite.AllPaths())
        {
            try
            {
                // The picture itself isn't needed: drawing it at half size shows whether the
                // sprite's contents hold up. A FormatException becomes one more problem, so the
                // sprites after it are still tried.
                if (Sprite.Load(path) is { } sprite)
                    sprite.PictureFor(sprite.Size / 2);
                else
                    problems.Add($"{path} can't be read");
            }
            catch (FormatException e)
            {
                problems.Add($"{path}: {e.Message}");
            }
        }
        Assert.True(problems.Count == 0, string.Join('\n', problems));
    }
}
