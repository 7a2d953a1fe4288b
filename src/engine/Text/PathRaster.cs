using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>
/// Fills closed outlines: computes which share of each pixel lies inside. Each edge stores the change of coverage that it causes to its right, and the running sum
/// over a row then gives the coverage. Rows count from the top.
/// </summary>
internal sealed class PathRaster
{
    private float[] m_changes = [];
    private int m_width, m_height, m_stride;

    public void Begin(int width, int height)
    {
        (m_width, m_height) = (width, height);
        // An edge in the last pixel also writes beyond it, so each row has two more places.
        m_stride = width + 2;
        var size = m_stride * height;
        if (m_changes.Length < size)
            m_changes = new float[size * 2];
        Array.Clear(m_changes, 0, size);
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void AddCurve(Vector2 a, Vector2 b, Vector2 c)
    {
        // Enough pieces to keep the distance from the curve below a tenth of a pixel.
        var bend = (a - 2 * b + c).Length();
        var pieces = Math.Clamp((int)MathF.Ceiling(MathF.Sqrt(bend * 2.5f)), 1, 32);
        var from = a;
        for (var i = 1; i <= pieces; i++)
        {
            var t = i / (float)pieces;
            var to = Vector2.Lerp(Vector2.Lerp(a, b, t), Vector2.Lerp(b, c, t), t);
            AddLine(from, to);
            from = to;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void AddLine(Vector2 a, Vector2 b)
    {
        if (a.Y == b.Y)
            return;
        var direction = 1f;
        if (a.Y > b.Y)
            (a, b, direction) = (b, a, -1f);
        var slope = (b.X - a.X) / (b.Y - a.Y);
        var x = a.X;
        if (a.Y < 0)
            x -= a.Y * slope;
        var last = Math.Min(m_height, (int)MathF.Ceiling(b.Y));
        for (var row = Math.Max(0, (int)a.Y); row < last; row++)
        {
            var height = Math.Min(row + 1, b.Y) - Math.Max(row, a.Y);
            var next = x + slope * height;
            Row(row * m_stride, Math.Min(x, next), Math.Max(x, next), direction * height);
            x = next;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void Row(int start, float left, float right, float area)
    {
        left = Math.Clamp(left, 0, m_width);
        right = Math.Clamp(right, 0, m_width);
        var first = (int)left;
        var end = (int)MathF.Ceiling(right);
        if (end <= first + 1)
        {
            var middle = (left + right) / 2 - first;
            m_changes[start + first] += area * (1 - middle);
            m_changes[start + first + 1] += area * middle;
            return;
        }
        // The edge crosses several pixels: each gets its share of the trapezoid.
        var step = 1 / (right - left);
        var gap = first + 1 - left;
        var covered = 0.5f * step * gap * gap;
        m_changes[start + first] += area * covered;
        if (end == first + 2)
        {
            var rest = right - first - 1;
            var lastShare = 0.5f * step * rest * rest;
            m_changes[start + first + 1] += area * (1 - covered - lastShare);
            m_changes[start + first + 2] += area * lastShare;
            return;
        }
        var second = step * (1.5f - (left - first));
        m_changes[start + first + 1] += area * (second - covered);
        for (var pixel = first + 2; pixel < end - 1; pixel++)
            m_changes[start + pixel] += area * step;
        var reached = second + (end - first - 3) * step;
        var tail = right - (end - 1);
        var lastPart = 0.5f * step * tail * tail;
        m_changes[start + end - 1] += area * (1 - reached - lastPart);
        m_changes[start + end] += area * lastPart;
    }

    /// <summary>The coverage of every pixel, 0 to 1.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Read(Span<float> coverage)
    {
        for (var row = 0; row < m_height; row++)
        {
            var sum = 0f;
            for (var x = 0; x < m_width; x++)
            {
                sum += m_changes[row * m_stride + x];
                coverage[row * m_width + x] = Math.Min(1, Math.Abs(sum));
            }
        }
    }
}
