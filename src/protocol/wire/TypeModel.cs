namespace Zorth.Proto;

/// <summary>The entry points over streams for a set of types, each known by a key.</summary>
public abstract class TypeModel
{
    /// <summary>The key of exactly this type, or -1.</summary>
    protected internal abstract int GetKeyImpl(Type type);

    /// <summary>Writes a value of the key's type; an unknown key writes nothing.</summary>
    protected internal abstract void Serialize(int key, object? value, ref WireWriter dest);

    /// <summary>Reads into the given value or a new one; an unknown key gives null.</summary>
    protected internal abstract object? Deserialize(int key, object? value, ref WireReader source);

    /// <summary>Writes the value's body at the stream's position.</summary>
    public void Serialize(Stream destination, object value)
    {
        ArgumentNullException.ThrowIfNull(destination);
        ArgumentNullException.ThrowIfNull(value);
        if (!destination.CanWrite)
            throw new ArgumentException("The stream can't be written", nameof(destination));
        var key = KnownKey(value.GetType());
        var writer = new WireWriter(WriteBuffer.Take());
        try
        {
            Serialize(key, value, ref writer);
            destination.Write(writer.Written);
        }
        finally
        {
            WriteBuffer.Return(writer.Buffer);
        }
    }

    /// <summary>Reads a body of <paramref name="length"/> bytes; a negative length reads to the end of the stream.</summary>
    public object Deserialize(Stream source, object? value, Type type, int length = -1)
    {
        ArgumentNullException.ThrowIfNull(source);
        type ??= value?.GetType() ?? throw new ArgumentNullException(nameof(type));
        var key = KnownKey(type);
        // What the stream holds decides how much is kept, not the length that somebody claims.
        using var copy = new MemoryStream();
        var chunk = new byte[4096];
        while (length < 0 || copy.Length < length)
        {
            var most = length < 0 ? chunk.Length : (int)Math.Min(chunk.Length, length - copy.Length);
            var read = source.Read(chunk, 0, most);
            if (read == 0)
                break;
            copy.Write(chunk, 0, read);
        }
        if (length >= 0 && copy.Length != length)
            throw new ProtocolException("Incorrect number of bytes consumed");
        return Read(key, value, type, copy.GetBuffer().AsSpan(0, (int)copy.Length));
    }

    internal int KnownKey(Type type)
    {
        var key = GetKeyImpl(type);
        return key >= 0 ? key : throw new InvalidOperationException("Type is not expected, and no contract can be inferred: " + type.FullName);
    }

    internal object Read(int key, object? value, Type type, ReadOnlySpan<byte> body)
    {
        var reader = new WireReader(body);
        if (!type.IsEnum)
            return Deserialize(key, value, ref reader)!;
        // An enumeration that stands alone is field 1; the last one counts, and none at all is 0.
        while (reader.Position < reader.End)
        {
            var tag = WireReader.Tag(ref reader.Data, ref reader.Position, reader.End);
            if (tag == 8)
                value = Deserialize(key, value, ref reader);
            else
                reader.Skip(tag, tag >> 3 == 1);
        }
        return value ?? Enum.ToObject(type, 0);
    }
}
