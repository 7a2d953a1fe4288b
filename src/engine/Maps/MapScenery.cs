using System.Numerics;

namespace Zorth.Engine;

/// <summary>Builds the meshes of a map's land and of the models on it. That takes some time, so call it on another thread.</summary>
public static class MapScenery
{
    private const int SunRays = 8;
    private const float SunReach = 14;
    private const float ShadeReach = 1.1f;
    private const float LargestFace = 0.5f;

    /// <summary>Land that is further outside the field than this gets only the simple version.</summary>
    private const float Horizon = 18;

    /// <summary>A model's mesh, with its shading, and its position.</summary>
    private readonly record struct Thing(ModelMesh Mesh, Matrix4x4 Place);

    /// <summary>Builds all islands and groups of models of a map.</summary>
    /// <param name="sun">The direction towards the sun, which differs between players.</param>
    public static MapPiece[] Build(MapFile map, ModelLibrary library, Vector3 sun)
    {
        sun = Vector3.Normalize(sun);
        var paint = LandPaint.Named(map.Stone);
        var rest = map.Models.Where(m => !map.Islands.Any(i => Outlines.Contains(i.Outline, m.Place))).ToArray();
        var town = rest.Length == 0 ? null : Task.Run(() => Town(map.Name, rest, library, sun));
        var pieces = new MapPiece?[map.Islands.Length];
        Parallel.For(0, pieces.Length, i =>
        {
            var island = map.Islands[i];
            var models = map.Models.Where(m => Outlines.Contains(island.Outline, m.Place)).ToArray();
            var far = island.Outline.All(p => MathF.Abs(p.X) > map.HalfWidth + Horizon || MathF.Abs(p.Y) > map.HalfHeight + Horizon);
            var distant = Island(island, models, library, sun, paint, false, far);
            pieces[i] = new(far ? distant : Island(island, models, library, sun, paint, true, false), distant);
        });
        return town == null ? [.. pieces.OfType<MapPiece>()] : [.. pieces.OfType<MapPiece>(), town.GetAwaiter().GetResult()];
    }

    /// <summary>Computes the shadows of the land on the water. That takes some time too.</summary>
    public static SeenLand ComputeShadows(MapFile map, MapPiece[] pieces, Vector3 sun)
    {
        const float STEP = 0.5f;
        const float REACH = 24;
        sun = Vector3.Normalize(sun);
        var tree = new TriangleTree([.. pieces.SelectMany(p => p.Far.Indices.Select(i => p.Far.Positions[i]))]);
        var half = MathF.Max(map.HalfWidth, map.HalfHeight) + 16;
        var count = (int)(2 * half / STEP) + 1;
        var size = (count - 1) * STEP;
        var hard = new float[count * count];
        var land = map.LandDistance;
        Parallel.For(0, count, row =>
        {
            for (var column = 0; column < count; column++)
            {
                var (x, z) = (column * STEP - size / 2, row * STEP - size / 2);
                hard[row * count + column] = land.Sample(x, z) <= 0 ? float.NaN : tree.Blocks(new(x, 0.02f, z), sun, REACH) ? 1 : 0;
            }
        });
        var soft = new float[count * count];
        Parallel.For(0, count, row =>
        {
            for (var column = 0; column < count; column++)
            {
                // Samples below land are ignored, since they would darken the water at every coast.
                var (sum, voices) = (0f, 0);
                for (var r = Math.Max(0, row - 1); r <= Math.Min(count - 1, row + 1); r++)
                {
                    for (var c = Math.Max(0, column - 1); c <= Math.Min(count - 1, column + 1); c++)
                    {
                        if (float.IsNaN(hard[r * count + c]))
                            continue;
                        sum += hard[r * count + c];
                        voices++;
                    }
                }
                soft[row * count + column] = voices > 0 ? sum / voices : 0;
            }
        });
        return new(tree, new(count, size, soft));
    }

    /// <summary>
    /// Builds a group of models outside of the islands, such as a quay with houses and boats. Each stands on the ones before it; models with a hull float.
    /// Large faces are split, so that shading and shadows are visible on them.
    /// </summary>
    private static MapPiece Town(string name, MapModel[] models, ModelLibrary library, Vector3 sun)
    {
        var ground = new List<TriangleTree>();
        var (near, far, shadows) = (new List<ModelPart>(), new List<ModelPart>(), new List<ModelPart>());
        foreach (var model in models)
        {
            var built = library.Parts(model.Model, ModelLevel.Near, model.Colours);
            var place = PlaceOf(model, built.Feet.Length > 0 ? 0 : HeightAt(ground, model.Place));
            var placed = Placed(built, place);
            ground.Add(TreeOf(placed));
            near.AddRange(placed.Select(CutLargeFaces));
            if (library.CastsShadow(model.Model))
                shadows.AddRange(placed);
            far.AddRange(Placed(library.Parts(model.Model, ModelLevel.Middle, model.Colours), place));
        }
        var blocks = TreeOf(shadows);
        var distant = Task.Run(() => Join(name, far, [], sun, blocks));
        return new(Join(name, near, [], sun, blocks), distant.GetAwaiter().GetResult(), true);
    }

    private static List<ModelPart> Placed(ModelBuilder.Result built, Matrix4x4 place)
    {
        var placed = built.Parts.ConvertAll(part => part.Copy(place));
        placed.ForEach(part => part.TurnOutwards());
        return placed;
    }

    private static ModelPart CutLargeFaces(ModelPart part)
    {
        var area = part.Area;
        return area > part.Faces.Count * LargestFace * LargestFace / 6 ? part.Cut(MathF.Max(LargestFace, MathF.Sqrt(area) / 10)) : part;
    }

    private static ModelMesh Island(MapIsland island, MapModel[] models, ModelLibrary library, Vector3 sun, LandPaint paint, bool near, bool far)
    {
        var taken = models.Select(m =>
        {
            var mesh = library.Get(m.Model, ModelLevel.Far, m.Colours);
            var reach = MathF.Max(MathF.Max(-mesh.Min.X, mesh.Max.X), MathF.Max(-mesh.Min.Z, mesh.Max.Z)) * m.Scale.X;
            return new MapArea(m.Place, MathF.Min(1.2f, reach * 0.8f) + 0.15f);
        }).ToArray();
        var parts = new List<ModelPart>();
        var things = new List<Thing>();
        foreach (var coast in island.Coasts)
        {
            var land = IslandBuilder.Build(coast, paint, near, far, taken);
            parts.AddRange(land.Parts);
            foreach (var plant in land.Plants)
            {
                if (near || plant.Model != "bush")
                {
                    things.Add(new(library.Get(plant.Model + (near ? ".near" : ".far"), ModelLevel.Far),
                        Matrix4x4.CreateScale(plant.Scale) * Matrix4x4.CreateRotationY(plant.Turn * MathF.PI / 180) * Matrix4x4.CreateTranslation(plant.Place)));
                }
            }
        }
        var ground = TreeOf(parts);
        foreach (var model in models)
        {
            var height = HeightAt([ground], model.Place);
            things.Add(new(library.Get(model.Model, near ? ModelLevel.Middle : ModelLevel.Far, model.Colours), PlaceOf(model, height)));
        }
        return Join($"island at {island.Outline[0]}", parts, things, sun, null, !near);
    }

    public static Matrix4x4 PlaceOf(MapModel model, float height) =>
        Matrix4x4.CreateScale(model.Scale) * Matrix4x4.CreateRotationY(model.Turn * MathF.PI / 180) * Matrix4x4.CreateTranslation(model.Place.X, height, model.Place.Y);

    private static TriangleTree TreeOf(List<ModelPart> parts) =>
        new([.. parts.SelectMany(p => p.Faces.SelectMany(f => (Vector3[])[p.Points[f.A], p.Points[f.B], p.Points[f.C]]))]);

    /// <summary>The height of the lowest ground at a place with room above it, so that a model under a crane or a palm isn't put on top of that.</summary>
    private static float HeightAt(IEnumerable<TriangleTree> ground, Vector2 place)
    {
        const float SKY = 60;
        const float ROOM = 0.45f;
        var met = new List<(float Height, bool Up)>();
        foreach (var tree in ground)
        {
            for (var from = SKY; tree.Hit(new(place.X, from, place.Y), -Vector3.UnitY, SKY + 2) is { } hit; from -= hit.Way + 1e-3f)
                met.Add((from - hit.Way, hit.Front));
        }
        // Where a model stands on another, the upper face counts as the lower one, so that there is no room between them.
        met = [.. met.OrderBy(m => m.Up ? m.Height - 0.02f : m.Height)];
        for (var i = 0; i < met.Count; i++)
        {
            if (met[i].Up && met[i].Height > -0.01f && (i + 1 == met.Count || met[i + 1].Height - met[i].Height > ROOM))
                return met[i].Height;
        }
        return 0;
    }

    /// <summary>Joins ground and models into one mesh. The ground gets shading and sunlight for each vertex. Models have their own shading, and each is either in the sun or not.</summary>
    private static ModelMesh Join(string name, List<ModelPart> parts, List<Thing> things, Vector3 sun, TriangleTree? shadows = null, bool coarse = false)
    {
        var ground = ModelShading.Corners(parts);
        var positions = new List<Vector3>(ground.Positions);
        var normals = new List<Vector3>(ground.Normals);
        var colours = new List<uint>(ground.Colours);
        var indices = new List<int>(ground.Indices);
        foreach (var (mesh, place) in things)
        {
            var first = positions.Count;
            positions.AddRange(mesh.Positions.Select(p => Vector3.Transform(p, place)));
            normals.AddRange(mesh.Normals.Select(n => Vector3.Normalize(Vector3.TransformNormal(n, place))));
            colours.AddRange(mesh.Colours);
            indices.AddRange(mesh.Indices.Select(i => first + i));
        }
        var tree = new TriangleTree([.. indices.Select(i => positions[i])]);
        var open = ModelShading.ComputeOpenness(ground.Positions, ground.Normals, ground.Indices, ShadeReach, tree);
        for (var i = 0; i < open.Length; i++)
            colours[i] = ground.Paints[i].Pack(MathF.Pow(open[i], 0.7f));

        var light = new float[positions.Count];
        var counts = new int[ground.Positions.Length];
        var rays = new float[ground.Indices.Length];
        // Simple walls have few vertices, so the shadow of the grass above would darken all of them.
        var off = coarse ? 0.35f : 0.03f;
        Parallel.For(0, ground.Indices.Length / 3, triangle =>
        {
            var corners = ground.Indices.AsSpan(3 * triangle, 3);
            var middle = (ground.Positions[corners[0]] + ground.Positions[corners[1]] + ground.Positions[corners[2]]) / 3;
            for (var corner = 0; corner < 3; corner++)
                rays[3 * triangle + corner] = SunAt(shadows ?? tree, Vector3.Lerp(ground.Positions[corners[corner]], middle, 0.5f) + ground.Normals[corners[corner]] * off, sun);
        });
        for (var i = 0; i < rays.Length; i++)
        {
            light[ground.Indices[i]] += rays[i];
            counts[ground.Indices[i]]++;
        }
        for (var i = 0; i < counts.Length; i++)
            light[i] /= Math.Max(1, counts[i]);
        var at = ground.Positions.Length;
        foreach (var (mesh, place) in things)
        {
            var top = Vector3.Transform(new((mesh.Min.X + mesh.Max.X) / 2, mesh.Max.Y, (mesh.Min.Z + mesh.Max.Z) / 2), place);
            Array.Fill(light, SunAt(tree, top + sun * 0.3f, sun), at, mesh.Positions.Length);
            at += mesh.Positions.Length;
        }
        return new()
        {
            Name = name,
            Positions = [.. positions],
            Normals = [.. normals],
            Shaded = new([.. colours]),
            Indices = [.. indices],
            Sun = light,
            Min = positions.Aggregate(new Vector3(float.MaxValue), Vector3.Min),
            Max = positions.Aggregate(new Vector3(float.MinValue), Vector3.Max),
        };
    }

    private static float SunAt(TriangleTree tree, Vector3 from, Vector3 sun)
    {
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, sun));
        var up = Vector3.Cross(sun, right);
        var free = 0;
        for (var i = 0; i < SunRays; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.39996323f);
            var off = 0.09f * MathF.Sqrt((i + 0.5f) / SunRays);
            if (!tree.Blocks(from, Vector3.Normalize(sun + off * (cos * right + sin * up)), SunReach))
                free++;
        }
        return (float)free / SunRays;
    }
}
