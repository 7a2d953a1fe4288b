/*
 * Turns placed meshes into a square picture in stages: Project puts each vertex into picture axes
 * and scales it to a supersampled square, Rasterise finds the front triangle at each fine pixel
 * and lights it, Shrink averages the fine pixels, and Outline adds the dark rim and packs the
 * bytes. The public overload that takes a model's name only gathers the meshes of body, weapon and
 * foam and hands them to the other one. Colours stay premultiplied from Rasterise on, which both
 * the averaging and the outline rely on.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Renders pictures of models, for items and ships, all with the same light and outline. It doesn't use the graphics card, so it works without a window, and the same
/// arguments always give the same picture.
/// </summary>
public static class ModelPainter
{
    public const int LeastSize = 8;
    public const int MostSize = 2048;
    /// <summary>
    /// The longer extent of the models fills this share of the side, which leaves a margin of 3.5
    /// percent at both ends for the outline to grow into.
    /// </summary>
    private const float Filled = 0.93f;
    /// <summary>
    /// The side in pixels that supersampling aims for. Sizes below 96 stay under it, because the
    /// factor is capped at 8.
    /// </summary>
    private const int Fine = 768;
    private const int Small = 220;
    private const int Band = 32;
    /// <summary>
    /// A negative turn is to starboard, so this looks from 52 degrees to starboard of the bow.
    /// </summary>
    private static readonly (float Turn, float Height) s_view = (-52, 24);
    private static readonly Vector3 s_outline = new(0x04 / 255f, 0x0E / 255f, 0x18 / 255f);
    private static readonly Colour s_team = new(0.10f, 0.78f, 0.70f);

    /// <summary>
    /// Place has x to the right, y down and z towards the viewer. It must stay a mutable field,
    /// since Project first fills it unscaled and later overwrites it in the array with pixels.
    /// </summary>
    private struct Corner
    {
        public Vector3 Place;
        public Vector3 Normal;
        public float Open;
        public float Sun;

        /// <summary>The height above the water; parts below aren't drawn.</summary>
        public float Height;
    }

    private readonly record struct Triangle(Corner A, Corner B, Corner C, Vector3 Paint);

    /// <summary>
    /// Renders a picture of a model. Colours are written as for <see cref="ModelLibrary.Get"/>; a ship carries the given weapon or, without one, its usual gun.
    /// </summary>
    public static ModelPicture Paint(ModelLibrary library, string model, int size, string colours = "", Colour? team = null, string? weapon = null)
    {
        // Ships have many parts, so for small pictures the level of detail for battles is enough.
        var level = size <= Small && library.Has(model + ".gun") ? ModelLevel.Near : ModelLevel.Picture;
        var body = library.Get(model, level, colours);
        var things = new List<(ModelMesh, Matrix4x4)> { (body, Matrix4x4.Identity) };
        weapon ??= library.Has(model + ".gun") ? model + ".gun" : null;
        // A model without a "Weapon" node is drawn without the weapon. The caller's colours go to
        // the body only.
        if (weapon != null && body.TryFindNode("Weapon", out var mount))
            things.Add((library.Get(weapon, level), mount.Place));
        if (body.Waterlines.Length > 0)
            things.Add((FoamAround(body), Matrix4x4.Identity));
        return Paint(things, size, library.ViewOf(model) ?? s_view, team, body.Waterlines.Length > 0);
    }

    /// <summary>Makes a white line of foam on the water around a ship's hulls.</summary>
    private static ModelMesh FoamAround(ModelMesh ship)
    {
        const float WIDTH = 0.03f;
        var positions = new List<Vector3>();
        var indices = new List<int>();
        foreach (var foot in ship.Waterlines)
        {
            // A negative area means the opposite winding. All outlines get the same one, so that
            // the negative inset below widens each of them.
            var outline = Outlines.Area(foot) < 0 ? foot.Reverse().ToList() : [.. foot];
            var first = positions.Count;
            var rim = FlatShape.Inset(outline, -WIDTH);
            // Slightly above the water at height 0, so that the cut at the waterline keeps the
            // foam. The shape also covers the inside of the hull, where the depth test hides it
            // behind the ship.
            positions.AddRange(rim.Select(p => new Vector3(p.X, 0.002f, p.Y)));
            // B and C are swapped because a positive winding in (x, z) would face down. Adding
            // first moves the indices past the rims of earlier hulls.
            indices.AddRange(EarClipping.Cut(rim).SelectMany(t => (int[])[first + t.A, first + t.C, first + t.B]));
        }
        return new()
        {
            Name = "foam",
            Positions = [.. positions],
            Normals = [.. positions.Select(_ => Vector3.UnitY)],
            Shaded = new([.. positions.Select(_ => 0x7EFFFFFFu)]),
            Indices = [.. indices],
        };
    }

    /// <summary>
    /// Renders a picture of several models, seen from so many degrees to port of the bow and above it. With <paramref name="floats"/> everything below the water
    /// is cut off.
    /// </summary>
    public static ModelPicture Paint(IReadOnlyList<(ModelMesh Mesh, Matrix4x4 Place)> things, int size, (float Turn, float Height) view, Colour? team = null, bool floats = false)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(size, LeastSize);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(size, MostSize);
        var (turn, height) = (view.Turn * MathF.PI / 180, view.Height * MathF.PI / 180);
        // Points from the model to the viewer: the bow is at +z and port at -x, so a turn of 90 at
        // height 0 gives (-1, 0, 0).
        var eye = new Vector3(-MathF.Sin(turn) * MathF.Cos(height), MathF.Sin(height), MathF.Cos(turn) * MathF.Cos(height));
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, -eye));
        var up = Vector3.Cross(-eye, right);

        // Rounds up, so that the fine side reaches 768 where the cap allows: size 256 gives 3 and
        // 768 pixels, size 220 gives 4 and 880, size 64 gives 8 and 512, and from 768 on it is 1.
        var scale = Math.Clamp((Fine + size - 1) / size, 1, 8);
        var fine = size * scale;
        var triangles = Project(things, right, up, eye, fine, (team ?? s_team).ToVector().AsVector3(), floats);
        // The sun is built from the view's own axes, above, left of and behind the viewer, so the
        // light falls the same way in the picture whatever the view.
        var picture = Shrink(Rasterise(triangles, fine, new Light(eye, Vector3.Normalize(0.8f * Vector3.UnitY - 0.5f * right + 0.95f * eye))), size, scale);
        return new(size, Outline(picture, size));
    }

    /// <summary>Projects all triangles to the picture, centred, in supersampled pixels with y down.</summary>
    private static List<Triangle> Project(IReadOnlyList<(ModelMesh Mesh, Matrix4x4 Place)> things, Vector3 right, Vector3 up, Vector3 eye, int fine, Vector3 team, bool floats)
    {
        // The arrays are needed: the loop below changes corners in place, and a lazy sequence
        // would compute them anew and lose that. Normals stay in the models' space, where the
        // light's directions are too.
        var corners = things.Select(thing =>
        {
            var (mesh, place) = thing;
            return mesh.Positions.Select((position, i) =>
            {
                var p = Vector3.Transform(position, place);
                return new Corner
                {
                    Place = new(Vector3.Dot(p, right), -Vector3.Dot(p, up), Vector3.Dot(p, eye)),
                    Normal = Vector3.Normalize(Vector3.TransformNormal(mesh.Normals[i], place)),
                    Open = ModelMesh.ReadAlpha(mesh.Colours[i]).Shade,
                    Sun = mesh.Sun.Length > 0 ? mesh.Sun[i] : 1,
                    Height = floats ? p.Y : 1,
                };
            }).ToArray();
        }).ToArray();
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        // Corners at or under the water don't count, so a deep keel neither shrinks nor shifts the
        // visible part. If no corner counts, the extent is negative and the scale falls back to 1.
        foreach (var corner in corners.SelectMany(c => c).Where(c => c.Height > 0))
            (min, max) = (Vector3.Min(min, corner.Place), Vector3.Max(max, corner.Place));
        var extent = MathF.Max(max.X - min.X, max.Y - min.Y);
        var scale = extent > 0 ? Filled * fine / extent : 1;
        var shift = new Vector3(fine / 2f, fine / 2f, 0) - (min + max) / 2 * new Vector3(scale, scale, 0);

        var triangles = new List<Triangle>();
        for (var thing = 0; thing < corners.Length; thing++)
        {
            var own = corners[thing];
            for (var i = 0; i < own.Length; i++)
                own[i].Place = own[i].Place * scale + shift;
            var (mesh, indices) = (things[thing].Mesh, things[thing].Mesh.Indices);
            for (var i = 0; i < indices.Length; i += 3)
            {
                // A triangle has one paint, taken from its first corner; only normal, shading and
                // sun are blended across it. The team's colour replaces the vertex colour
                // entirely.
                var colour = mesh.Colours[indices[i]];
                var paint = ModelMesh.ReadAlpha(colour).Team
                    ? team
                    : new Vector3(colour & 255, colour >> 8 & 255, colour >> 16 & 255) / 255;
                triangles.Add(new(own[indices[i]], own[indices[i + 1]], own[indices[i + 2]], paint));
            }
        }
        return triangles;
    }

    private readonly record struct Light(Vector3 Eye, Vector3 Sun)
    {
        /// <summary>
        /// Adds ambient light, which is brighter on faces that look up, sunlight, a highlight and a
        /// bluish rim at grazing angles. A vertex with open 0 still gets 45 percent of the ambient
        /// light and 60 percent of the sunlight.
        /// </summary>
        public Vector3 On(Vector3 paint, Vector3 n, float open, float sun)
        {
            var ambient = Vector3.Lerp(new(0.32f, 0.36f, 0.44f), new(0.50f, 0.54f, 0.60f), n.Y * 0.5f + 0.5f) * (0.45f + 0.55f * open);
            // The sunlight reaches past the right angle and ends where the cosine is -1/3, which
            // softens the border of the shade.
            var lit = MathF.Max(0.75f * Vector3.Dot(n, Sun) + 0.25f, 0) * (0.6f + 0.4f * open) * sun;
            var shine = MathF.Pow(MathF.Max(0, Vector3.Dot(n, Vector3.Normalize(Sun + Eye))), 32) * 0.38f * open * sun;
            var edge = 1 - Math.Clamp(Vector3.Dot(n, Eye), 0, 1);
            var c = paint * (ambient + new Vector3(0.86f, 0.79f, 0.66f) * lit) + new Vector3(shine) + new Vector3(0.55f, 0.8f, 1) * (edge * edge * edge * 0.16f);
            var brightest = MathF.Max(c.X, MathF.Max(c.Y, c.Z));
            // Too bright colours are scaled down to 0.96, which keeps their hue, and then blended
            // towards white: a brightest part of 1.36 goes 22 percent of the way.
            return brightest <= 0.96f ? c : Vector3.Lerp(c * (0.96f / brightest), Vector3.One, MathF.Min(1, 0.55f * (brightest - 0.96f)));
        }
    }

    private static Vector4[] Rasterise(List<Triangle> triangles, int fine, Light light)
    {
        var pixels = new Vector4[fine * fine];
        // Each band of rows has its own buffers and writes only its own rows of the pixels, so no
        // locks are needed.
        Parallel.For(0, (fine + Band - 1) / Band, band =>
        {
            var (top, bottom) = (band * Band, Math.Min(fine, (band + 1) * Band));
            var depths = new float[Band * fine];
            Array.Fill(depths, float.MinValue);
            var owners = new int[Band * fine];
            var shares = new Vector2[Band * fine];
            for (var number = 0; number < triangles.Count; number++)
            {
                var triangle = triangles[number];
                var (a, b, c) = (triangle.A.Place, triangle.B.Place, triangle.C.Place);
                // Rows count by their centres: a top edge at 10.2 starts at row 10, whose centre
                // is 10.5.
                var y0 = Math.Max(top, (int)MathF.Ceiling(MathF.Min(a.Y, MathF.Min(b.Y, c.Y)) - 0.5f));
                var y1 = Math.Min(bottom - 1, (int)MathF.Floor(MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) - 0.5f));
                // The signed double area. Dividing by it makes the shares positive inside for both
                // windings, so triangles are drawn from either side; nearly flat ones are skipped.
                var area = (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y);
                if (y0 > y1 || MathF.Abs(area) < 1e-9f)
                    continue;
                var x0 = Math.Max(0, (int)MathF.Ceiling(MathF.Min(a.X, MathF.Min(b.X, c.X)) - 0.5f));
                var x1 = Math.Min(fine - 1, (int)MathF.Floor(MathF.Max(a.X, MathF.Max(b.X, c.X)) - 0.5f));
                for (var y = y0; y <= y1; y++)
                {
                    for (var x = x0; x <= x1; x++)
                    {
                        var p = new Vector2(x + 0.5f - a.X, y + 0.5f - a.Y);
                        var v = (p.X * (c.Y - a.Y) - (c.X - a.X) * p.Y) / area;
                        var w = ((b.X - a.X) * p.Y - p.X * (b.Y - a.Y)) / area;
                        if (v < 0 || w < 0 || v + w > 1)
                            continue;
                        var depth = a.Z + v * (b.Z - a.Z) + w * (c.Z - a.Z);
                        var at = (y - top) * fine + x;
                        // The greater depth is nearer. On a tie the earlier triangle stays, which
                        // keeps the result independent of threads. The blended height cuts
                        // triangles exactly at the water instead of dropping them whole.
                        if (depth <= depths[at] || (1 - v - w) * triangle.A.Height + v * triangle.B.Height + w * triangle.C.Height < 0)
                            continue;
                        depths[at] = depth;
                        owners[at] = number;
                        shares[at] = new(v, w);
                    }
                }
            }
            // Lighting waits until all triangles are in, so it is computed once for each covered
            // pixel.
            for (var at = 0; at < (bottom - top) * fine; at++)
            {
                if (depths[at] == float.MinValue)
                    continue;
                var triangle = triangles[owners[at]];
                var (v, w) = (shares[at].X, shares[at].Y);
                var u = 1 - v - w;
                var normal = Vector3.Normalize(u * triangle.A.Normal + v * triangle.B.Normal + w * triangle.C.Normal);
                var open = u * triangle.A.Open + v * triangle.B.Open + w * triangle.C.Open;
                var sun = u * triangle.A.Sun + v * triangle.B.Sun + w * triangle.C.Sun;
                pixels[top * fine + at] = new(light.On(triangle.Paint, normal, open, sun), 1);
            }
        });
        return pixels;
    }

    /// <summary>
    /// Averages squares of scale by scale pixels. Empty ones are all zero, so with 4 of 16 covered,
    /// alpha is 0.25 and the colour is already multiplied by it.
    /// </summary>
    private static Vector4[] Shrink(Vector4[] fine, int size, int scale)
    {
        var pixels = new Vector4[size * size];
        for (var y = 0; y < size; y++)
        {
            for (var x = 0; x < size; x++)
            {
                var sum = Vector4.Zero;
                for (var row = 0; row < scale; row++)
                {
                    var at = (y * scale + row) * size * scale + x * scale;
                    for (var column = 0; column < scale; column++)
                        sum += fine[at + column];
                }
                pixels[y * size + x] = sum / (scale * scale);
            }
        }
        return pixels;
    }

    /// <summary>Adds a dark outline: draws the picture's shape twelve times in a small circle below the picture.</summary>
    private static uint[] Outline(Vector4[] picture, int size)
    {
        const int TIMES = 12;
        const float STRENGTH = 0.67f;
        // From 1.5 pixels for tiny pictures up to 2 from size 256 on; size 64 gives 1.625.
        var radius = 1.5f + 0.5f * MathF.Min(1, size / 256f);
        float Alpha(int x, int y) => x >= 0 && y >= 0 && x < size && y < size ? picture[y * size + x].W : 0;
        var result = new uint[size * size];
        for (var y = 0; y < size; y++)
        {
            for (var x = 0; x < size; x++)
            {
                var own = picture[y * size + x];
                if (own.W < 1)
                {
                    var clear = 1f;
                    for (var i = 0; i < TIMES; i++)
                    {
                        var (sin, cos) = MathF.SinCos(MathF.Tau * i / TIMES);
                        // The extra half pixel moves the outline down a little. Flooring, unlike a
                        // cast, is also right for the negative positions at the border, where
                        // Alpha gives 0.
                        var (fx, fy) = (x - radius * cos, y - radius * sin - 0.5f);
                        var (ix, iy) = ((int)MathF.Floor(fx), (int)MathF.Floor(fy));
                        var (tx, ty) = (fx - ix, fy - iy);
                        var alpha = (Alpha(ix, iy) * (1 - tx) + Alpha(ix + 1, iy) * tx) * (1 - ty) + (Alpha(ix, iy + 1) * (1 - tx) + Alpha(ix + 1, iy + 1) * tx) * ty;
                        // The product is what twelve stacked layers let through: one full hit
                        // leaves 0.33, two leave about 0.11.
                        clear *= 1 - STRENGTH * alpha;
                    }
                    // The outline lies under the picture, so it fills only the share that the
                    // pixel leaves open.
                    own += new Vector4(s_outline, 1) * ((1 - clear) * (1 - own.W));
                }
                static uint Byte(float part) => (uint)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
                result[y * size + x] = Byte(own.X) | Byte(own.Y) << 8 | Byte(own.Z) << 16 | Byte(own.W) << 24;
            }
        }
        return result;
    }
}
