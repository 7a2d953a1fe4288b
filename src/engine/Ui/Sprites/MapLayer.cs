/*
 * Turns a map's coast outlines into arrays of coverage per pixel, for land, beach and reef, then
 * paints them from the bottom up: shallow water, reefs, a widened shore, beach and land. The order
 * matters, since each coat covers the ones before: the widened shore shows as a rim because beach
 * and land are painted over it.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>The map of a battle with north at the top: land and reefs, with lighter water near the shore.</summary>
internal sealed class MapLayer : SpriteLayer
{
    private const float Margin = 3;

    public required string Map { get; init; }

    /// <summary>The radius of its round corners.</summary>
    public float Radius { get; init; }

    /// <summary>Whether it is simplified for a quick look: land with a dark edge, without shallow water.</summary>
    public bool IsPlain { get; init; }

    public override bool IsSlow => true;

    public override void Draw(PixelPaper paper, Vector2 size)
    {
        var map = MapFile.Load(Map) ?? throw new FormatException($"there is no map \"{Map}\"");
        var (middle, half) = Place(paper, size);
        // The smaller ratio fits the whole map with its margin into the box without distortion: a
        // half size of 100 by 100 pixels and a map half of 47 by 22 give min(100 / 50, 100 / 25) =
        // 2 pixels per map unit.
        var scale = Math.Min(half.X / (map.HalfWidth + Margin), half.Y / (map.HalfHeight + Margin));

        float[] New() => new float[paper.Width * paper.Height];
        var (land, sand, reef, other) = (New(), New(), New(), New());
        var raster = new PathRaster();
        foreach (var coast in map.Coasts)
        {
            raster.Begin(paper.Width, paper.Height);
            // The remainder closes the outline: the last point connects to the first.
            for (var i = 0; i < coast.Points.Length; i++)
                raster.AddLine(At(coast.Points[i]), At(coast.Points[(i + 1) % coast.Points.Length]));
            raster.Read(other);
            var cover = coast.Kind switch { CoastKind.Reef => reef, CoastKind.Beach => sand, _ => land };
            // The maximum, so that overlapping coasts of one kind don't add up.
            for (var i = 0; i < cover.Length; i++)
                cover[i] = Math.Max(cover[i], other[i]);
        }

        var shore = New();
        for (var i = 0; i < shore.Length; i++)
            shore[i] = Math.Max(land[i], sand[i]);
        if (!IsPlain)
        {
            // A copy, because the shore is needed unwidened below.
            var shallow = (float[])shore.Clone();
            for (var i = 0; i < shallow.Length; i++)
                shallow[i] = Math.Max(shallow[i], reef[i]);
            Coverage.Widen(ref shallow, ref other, paper.Width, paper.Height, 1.5f * scale);
            Coverage.Soften(ref shallow, ref other, paper.Width, paper.Height, 1.5f * scale);
            Paint(shallow, "#5FD3DC/0.6");
        }
        Paint(reef, IsPlain ? "#9BE3E0/0.5" : "#B5F0E6/0.75");
        Coverage.Widen(ref shore, ref other, paper.Width, paper.Height, (IsPlain ? 0.5f : 0.8f) * scale);
        Paint(shore, IsPlain ? "#071A29/0.6" : "#F6E6B8");
        Paint(sand, "#93C463");
        Paint(land, "#7C9C74");

        // Map y grows northwards, paper y downwards.
        Vector2 At(Vector2 place) => middle + new Vector2(place.X, -place.Y) * scale;

        void Paint(float[] cover, string colour)
        {
            var tone = Colour.Parse(colour);
            for (var i = 0; i < cover.Length; i++)
            {
                if (cover[i] <= 0)
                    continue;
                var (x, y) = (i % paper.Width, i / paper.Width);
                // Cuts the paint off at the box's round corners.
                var outside = BoxLayer.Distance(new Vector2(x + 0.5f, y + 0.5f) - middle, half, Radius * paper.Each);
                paper.Over(x, y, tone, cover[i] * Math.Clamp(0.5f - outside, 0, 1));
            }
        }
    }
}
