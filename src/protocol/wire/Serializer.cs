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
        var writer = Write(message);
        var bytes = writer.Written.ToArray();
        WriteBuffer.Return(writer.Buffer);
        return bytes;
    }

    /// <summary>Writes the body to the start of a span. False, with the length that it needs, when it doesn't fit.</summary>
    public static bool TryWrite(object message, Span<byte> destination, out int length)
    {
        var writer = Write(message);
        length = writer.Position;
        var fits = writer.Written.TryCopyTo(destination);
        WriteBuffer.Return(writer.Buffer);
        return fits;
    }

    /// <summary>Reads a whole body. Throws <see cref="ProtocolException"/> when it is malformed.</summary>
    public static T Parse<T>(ReadOnlySpan<byte> body) where T : class
    {
        var reader = new WireReader(body);
        return (T)ReadMessage(Key<T>.Value, null, ref reader);
    }

    /// <summary>Reads a whole body. Throws <see cref="ProtocolException"/> when it is malformed.</summary>
    public static object Parse(Type type, ReadOnlySpan<byte> body) => s_shared.Read(s_shared.KnownKey(type), null, type, body);

    protected internal override int GetKeyImpl(Type type) => KeyOf(type);

    protected internal override void Serialize(int key, object? value, ref WireWriter dest)
    {
        if (!WriteMessage(key, value, ref dest))
            WriteEnum(key, value, ref dest);
    }

    protected internal override object? Deserialize(int key, object? value, ref WireReader source) =>
        ReadMessage(key, value, ref source) ?? ReadEnum(key, value, ref source);

    internal static int KeyOf(Type type) =>
        (type.IsEnum ? Enums.knownTypes : Messages.knownTypes).GetValueOrDefault(type, -1);

    internal static Type TypeOf(int key) => MessageOfKey(key) ?? EnumOfKey(key);

    private static WireWriter Write(object message)
    {
        var key = s_shared.KnownKey(message.GetType());
        var writer = new WireWriter(WriteBuffer.Take());
        s_shared.Serialize(key, message, ref writer);
        return writer;
    }

    private static class Key<T>
    {
        public static readonly int Value = s_shared.KnownKey(typeof(T));
    }

    // Two tables, each made at its first use: enumerations are hardly ever looked up, and loading them takes its time.

    private static class Messages
    {
        public static readonly Dictionary<Type, int> knownTypes = MakeTable(MessageOfKey);
    }

    private static class Enums
    {
        public static readonly Dictionary<Type, int> knownTypes = MakeTable(EnumOfKey);
    }

    private static Dictionary<Type, int> MakeTable(Func<int, Type?> typeOfKey)
    {
        var types = new Dictionary<Type, int>(TypeCount);
        for (var key = 0; key < TypeCount; key++)
        {
            if (typeOfKey(key) is { } type)
                types.Add(type, key);
        }
        return types;
    }
}
