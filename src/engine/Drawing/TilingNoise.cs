/*
 * Computes noise from hashed cell coordinates, without tables or state, so equal arguments give
 * equal results. Both functions wrap the cell numbers before hashing, which makes opposite edges
 * of a texture match.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Noise functions for textures that can be tiled without seams.</summary>
internal static class TilingNoise
{
    /// <summary>
    /// Runs from 0 to 1 with no slope at either end, so that neighbouring cells join without
    /// creases.
    /// </summary>
    private static float Fade(float t) => t * t * t * (t * (t * 6 - 15) + 10);

    private static uint Hash(int x, int y, int seed)
    {
        var h = (uint)(x * 374761393 + y * 668265263 + seed * 974634777);
        h = (h ^ h >> 13) * 1274126177;
        return h ^ h >> 16;
    }

    /// <summary>Gradient noise that repeats after a whole number of cells, about -1 to 1.</summary>
    public static float Soft(float x, float y, int period, int seed)
    {
        var (cx, cy) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        var (fx, fy) = (x - cx, y - cy);
        float Corner(int i, int j)
        {
            // Adding the period again handles negative cells: with period 4, -1 becomes 3 and 4
            // becomes 0. The hash then sets the direction of the corner's gradient.
            var turn = Hash(((cx + i) % period + period) % period, ((cy + j) % period + period) % period, seed) * (MathF.Tau / uint.MaxValue);
            var (sin, cos) = MathF.SinCos(turn);
            return cos * (fx - i) + sin * (fy - j);
        }
        var (u, v) = (Fade(fx), Fade(fy));
        var (a, b) = (Corner(0, 0) + (Corner(1, 0) - Corner(0, 0)) * u, Corner(0, 1) + (Corner(1, 1) - Corner(0, 1)) * u);
        // The blend reaches about 0.71 at most, in the middle of a cell, so 1.5 stretches it to
        // about 1.06.
        return (a + (b - a) * v) * 1.5f;
    }

    /// <summary>Cellular noise: 0 in the middle of a cell, 1 on its border.</summary>
    public static float Cells(Vector2 at, int cells, int seed)
    {
        at *= cells;
        var (cx, cy) = ((int)MathF.Floor(at.X), (int)MathF.Floor(at.Y));
        var (first, second) = (9f, 9f);
        for (var j = -1; j <= 1; j++)
        {
            for (var i = -1; i <= 1; i++)
            {
                var hash = Hash(((cx + i) % cells + cells) % cells, ((cy + j) % cells + cells) % cells, seed);
                // Only the hash uses wrapped cells; the position doesn't, so distances stay right
                // across the seam. The two halves of the hash place the point between 0.12 and
                // 0.88 of its cell.
                var point = new Vector2(cx + i + 0.12f + 0.76f * (hash & 0xFFFF) / 65535f, cy + j + 0.12f + 0.76f * (hash >> 16) / 65535f);
                var distance = Vector2.Distance(point, at);
                if (distance < first)
                    (first, second) = (distance, first);
                else if (distance < second)
                    second = distance;
            }
        }
        // On a border both distances are equal, which gives 1. With 0.2 and 0.6 the result is 1 -
        // 0.62 = 0.38.
        return 1 - Math.Clamp((second - first) * 1.55f, 0, 1);
    }
}
