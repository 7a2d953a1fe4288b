using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Zorth.Proto;

/// <summary>
/// Reads one body. Generated code keeps the position in a local and hands it to the static readers, which never look
/// at or behind <c>end</c>; what isn't a plain number goes through the reader's own <see cref="Position"/>.
/// </summary>
public ref struct WireReader
{
    /// <summary>How deep groups, which this protocol has none of, may nest while they are skipped.</summary>
    private const int MaxGroups = 64;

    private const int MostJoined = 1 << 16;

    private readonly int m_length;
    private long m_joined;

    internal readonly ref byte Data;
    internal int Position;
    internal int End;

    internal WireReader(ReadOnlySpan<byte> body)
    {
        Data = ref MemoryMarshal.GetReference(body);
        Position = 0;
        End = body.Length;
        m_length = body.Length;
    }

    /// <summary>Reads a field's header, at <paramref name="at"/> &lt; <paramref name="end"/>.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static uint Tag(ref byte data, ref int at, int end)
    {
        uint first = Unsafe.Add(ref data, at);
        if (first < 0x80)
        {
            at++;
            return first;
        }
        if (end - at >= 2)
        {
            uint second = Unsafe.Add(ref data, at + 1);
            if (second < 0x80)
            {
                at += 2;
                return (first & 0x7F) | second << 7;
            }
        }
        var tag = LongTag(ref data, at, end, out var behind);
        at = behind;
        return tag;
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static uint LongTag(ref byte data, int at, int end, out int behind)
    {
        var tag = LongVarint(ref data, at, end, out behind);
        return tag <= uint.MaxValue ? (uint)tag : throw new ProtocolException("A field number is out of range");
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static uint Var32(ref byte data, ref int at, int end)
    {
        if (at < end)
        {
            uint first = Unsafe.Add(ref data, at);
            if (first < 0x80)
            {
                at++;
                return first;
            }
            if (end - at >= 2)
            {
                uint second = Unsafe.Add(ref data, at + 1);
                if (second < 0x80)
                {
                    at += 2;
                    return (first & 0x7F) | second << 7;
                }
            }
        }
        var value = LongVar32(ref data, at, end, out var behind);
        at = behind;
        return value;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static ulong Var64(ref byte data, ref int at, int end)
    {
        if (at < end)
        {
            uint first = Unsafe.Add(ref data, at);
            if (first < 0x80)
            {
                at++;
                return first;
            }
        }
        var value = LongVarint(ref data, at, end, out var behind);
        at = behind;
        return value;
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static uint LongVar32(ref byte data, int at, int end, out int behind)
    {
        // The lengths repeat from record to record, so the processor guesses these branches well and reads ahead.
        if (end - at >= 4)
        {
            uint next = Unsafe.Add(ref data, at + 1);
            var value = (Unsafe.Add(ref data, at) & 0x7Fu) | next << 7;
            behind = at + 2;
            if (next < 0x80)
                return value;
            next = Unsafe.Add(ref data, at + 2);
            value = (value & 0x3FFF) | next << 14;
            behind = at + 3;
            if (next < 0x80)
                return value;
            next = Unsafe.Add(ref data, at + 3);
            value = (value & 0x1FFFFF) | next << 21;
            behind = at + 4;
            if (next < 0x80)
                return value;
        }
        // Numbers below zero come with all 64 bits; anything else that doesn't fit into 32 is refused.
        var wide = LongVarint(ref data, at, end, out behind);
        if (wide > uint.MaxValue && (long)wide is not (< 0 and >= int.MinValue))
            throw new ProtocolException("A number is out of range");
        return (uint)wide;
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static ulong LongVarint(ref byte data, int at, int end, out int behind)
    {
        ulong value = 0;
        for (var shift = 0; shift < 70; shift += 7)
        {
            if (at >= end)
                throw CutShort();
            ulong next = Unsafe.Add(ref data, at++);
            value |= (next & 0x7F) << shift;
            if (next >= 0x80)
                continue;
            if (shift == 63 && next > 1)
                break;
            behind = at;
            return value;
        }
        throw new ProtocolException("A number is too long");
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int Int32(ref byte data, ref int at, int end) => (int)Var32(ref data, ref at, end);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static int SInt32(ref byte data, ref int at, int end)
    {
        var value = Var32(ref data, ref at, end);
        return (int)(value >> 1) ^ -(int)(value & 1);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static bool Bool(ref byte data, ref int at, int end)
    {
        var value = Var64(ref data, ref at, end);
        if (value > 1)
            ThrowBool();
        return value != 0;
    }

    [DoesNotReturn]
    private static void ThrowBool() => throw new ProtocolException("Unexpected boolean value");

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static uint Fixed32(ref byte data, ref int at, int end)
    {
        if (end - at < 4)
            ThrowCutShort();
        var value = Unsafe.ReadUnaligned<uint>(ref Unsafe.Add(ref data, at));
        at += 4;
        return BitConverter.IsLittleEndian ? value : System.Buffers.Binary.BinaryPrimitives.ReverseEndianness(value);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static ulong Fixed64(ref byte data, ref int at, int end)
    {
        if (end - at < 8)
            ThrowCutShort();
        var value = Unsafe.ReadUnaligned<ulong>(ref Unsafe.Add(ref data, at));
        at += 8;
        return BitConverter.IsLittleEndian ? value : System.Buffers.Binary.BinaryPrimitives.ReverseEndianness(value);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static float Float(ref byte data, ref int at, int end) => BitConverter.UInt32BitsToSingle(Fixed32(ref data, ref at, end));

    private static ProtocolException CutShort() => new("The body is cut short");

    [DoesNotReturn]
    private static void ThrowCutShort() => throw CutShort();

    /// <summary>Reads a length and tests it against what is left, so no length makes the reader allocate or go too far.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private int Length()
    {
        var size = Var64(ref Data, ref Position, End);
        if (size > (ulong)(End - Position))
            ThrowCutShort();
        return (int)size;
    }

    /// <summary>
    /// Reads an enumeration value that stands alone, behind its header. The value so far counts for nothing, but it
    /// must be one of an enumeration or an int.
    /// </summary>
    internal int Member(object? before)
    {
        if (before != null)
            _ = (int)before;
        return Int32();
    }

    internal int Int32() => (int)Var32(ref Data, ref Position, End);

    internal string String()
    {
        var size = Length();
        if (size == 0)
            return "";
        ref var start = ref Unsafe.Add(ref Data, Position);
        Position += size;
        var bytes = MemoryMarshal.CreateReadOnlySpan(ref start, size);
        return IsAscii(ref start, size) ? Encoding.Latin1.GetString(bytes) : Encoding.UTF8.GetString(bytes);
    }

    private static bool IsAscii(ref byte start, int size)
    {
        if (size > 16)
            return Ascii.IsValid(MemoryMarshal.CreateReadOnlySpan(ref start, size));
        // The first and the last bytes may overlap.
        if (size >= 8)
            return ((Unsafe.ReadUnaligned<ulong>(ref start) | Unsafe.ReadUnaligned<ulong>(ref Unsafe.Add(ref start, size - 8))) & 0x8080808080808080) == 0;
        if (size >= 4)
            return ((Unsafe.ReadUnaligned<uint>(ref start) | Unsafe.ReadUnaligned<uint>(ref Unsafe.Add(ref start, size - 4))) & 0x80808080) == 0;
        return (start | Unsafe.Add(ref start, size >> 1) | Unsafe.Add(ref start, size - 1)) < 0x80;
    }

    /// <summary>Joins the bytes at hand to those that came before in the same field.</summary>
    internal byte[] Bytes(byte[]? before)
    {
        var size = Length();
        var bytes = MemoryMarshal.CreateReadOnlySpan(ref Unsafe.Add(ref Data, Position), size);
        Position += size;
        if (before is null or { Length: 0 })
            return bytes.ToArray();
        // Each piece copies those before it, so many small ones could keep a reader busy for hours.
        m_joined += before.Length;
        if (m_joined > MostJoined + 16L * m_length)
            throw new ProtocolException("A field comes in too many pieces");
        var joined = new byte[before.Length + size];
        before.CopyTo(joined, 0);
        bytes.CopyTo(joined.AsSpan(before.Length));
        return joined;
    }

    /// <summary>Narrows the reader to the record at hand; <see cref="Leave"/> takes the result.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal int Enter()
    {
        var size = Length();
        var outer = End;
        End = Position + size;
        return outer;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal void Leave(int outer) => End = outer;

    /// <summary>Goes past the next header when it is this one.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal bool Next(uint tag)
    {
        if (tag < 0x80)
        {
            if (Position >= End || Unsafe.Add(ref Data, Position) != tag)
                return false;
            Position++;
            return true;
        }
        if (End - Position < 2 || Unsafe.Add(ref Data, Position) != (byte)(tag | 0x80) || Unsafe.Add(ref Data, Position + 1) != tag >> 7)
            return false;
        Position += 2;
        return true;
    }

    /// <summary>Goes past the next header when it is this one, of 1 byte: fields mostly come in rising order.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal static bool Next(ref byte data, ref int at, int end, byte tag)
    {
        if (at >= end || Unsafe.Add(ref data, at) != tag)
            return false;
        at++;
        return true;
    }

    /// <summary>The list to fill with the records at hand, made just large enough for those that follow each other.</summary>
    internal List<T> Items<T>(ref List<T>? list, uint tag)
    {
        if (list != null)
            return list;
        var start = Position;
        var count = 0;
        do
        {
            // A broken length is found when the record itself is read.
            var size = Var64(ref Data, ref Position, End);
            count++;
            if (size > (ulong)(End - Position))
                break;
            Position += (int)size;
        }
        while (Next(tag));
        Position = start;
        return list = new List<T>(count);
    }

    internal void UInt32List(List<uint> list, uint tag)
    {
        if ((tag & 7) == 2)
        {
            var outer = Enter();
            while (Position < End)
                list.Add(Var32(ref Data, ref Position, End));
            Leave(outer);
            return;
        }
        do
            list.Add(Var32(ref Data, ref Position, End));
        while (Next(tag));
    }

    internal void Int32List(List<int> list, uint tag)
    {
        if ((tag & 7) == 2)
        {
            var outer = Enter();
            while (Position < End)
                list.Add((int)Var32(ref Data, ref Position, End));
            Leave(outer);
            return;
        }
        do
            list.Add((int)Var32(ref Data, ref Position, End));
        while (Next(tag));
    }

    internal void FloatList(List<float> list, uint tag)
    {
        if ((tag & 7) == 2)
        {
            var outer = Enter();
            while (Position < End)
                list.Add(Float(ref Data, ref Position, End));
            Leave(outer);
            return;
        }
        do
            list.Add(Float(ref Data, ref Position, End));
        while (Next(tag));
    }

    internal void StringList(List<string> list, uint tag)
    {
        do
            list.Add(String());
        while (Next(tag));
    }

    internal void BytesList(List<byte[]> list, uint tag)
    {
        do
            list.Add(Bytes(null));
        while (Next(tag));
    }

    /// <summary>
    /// Passes over a field that the type doesn't have. A field that it has arrives here only in a form that it can't
    /// be read from.
    /// </summary>
    internal void Skip(uint tag, bool known)
    {
        if (known)
            throw new ProtocolException($"Field {tag >> 3} can't be read from wire type {tag & 7}");
        Skip(tag, MaxGroups);
    }

    private void Skip(uint tag, int groups)
    {
        if (tag >> 3 == 0)
            throw new ProtocolException("A field has the number 0");
        switch (tag & 7)
        {
            case 0:
                Var64(ref Data, ref Position, End);
                break;
            case 1:
                Fixed64(ref Data, ref Position, End);
                break;
            case 2:
                var size = Length();
                Position += size;
                break;
            case 5:
                Fixed32(ref Data, ref Position, End);
                break;
            case 3 when groups > 0:
                while (true)
                {
                    if (Position >= End)
                        throw CutShort();
                    var inner = Tag(ref Data, ref Position, End);
                    if (inner == tag + 1)
                        break;
                    Skip(inner, groups - 1);
                }
                break;
            default:
                throw new ProtocolException($"Wire type {tag & 7} is unknown, out of place or nested too deep");
        }
    }

    [DoesNotReturn]
    internal static void NoMember(string type, int value) =>
        throw new ProtocolException($"No {type} enum is mapped to the wire-value {value}");
}
