/*
 * Turns the faces of model parts into indexed vertex arrays and darkens their colours where nearby
 * triangles cover them. Corners comes first: it takes smoothed normals from Normals and merges
 * equal corners, leaving the colours zero. Shade then passes those arrays to ComputeOpenness,
 * which sends a fixed fan of rays from each triangle corner through a TriangleTree, and packs each
 * paint with the result. Positions, normals, colours and paints run parallel, one entry per
 * vertex, while three indices in a row form a triangle.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Converts parts of a model to arrays of vertices, with smooth or hard edges, and computes the shading in corners and under roofs.</summary>
internal static class ModelShading
{
    private const int Rays = 24;

    /// <summary>Ray directions around +y, distributed by the cosine.</summary>
    private static readonly Vector3[] s_rays = [.. Enumerable.Range(0, Rays).Select(i =>
    {
        // The root spreads the rays evenly over the disc below the hemisphere, which gives the
        // cosine distribution once they are lifted onto it. Ray 0 has across = sqrt(0.5 / 24) =
        // 0.14 and is nearly upright; ray 23 has 0.99 and is nearly level.
        var across = MathF.Sqrt((i + 0.5f) / Rays);
        var (sin, cos) = MathF.SinCos(i * 2.39996323f);
        return new Vector3(across * cos, MathF.Sqrt(1 - across * across), across * sin);
    })];

    /// <summary>The distance within which other parts cast shade, and how dark that is.</summary>
    public readonly record struct Depth(float Reach, float Power);

    /// <summary>
    /// Colours has the length of Positions but holds zeros until Shade fills it.
    /// </summary>
    public sealed record Arrays(Vector3[] Positions, Vector3[] Normals, uint[] Colours, int[] Indices, ModelPaint[] Paints);

    /// <summary>
    /// Writes into the Colours of the given arrays and returns that same array, not a copy.
    /// Openness is raised to the power, so 0.5 with a power of 2 gives 0.25: a higher power darkens
    /// covered places more and leaves fully open ones at 1.
    /// </summary>
    public static uint[] Shade(Arrays corners, Depth depth)
    {
        var open = ComputeOpenness(corners.Positions, corners.Normals, corners.Indices, depth.Reach);
        for (var i = 0; i < open.Length; i++)
            corners.Colours[i] = corners.Paints[i].Pack(MathF.Pow(open[i], depth.Power));
        return corners.Colours;
    }

    /// <summary>Converts parts to arrays without colours.</summary>
    public static Arrays Corners(List<ModelPart> parts)
    {
        // Corners become one vertex if part, point, paint and rounded normal agree. A hard edge or
        // a change of paint therefore splits a point into several vertices. The normal is rounded
        // just for this comparison, so that tiny differences in the sums don't split it; the
        // vertex keeps the exact normal of its first corner.
        var corners = new Dictionary<(int Part, int Point, Vector3 Normal, ModelPaint Paint), int>();
        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        var paints = new List<ModelPaint>();
        var indices = new List<int>();
        for (var number = 0; number < parts.Count; number++)
        {
            var part = parts[number];
            var smooth = Normals(part);
            for (var i = 0; i < part.Faces.Count; i++)
            {
                var face = part.Faces[i];
                for (var corner = 0; corner < 3; corner++)
                {
                    var point = corner switch { 0 => face.A, 1 => face.B, _ => face.C };
                    var normal = smooth[3 * i + corner];
                    var rounded = new Vector3(MathF.Round(normal.X, 3), MathF.Round(normal.Y, 3), MathF.Round(normal.Z, 3));
                    var key = (number, point, rounded, face.Paint);
                    if (!corners.TryGetValue(key, out var index))
                    {
                        corners.Add(key, index = positions.Count);
                        positions.Add(part.Points[point]);
                        normals.Add(normal);
                        paints.Add(face.Paint);
                    }
                    indices.Add(index);
                }
            }
        }
        return new Arrays([.. positions], [.. normals], new uint[positions.Count], [.. indices], [.. paints]);
    }

    /// <summary>Computes a normal for each vertex of each triangle. Neighbouring triangles share them if their angle is small.</summary>
    private static Vector3[] Normals(ModelPart part)
    {
        // The crease is an angle in degrees. A larger dot product means a smaller angle, so with a
        // crease of 30 faces are smoothed together if their dot product exceeds 0.866.
        var limit = MathF.Cos(part.Crease * MathF.PI / 180);
        var crosses = new Vector3[part.Faces.Count];
        var flat = new Vector3[part.Faces.Count];
        var around = new List<int>[part.Points.Count];
        for (var i = 0; i < crosses.Length; i++)
        {
            var face = part.Faces[i];
            // The length of the cross product is twice the area of the triangle. The sums below
            // use it at full length, so large faces pull the normal more than slivers do; the unit
            // version serves for comparing angles.
            crosses[i] = Vector3.Cross(part.Points[face.B] - part.Points[face.A], part.Points[face.C] - part.Points[face.A]);
            flat[i] = Unit(crosses[i]);
            foreach (var point in (ReadOnlySpan<int>)[face.A, face.B, face.C])
                (around[point] ??= []).Add(i);
        }
        var normals = new Vector3[3 * crosses.Length];
        for (var i = 0; i < crosses.Length; i++)
        {
            var face = part.Faces[i];
            for (var corner = 0; corner < 3; corner++)
            {
                // Begins with the face itself, which the loop skips. A face without area, whose
                // flat normal is a mere substitute, thus still gets a result, and no face counts
                // itself twice.
                var sum = crosses[i];
                foreach (var other in around[corner switch { 0 => face.A, 1 => face.B, _ => face.C }])
                {
                    if (other != i && Vector3.Dot(flat[i], flat[other]) > limit)
                        sum += crosses[other];
                }
                normals[3 * i + corner] = Unit(sum);
            }
        }
        return normals;
    }

    /// <summary>
    /// Falls back to straight up for vectors of almost no length, where dividing would give NaN or
    /// infinity.
    /// </summary>
    private static Vector3 Unit(Vector3 v) => v.Length() is > 1e-20f and var length ? v / length : Vector3.UnitY;

    /// <summary>Computes for each vertex which share of the rays from it hits nothing; the mean of its triangles.</summary>
    public static float[] ComputeOpenness(Vector3[] positions, Vector3[] normals, int[] indices, float reach, TriangleTree? tree = null)
    {
        // Without a given tree, the triangles shade just one another. A caller can pass a tree to
        // reuse it or to let other triangles cast shade.
        tree ??= new([.. indices.Select(i => positions[i])]);
        var triangles = indices.Length / 3;
        var away = new float[indices.Length];
        // Works in batches of 64 triangles, rounded up: 130 triangles make 3 batches. Each
        // triangle writes its own three entries of away, so the threads need no lock; the sums per
        // vertex, which triangles share, are made afterwards.
        Parallel.For(0, (triangles + 63) / 64, [MethodImpl(MethodImplOptions.AggressiveOptimization)] (batch) =>
        {
            for (var triangle = batch * 64; triangle < Math.Min(triangles, batch * 64 + 64); triangle++)
            {
                var (a, b, c) = (positions[indices[3 * triangle]], positions[indices[3 * triangle + 1]], positions[indices[3 * triangle + 2]]);
                var middle = (a + b + c) / 3;
                var flat = Unit(Vector3.Cross(b - a, c - a));
                for (var corner = 0; corner < 3; corner++)
                {
                    var index = indices[3 * triangle + corner];
                    var normal = normals[index];
                    // The start is moved a fifth of the way to the middle and lifted slightly off
                    // the surface. Exactly at the corner, rays would begin on the triangle itself
                    // and on its neighbours, and could count those as hits.
                    var from = Vector3.Lerp(positions[index], middle, 0.2f) + flat * 0.0015f;
                    // Builds two axes across the normal. The helper axis changes to x when the
                    // normal is nearly vertical, because its cross product with y would then be
                    // close to zero and have no usable direction.
                    var right = Vector3.Normalize(MathF.Abs(normal.Y) < 0.9f ? Vector3.Cross(Vector3.UnitY, normal) : Vector3.Cross(Vector3.UnitX, normal));
                    var ahead = Vector3.Cross(right, normal);
                    var free = 0;
                    foreach (var ray in s_rays)
                    {
                        var direction = ray.X * right + ray.Y * normal + ray.Z * ahead;
                        // With a smooth normal, rays can point into the vertex's own triangle: these are reflected.
                        var into = Vector3.Dot(direction, flat);
                        if (into < 0)
                            direction -= 2 * into * flat;
                        if (!tree.Blocks(from, direction, reach))
                            free++;
                    }
                    away[3 * triangle + corner] = (float)free / Rays;
                }
            }
        });
        var sums = new float[positions.Length];
        var counts = new int[positions.Length];
        for (var i = 0; i < indices.Length; i++)
        {
            sums[indices[i]] += away[i];
            counts[indices[i]]++;
        }
        // A vertex that no index uses has a count of 0; dividing by 1 instead leaves its openness
        // at 0 rather than NaN.
        for (var i = 0; i < sums.Length; i++)
            sums[i] /= Math.Max(1, counts[i]);
        return sums;
    }
}
