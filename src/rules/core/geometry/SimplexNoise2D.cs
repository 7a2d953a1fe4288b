namespace Zorth;

/// <summary>
/// A smooth field of values in about -1 to 1. Client and server compute the waves from it, so the order of the operations counts:
/// each product and sum is rounded to a float. Fixed once made; any thread may read it.
/// </summary>
public sealed class SimplexNoise2D
{
    private static readonly float s_f = BitConverter.UInt32BitsToSingle(0x3EBB67AE);
    private static readonly float s_g = BitConverter.UInt32BitsToSingle(0x3E58658C);
    private static readonly float s_gf = BitConverter.UInt32BitsToSingle(0x3E58658C);

    private static readonly (int X, int Y)[] s_simplexNoiseGradient2D =
        [(1, 1), (-1, 1), (1, -1), (-1, -1), (1, 0), (-1, 0), (1, 0), (-1, 0), (0, 1), (0, -1), (0, 1), (0, -1)];

    // By four-bit code: bits 0 and 1 hold the x part, bits 2 and 3 the y part (01 is 1, 11 is -1).
    private static readonly float[] s_gradientX = [.. Enumerable.Range(0, 16).Select(code => Part(code))];
    private static readonly float[] s_gradientY = [.. Enumerable.Range(0, 16).Select(code => Part(code >> 2))];

    private readonly byte[] m_permutations = new byte[256];
    private readonly byte[] m_gradients = new byte[128];

    public SimplexNoise2D(uint seed) => Seed(seed);

    internal ReadOnlySpan<byte> Permutations => m_permutations;

    private static float Part(int code) => (code & 1) == 0 ? 0 : (code & 2) == 0 ? 1 : -1;

    private static int Code(int part) => part == 0 ? 0 : part > 0 ? 1 : 3;

    private void Seed(uint seed)
    {
        var random = new MersenneTwister(seed);
        Span<byte> pool = stackalloc byte[256];
        for (var i = 0; i < 256; i++)
            pool[i] = (byte)i;
        for (var i = 0; i < 256; i++)
        {
            var left = 256 - i;
            var drawn = pool[(int)(random.Next() % (uint)left)];
            m_permutations[i] = drawn;
            var (x, y) = s_simplexNoiseGradient2D[drawn % 12];
            m_gradients[i / 2] |= (byte)((Code(x) | Code(y) << 2) << (i % 2 * 4));
            // The place swapped is the drawn value, not the drawn place. A server does the same: some values come twice.
            (pool[drawn], pool[left - 1]) = (pool[left - 1], pool[drawn]);
        }
    }

    public float Generate(float x, float y)
    {
        var s = (x + y) * s_f;
        var i = (int)MathF.Floor(x + s);
        var j = (int)MathF.Floor(y + s);
        var t = s_g * (i + j);
        var x0 = x - i + t;
        var y0 = y - j + t;
        var (i1, j1) = x0 > y0 ? (1, 0) : (0, 1);
        var x1 = x0 - i1 + s_gf;
        var y1 = y0 - j1 + s_gf;
        var x2 = x0 - 1 + (s_gf + s_gf);
        var y2 = y0 - 1 + (s_gf + s_gf);
        var ii = i & 255;
        var jj = j & 255;
        var permutations = m_permutations;
        var w0 = Corner(x0, y0, ii + permutations[jj]);
        var w1 = Corner(x1, y1, i1 + ii + permutations[(jj + j1) & 255]);
        var w2 = Corner(x2, y2, ii + permutations[(jj + 1) & 255] + 1);
        return (w0 + w1 + w2) * 70;
    }

    private float Corner(float x, float y, int entry)
    {
        var t = 0.5f - x * x - y * y;
        if (t < 0)
            return 0;
        entry &= 255;
        var code = (m_gradients[entry >> 1] >> ((entry & 1) * 4)) & 15;
        t *= t;
        return t * t * (y * s_gradientY[code] + x * s_gradientX[code]);
    }
}
