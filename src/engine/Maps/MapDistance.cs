using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Computes the distances from the coasts of a map.</summary>
internal static class MapDistance
{
    private const int Tile = 16;

    /// <summary>Computes a grid of distances from land, which are 0 on land.</summary>
    /// <param name="reefs">What is added to all distances from reefs, also on them, since there is water between their stones.</param>
    public static MapGrid Grid(MapCoast[] coasts, int resolution, float size, float reefs = 0)
    {
        var values = new float[resolution * resolution];
        var step = size / (resolution - 1);
        var edges = coasts.SelectMany(c => c.Points.Select((p, i) => (A: p, B: c.Points[(i + 1) % c.Points.Length], More: More(c)))).ToArray();
        float More(MapCoast coast) => coast.Kind == CoastKind.Reef ? reefs : 0;
        var tiles = (resolution + Tile - 1) / Tile;
        Parallel.For(0, tiles * tiles, [MethodImpl(MethodImplOptions.AggressiveOptimization)] (tile) =>
        {
            var (column, row) = (tile % tiles * Tile, tile / tiles * Tile);
            Vector2 At(int c, int r) => new(c * step - size / 2, r * step - size / 2);
            // Only edges that can be the nearest one to some sample of this tile.
            var middle = At(column + Tile / 2, row + Tile / 2);
            var reach = step * Tile * 0.71f + 0.001f;
            var distances = Array.ConvertAll(edges, e => Outlines.Distance(middle, e.A, e.B) + e.More);
            var limit = (distances.Length == 0 ? 0 : distances.Min()) + 2 * reach;
            var near = edges.Where((_, i) => distances[i] <= limit).ToArray();
            for (var r = row; r < Math.Min(row + Tile, resolution); r++)
            {
                for (var c = column; c < Math.Min(column + Tile, resolution); c++)
                {
                    var place = At(c, r);
                    var nearest = float.MaxValue;
                    foreach (var (a, b, more) in near)
                        nearest = MathF.Min(nearest, Outlines.Distance(place, a, b) + more);
                    foreach (var coast in coasts)
                    {
                        if (nearest > More(coast) && Outlines.Contains(coast.Points, place))
                            nearest = More(coast);
                    }
                    values[r * resolution + c] = MathF.Min(nearest, size);
                }
            }
        });
        return new(resolution, size, values);
    }

    /// <summary>Computes the factor for the height of the waves, which are lower near land; one sample every 2 units.</summary>
    public static MapGrid Amplitudes(MapCoast[] coasts, float halfField)
    {
        var half = 2 * (int)MathF.Ceiling(halfField / 2 + 1);
        var distances = Grid(coasts, half + 1, 2 * half);
        return distances with
        {
            Values = Array.ConvertAll(distances.Values, distance =>
            {
                var t = coasts.Length == 0 ? 1 : Math.Clamp(distance / 14, 0, 1);
                return 0.25f + 0.75f * (t * t * (3 - 2 * t));
            }),
        };
    }
}
