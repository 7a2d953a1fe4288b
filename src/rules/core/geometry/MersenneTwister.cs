namespace Zorth;

/// <summary>The MT19937 random number generator. Client and server seed the noise of their waves with its numbers, so these must be the same everywhere.</summary>
internal sealed class MersenneTwister
{
    private const int Size = 624;
    private const int Shift = 397;

    private readonly uint[] m_state = new uint[Size];
    private int m_next = Size;

    public MersenneTwister(uint seed)
    {
        m_state[0] = seed;
        for (var n = 1u; n < Size; n++)
            m_state[n] = 1812433253 * (m_state[n - 1] ^ (m_state[n - 1] >> 30)) + n;
    }

    public uint Next()
    {
        if (m_next == Size)
            Refill();
        var y = m_state[m_next++];
        y ^= y >> 11;
        y ^= (y << 7) & 0x9D2C5680;
        y ^= (y << 15) & 0xEFC60000;
        return y ^ (y >> 18);
    }

    private void Refill()
    {
        for (var i = 0; i < Size; i++)
        {
            var y = (m_state[i] & 0x80000000) | (m_state[(i + 1) % Size] & 0x7FFFFFFF);
            m_state[i] = m_state[(i + Shift) % Size] ^ (y >> 1) ^ ((y & 1) * 0x9908B0DF);
        }
        m_next = 0;
    }
}
