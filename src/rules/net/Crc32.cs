namespace Zorth.Net;

/// <summary>The common CRC-32 (IEEE 802.3, reflected), continued over several pieces.</summary>
public static class Crc32
{
    private static readonly uint[] s_table = MakeTable();

    private static uint[] MakeTable()
    {
        var table = new uint[256];
        for (uint i = 0; i < 256; i++)
        {
            var c = i;
            for (var k = 0; k < 8; k++)
                c = (c & 1) != 0 ? 0xEDB88320 ^ (c >> 1) : c >> 1;
            table[i] = c;
        }
        return table;
    }

    /// <summary>The value over the data; give the value of what came before to go on from there.</summary>
    public static uint Compute(ReadOnlySpan<byte> data, uint before = 0)
    {
        var c = ~before;
        foreach (var b in data)
            c = s_table[(byte)(c ^ b)] ^ (c >> 8);
        return ~c;
    }
}
