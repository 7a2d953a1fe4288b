/*
 * Lets callers name a field by its byte offset, with the same byte order on every machine. A
 * number that doesn't fit between the offset and the end of the span throws
 * ArgumentOutOfRangeException, and a write that fails so leaves the span unchanged.
 */
using System.Buffers.Binary;

namespace Zorth.Rules.Net;

/// <summary>Reads and writes the little-endian numbers in datagrams.</summary>
public static class ClientUtil
{
    public static void WriteUInt16(Span<byte> buffer, int offset, ushort value) => BinaryPrimitives.WriteUInt16LittleEndian(buffer[offset..], value);

    public static void WriteUInt32(Span<byte> buffer, int offset, uint value) => BinaryPrimitives.WriteUInt32LittleEndian(buffer[offset..], value);

    public static void WriteUInt64(Span<byte> buffer, int offset, ulong value) => BinaryPrimitives.WriteUInt64LittleEndian(buffer[offset..], value);

    public static ushort ReadUInt16(ReadOnlySpan<byte> buffer, int offset) => BinaryPrimitives.ReadUInt16LittleEndian(buffer[offset..]);

    public static uint ReadUInt32(ReadOnlySpan<byte> buffer, int offset) => BinaryPrimitives.ReadUInt32LittleEndian(buffer[offset..]);
}
