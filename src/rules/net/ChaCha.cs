/*
 * XORs data with a key stream made in blocks of 64 bytes, so the same call encrypts and decrypts.
 * SetKey must come first; SetNonce then starts a stream, and successive Process calls continue it
 * where the last one stopped. NextBlock refills the block whenever it is used up. Input words,
 * block and position are shared by these methods, so one instance can't serve two streams at once.
 */
using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Rules.Net;

/// <summary>The ChaCha stream cipher in its first published form: 64-bit nonce, 64-bit block counter, any even number of rounds.</summary>
public sealed class ChaCha
{
    public const int BlockSize = 64;

    private readonly int m_doubleRounds;
    /// <summary>
    /// Words 0 to 3 hold the constant, 4 to 11 the key, 12 and 13 the block counter, 14 and 15 the
    /// nonce, low half first.
    /// </summary>
    private readonly uint[] m_input = new uint[16];
    private readonly byte[] m_block = new byte[BlockSize];
    /// <summary>
    /// Bytes of m_block already spent; BlockSize means that none are left and a new block is due.
    /// </summary>
    private int m_used = BlockSize;

    public ChaCha(int rounds)
    {
        ArgumentOutOfRangeException.ThrowIfNotEqual(rounds & 1, 0);
        m_doubleRounds = rounds / 2;
    }

    /// <summary>A number for the present key, so that logs of nonces can tell keys apart without containing them.</summary>
    internal int KeyNumber { get; private set; }

    private static int s_keys;

    /// <summary>Sets the key, of 16 or 32 bytes.</summary>
    public void SetKey(ReadOnlySpan<byte> key)
    {
        if (key.Length is not (16 or 32))
            throw new ArgumentException($"A key has 16 or 32 bytes, not {key.Length}.", nameof(key));
        var constant = key.Length == 32 ? "expand 32-byte k"u8 : "expand 16-byte k"u8;
        // A 16-byte key fills both key halves of the input with the same bytes.
        var second = key.Length == 32 ? key[16..] : key;
        for (var i = 0; i < 4; i++)
        {
            m_input[i] = BinaryPrimitives.ReadUInt32LittleEndian(constant[(i * 4)..]);
            m_input[i + 4] = BinaryPrimitives.ReadUInt32LittleEndian(key[(i * 4)..]);
            m_input[i + 8] = BinaryPrimitives.ReadUInt32LittleEndian(second[(i * 4)..]);
        }
        KeyNumber = Interlocked.Increment(ref s_keys);
        // Also discards what is left of a block made with the earlier key.
        SetNonce(0);
    }

    /// <summary>Begins the key stream of this nonce at its first block.</summary>
    public void SetNonce(ulong nonce)
    {
        m_input[12] = m_input[13] = 0;
        m_input[14] = (uint)nonce;
        m_input[15] = (uint)(nonce >> 32);
        m_used = BlockSize;
    }

    /// <summary>Encrypts or decrypts data in place, with the next bytes of the key stream.</summary>
    public void Process(Span<byte> data)
    {
        while (data.Length > 0)
        {
            if (m_used == BlockSize)
                NextBlock();
            var n = Math.Min(BlockSize - m_used, data.Length);
            // True only for a fresh block with at least 64 bytes to go, so m_used is 0 and whole
            // vectors fit. Of 100 bytes, 64 take this path and 36 the other; the next call goes on
            // at byte 36 of the block.
            if (n == BlockSize)
            {
                for (var i = 0; i < BlockSize; i += Vector<byte>.Count)
                    (new Vector<byte>(data[i..]) ^ new Vector<byte>(m_block, i)).CopyTo(data[i..]);
            }
            else
            {
                for (var i = 0; i < n; i++)
                    data[i] ^= m_block[m_used + i];
            }
            m_used += n;
            data = data[n..];
        }
    }

    private void NextBlock()
    {
        Span<uint> x = stackalloc uint[16];
        m_input.CopyTo(x);
        for (var i = 0; i < m_doubleRounds; i++)
        {
            // Four columns, then four diagonals, make one double round.
            Quarter(ref x[0], ref x[4], ref x[8], ref x[12]);
            Quarter(ref x[1], ref x[5], ref x[9], ref x[13]);
            Quarter(ref x[2], ref x[6], ref x[10], ref x[14]);
            Quarter(ref x[3], ref x[7], ref x[11], ref x[15]);
            Quarter(ref x[0], ref x[5], ref x[10], ref x[15]);
            Quarter(ref x[1], ref x[6], ref x[11], ref x[12]);
            Quarter(ref x[2], ref x[7], ref x[8], ref x[13]);
            Quarter(ref x[3], ref x[4], ref x[9], ref x[14]);
        }
        // Adding the input keeps the rounds from being run backwards to the key.
        for (var i = 0; i < 16; i++)
            BinaryPrimitives.WriteUInt32LittleEndian(m_block.AsSpan(i * 4), x[i] + m_input[i]);
        // The counter has 64 bits in two words, so a wrap of the lower one carries into the upper.
        if (++m_input[12] == 0)
            m_input[13]++;
        m_used = 0;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static void Quarter(ref uint a, ref uint b, ref uint c, ref uint d)
    {
        a += b;
        d = BitOperations.RotateLeft(d ^ a, 16);
        c += d;
        b = BitOperations.RotateLeft(b ^ c, 12);
        a += b;
        d = BitOperations.RotateLeft(d ^ a, 8);
        c += d;
        b = BitOperations.RotateLeft(b ^ c, 7);
    }
}
