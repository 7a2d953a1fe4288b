using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Widens and blurs the shapes of glyphs, for outlines and shadows.</summary>
internal static class Coverage
{
    /// <summary>Grows a shape on all sides: each pixel takes the greatest coverage within the radius.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static void Widen(ref float[] cover, ref float[] other, int width, int height, float radius)
    {
        if (radius > 4)
        {
            WidenByRows(cover, other, width, height, radius);
            (cover, other) = (other, cover);
            return;
        }
        var reach = (int)MathF.Ceiling(radius);
        Array.Clear(other, 0, width * height);
        for (var dy = -reach; dy <= reach; dy++)
        {
            for (var dx = -reach; dx <= reach; dx++)
            {
                var weight = Math.Clamp(radius + 0.5f - MathF.Sqrt(dx * dx + dy * dy), 0, 1);
                if (weight <= 0)
                    continue;
                for (var y = Math.Max(0, -dy); y < Math.Min(height, height - dy); y++)
                {
                    var from = cover.AsSpan((y + dy) * width + Math.Max(0, dx), width - Math.Abs(dx));
                    var to = other.AsSpan(y * width + Math.Max(0, -dx), width - Math.Abs(dx));
                    for (var x = 0; x < to.Length; x++)
                        to[x] = Math.Max(to[x], from[x] * weight);
                }
            }
        }
        (cover, other) = (other, cover);
    }

    /// <summary>The same for large radii. It handles the disc row by row, and finds the maximum of a window in constant time, whatever its width.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void WidenByRows(float[] cover, float[] other, int width, int height, float radius)
    {
        var reach = (int)radius;
        Array.Clear(other, 0, width * height);
        var room = width + 2 * reach + 2;
        var (forward, backward) = (new float[room], new float[room]);
        for (var dy = -reach; dy <= reach; dy++)
        {
            var half = (int)MathF.Round(MathF.Sqrt(radius * radius - dy * dy));
            var window = 2 * half + 1;
            for (var y = Math.Max(0, -dy); y < Math.Min(height, height - dy); y++)
            {
                var from = cover.AsSpan((y + dy) * width, width);
                var to = other.AsSpan(y * width, width);
                if (from.IndexOfAnyExcept(0f) < 0)
                    continue;
                // The row with empty edges, cut into windows: running maxima from the start of each window and back from its end.
                var length = width + 2 * half;
                for (var i = 0; i < length; i++)
                {
                    var value = i >= half && i - half < width ? from[i - half] : 0;
                    forward[i] = i % window == 0 ? value : Math.Max(forward[i - 1], value);
                }
                for (var i = length - 1; i >= 0; i--)
                {
                    var value = i >= half && i - half < width ? from[i - half] : 0;
                    backward[i] = i == length - 1 || (i + 1) % window == 0 ? value : Math.Max(backward[i + 1], value);
                }
                for (var x = 0; x < width; x++)
                    to[x] = Math.Max(to[x], Math.Max(backward[x], forward[x + window - 1]));
            }
        }
    }

    /// <summary>Blurs a shape. Three passes of a plain average come close to a Gaussian blur.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static void Soften(ref float[] cover, ref float[] other, int width, int height, float radius)
    {
        var reach = Math.Max(1, (int)MathF.Round(radius / 3));
        for (var round = 0; round < 3; round++)
        {
            Average(cover, other, width, height, 1, width, reach);
            Average(other, cover, height, width, width, 1, reach);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Average(float[] from, float[] to, int length, int lines, int step, int nextLine, int reach)
    {
        var share = 1f / (2 * reach + 1);
        for (var line = 0; line < lines; line++)
        {
            var start = line * nextLine;
            var sum = 0f;
            for (var i = 0; i < Math.Min(reach, length); i++)
                sum += from[start + i * step];
            for (var i = 0; i < length; i++)
            {
                if (i + reach < length)
                    sum += from[start + (i + reach) * step];
                if (i - reach - 1 >= 0)
                    sum -= from[start + (i - reach - 1) * step];
                to[start + i * step] = Math.Max(0, sum * share);
            }
        }
    }
}
