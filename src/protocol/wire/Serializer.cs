namespace Zorth.Proto;

/// <summary>
/// Writes and reads every type of the protocol. Each type has a key, its place among all of them in case-insensitive
/// order of full names; keys never leave the process.
/// </summary>
public sealed partial class Serializer : TypeModel
{
    private static readonly Serializer s_shared = new();

    /// <summary>The body of a message or record.</summary>
    public static byte[] ToBytes(object message)
    {
        var key = s_shared.KnownKey(message.GetType());
        var writer = new WireWriter(WriteBuffer.Take());
        try
        {
            WriteAny(key, message, ref writer);
            return writer.Written.ToArray();
        }
        finally
        {
            WriteBuffer.Return(writer.Buffer);
        }
    }

    /// <summary>Writes the body to the start of a span. False, with the length that it needs, when it doesn't fit.</summary>
    public static bool TryWrite(object message, Span<byte> destination, out int length)
    {
        var key = s_shared.KnownKey(message.GetType());
        var writer = new WireWriter(WriteBuffer.Take());
        try
        {
            WriteAny(key, message, ref writer);
            length = writer.Position;
            return writer.Written.TryCopyTo(destination);
        }
        finally
        {
            WriteBuffer.Return(writer.Buffer);
        }
    }

    /// <summary>Reads a whole body. Throws <see cref="ProtocolException"/> when it is malformed.</summary>
    public static T Parse<T>(ReadOnlySpan<byte> body) where T : class
    {
        var reader = new WireReader(body);
        return (T)ReadAny(KeyOf<T>.Value, null, ref reader);
    }

    /// <summary>Reads a whole body. Throws <see cref="ProtocolException"/> when it is malformed.</summary>
    public static object Parse(Type type, ReadOnlySpan<byte> body) => s_shared.Read(s_shared.KnownKey(type), null, type, body);

    protected internal override int GetKeyImpl(Type type) => Keys.knownTypes.GetValueOrDefault(type, -1);

    protected internal override void Serialize(int key, object? value, ref WireWriter dest) => WriteAny(key, value, ref dest);

    protected internal override object? Deserialize(int key, object? value, ref WireReader source) => ReadAny(key, value, ref source);

    private static class KeyOf<T>
    {
        public static readonly int Value = s_shared.KnownKey(typeof(T));
    }

    private static class Keys
    {
        public static readonly Dictionary<Type, int> knownTypes = Make();

        private static Dictionary<Type, int> Make()
        {
            var types = new Dictionary<Type, int>(TypeCount);
            for (var key = 0; key < TypeCount; key++)
                types.Add(TypeOfKey(key), key);
            return types;
        }
    }
}
