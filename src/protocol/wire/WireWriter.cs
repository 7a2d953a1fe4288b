/*
 * Builds a message body in one byte array, with the write position as the only other state.
 * Numbers go through Reserve, then the static writers, which only pass offsets along, and then
 * Advance; nothing counts as written until the position moves. Strings, byte arrays, lists and
 * records do all three steps themselves. A record is bracketed by Begin and End, innermost first,
 * because its length is only known once its content is there. Growing replaces the array, so a
 * place got from Reserve holds only until the next call that may reserve.
 */
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Zorth.Proto;

/// <summary>
/// Writes one body into a buffer that grows. Generated code reserves the most that a run of numbers can take, writes
/// them at offsets from the returned place, and then advances; that spares a test for each of them.
/// </summary>
public ref struct WireWriter
{
    /// <summary>
    /// A varint carries 7 bits a byte, so 64 bits need 10 bytes: nine hold only 63.
    /// </summary>
    private const int MaxVarint = 10;

    private byte[] m_buffer;
    private int m_position;

    internal WireWriter(byte[] buffer)
    {
        m_buffer = buffer;
        m_position = 0;
    }

    internal readonly byte[] Buffer => m_buffer;
    internal readonly int Position => m_position;
    /// <summary>
    /// A view of the current array, not a copy: it must be used before the buffer goes back to
    /// WriteBuffer, where the next writer on the thread takes it.
    /// </summary>
    internal readonly ReadOnlySpan<byte> Written => m_buffer.AsSpan(0, m_position);

    /// <summary>
    /// Makes sure that so many bytes are free but leaves the position alone. The static writers
    /// test no bounds, so the size must cover all that is written from the returned place.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal ref byte Reserve(int size)
    {
        if (m_buffer.Length - m_position < size)
            Grow(size);
        return ref Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(m_buffer), m_position);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void Advance(int size) => m_position += size;

    [MethodImpl(MethodImplOptions.NoInlining)]
    private void Grow(int size)
    {
        // Added as long, so that a sum beyond int reaches the test below instead of wrapping
        // round. With 4096 bytes, position 4090 and size 10, 4100 are needed and the array doubles
        // to 8192.
        var needed = (long)m_position + size;
        if (needed > Array.MaxLength)
            throw new ProtocolException("The message is too large to write");
        Array.Resize(ref m_buffer, (int)Math.Min(Array.MaxLength, Math.Max(needed, m_buffer.Length * 2L)));
    }

    // The static writers put one value at an offset from a reserved place and return the offset behind it.

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Tag1(ref byte start, int at, byte tag)
    {
        // Stored as it is, so the header must be below 0x80 to be a whole varint.
        Unsafe.Add(ref start, at) = tag;
        return at + 1;
    }

    /// <summary>
    /// Takes the header already encoded, unlike the methods that take a uint tag: header 130 is
    /// passed as 0x0182 and lands as 82 01.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Tag2(ref byte start, int at, ushort tag)
    {
        // The two bytes of the header's varint, first byte lowest.
        Unsafe.WriteUnaligned(ref Unsafe.Add(ref start, at), BitConverter.IsLittleEndian ? tag : (ushort)(tag >> 8 | tag << 8));
        return at + 2;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Var32(ref byte start, int at, uint value)
    {
        if (value >= 0x80)
            return LongVarint(ref start, at, value);
        Unsafe.Add(ref start, at) = (byte)value;
        return at + 1;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Var64(ref byte start, int at, ulong value)
    {
        if (value >= 0x80)
            return LongVarint(ref start, at, value);
        Unsafe.Add(ref start, at) = (byte)value;
        return at + 1;
    }

    /// <summary>
    /// Expects at least 0x80, since the loop always writes one byte with the continuation bit
    /// before the last. 300 gives AC (its low 7 bits and the bit 0x80), then 02.
    /// </summary>
    private static int LongVarint(ref byte start, int at, ulong value)
    {
        do
        {
            Unsafe.Add(ref start, at++) = (byte)(value | 0x80);
            value >>= 7;
        }
        while (value >= 0x80);
        Unsafe.Add(ref start, at) = (byte)value;
        return at + 1;
    }

    /// <summary>A negative number takes 10 bytes, as if it had 64 bits.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Int32(ref byte start, int at, int value) => Var64(ref start, at, (ulong)(long)value);

    /// <summary>
    /// Zigzag keeps numbers near zero short whatever their sign: 0, -1, 1, -2 become 0, 1, 2, 3.
    /// The shift by 31 gives all ones for a negative value, which flips the doubled bits.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int SInt32(ref byte start, int at, int value) => Var32(ref start, at, (uint)((value << 1) ^ (value >> 31)));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Bool(ref byte start, int at, bool value)
    {
        Unsafe.Add(ref start, at) = value ? (byte)1 : (byte)0;
        return at + 1;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Fixed32(ref byte start, int at, uint value)
    {
        Unsafe.WriteUnaligned(ref Unsafe.Add(ref start, at), BitConverter.IsLittleEndian ? value : System.Buffers.Binary.BinaryPrimitives.ReverseEndianness(value));
        return at + 4;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Fixed64(ref byte start, int at, ulong value)
    {
        Unsafe.WriteUnaligned(ref Unsafe.Add(ref start, at), BitConverter.IsLittleEndian ? value : System.Buffers.Binary.BinaryPrimitives.ReverseEndianness(value));
        return at + 8;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Float(ref byte start, int at, float value) => Fixed32(ref start, at, BitConverter.SingleToUInt32Bits(value));

    internal void String(uint tag, string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        // A UTF-16 unit takes at most 3 bytes.
        var most = checked(value.Length * 3);
        // The 7 covers a header of 2 bytes and a length of 5.
        ref var start = ref Reserve(checked(most + 7));
        var at = Var32(ref start, 0, tag);
        // The length's own length is settled by the guess that all is ASCII; a wrong guess moves the text.
        var body = at + LengthOfLength(value.Length);
        var size = Encoding.UTF8.GetBytes(value, MemoryMarshal.CreateSpan(ref Unsafe.Add(ref start, body), most));
        // UTF-8 never takes fewer bytes than the string has UTF-16 units, so the text can only
        // move up. 100 times "é" is guessed at 1 length byte, but its 200 bytes need 2, so the
        // text moves by one.
        var behind = at + LengthOfLength(size);
        if (behind != body)
            MemoryMarshal.CreateSpan(ref Unsafe.Add(ref start, body), size).CopyTo(MemoryMarshal.CreateSpan(ref Unsafe.Add(ref start, behind), size));
        // Written after the move, because a longer length would overwrite the first bytes of the
        // text where it stood.
        Var32(ref start, at, (uint)size);
        m_position += behind + size;
    }

    internal void Bytes(uint tag, byte[] value)
    {
        ArgumentNullException.ThrowIfNull(value);
        ref var start = ref Reserve(checked(value.Length + 7));
        var at = Var32(ref start, Var32(ref start, 0, tag), (uint)value.Length);
        value.CopyTo(MemoryMarshal.CreateSpan(ref Unsafe.Add(ref start, at), value.Length));
        m_position += at + value.Length;
    }

    /// <summary>Writes a record's header and leaves 1 byte for its length; <see cref="End"/> takes the result.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal int Begin(uint tag)
    {
        // Room for a header of 2 bytes and the length byte. The result is an index rather than a
        // reference, so it outlives a growing buffer.
        ref var start = ref Reserve(3);
        m_position += Var32(ref start, 0, tag) + 1;
        return m_position;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void End(int body)
    {
        var size = m_position - body;
        if (size < 0x80)
            m_buffer[body - 1] = (byte)size;
        else
            EndLong(body, size);
    }

    /// <summary>
    /// For a body of 300 bytes the length takes 2, so the body moves up by 1 and AC 02 starts at
    /// the byte that Begin left.
    /// </summary>
    private void EndLong(int body, int size)
    {
        var more = LengthOfLength(size) - 1;
        // Has to come before the spans are made, as it may replace the array.
        Reserve(more);
        m_buffer.AsSpan(body, size).CopyTo(m_buffer.AsSpan(body + more));
        LongVarint(ref m_buffer[body - 1], 0, (uint)size);
        m_position += more;
    }

    private static int LengthOfLength(int size) => size < 1 << 7 ? 1 : size < 1 << 14 ? 2 : size < 1 << 21 ? 3 : size < 1 << 28 ? 4 : 5;

    /// <summary>
    /// A null list writes nothing, like an empty one. Each value gets its own header; the reader
    /// takes this form as well as the packed one.
    /// </summary>
    internal void UInt32List(uint tag, List<uint>? values)
    {
        foreach (var value in CollectionsMarshal.AsSpan(values))
        {
            ref var start = ref Reserve(2 + MaxVarint);
            m_position += Var32(ref start, Var32(ref start, 0, tag), value);
        }
    }

    internal void Int32List(uint tag, List<int>? values)
    {
        foreach (var value in CollectionsMarshal.AsSpan(values))
        {
            // The full 10 bytes are needed here: -1 is written as 64 bits.
            ref var start = ref Reserve(2 + MaxVarint);
            m_position += Int32(ref start, Var32(ref start, 0, tag), value);
        }
    }

    internal void FloatList(uint tag, List<float>? values)
    {
        foreach (var value in CollectionsMarshal.AsSpan(values))
        {
            ref var start = ref Reserve(2 + MaxVarint);
            m_position += Float(ref start, Var32(ref start, 0, tag), value);
        }
    }

    internal void StringList(uint tag, List<string>? values)
    {
        // A null element throws in String, with the elements before it already written.
        foreach (var value in CollectionsMarshal.AsSpan(values))
            String(tag, value);
    }

    internal void BytesList(uint tag, List<byte[]>? values)
    {
        foreach (var value in CollectionsMarshal.AsSpan(values))
            Bytes(tag, value);
    }

    /// <summary>Writes an enumeration value that stands alone, as field 1.</summary>
    internal void Member(int value, bool known, string type)
    {
        ref var start = ref Reserve(1 + MaxVarint);
        start = 8;
        // The header byte is in place but not yet counted, so the 1 adds it to the position that
        // the exception reports.
        if (!known)
            NoMember(1, type, value);
        m_position += Int32(ref start, 1, value);
    }

    /// <summary>Ends the run of numbers so far, its <paramref name="at"/> bytes included, for a value that is no member.</summary>
    [DoesNotReturn]
    internal void NoMember(int at, string type, int value)
    {
        m_position += at;
        throw new ProtocolException($"No wire-value is mapped to the enum {type}.{value} at position {m_position}");
    }

    [DoesNotReturn]
    internal static void WrongClass(object value) =>
        throw new InvalidOperationException("Unexpected sub-type: " + value.GetType().FullName);
}
