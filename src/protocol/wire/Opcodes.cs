namespace Zorth.Proto;

/// <summary>Which opcode belongs to which message class. Only messages have one; records have none.</summary>
public static partial class Opcodes
{
    /// <summary>Every message class with its opcode, by rising opcode.</summary>
    public static IEnumerable<(ushort Opcode, Type Type)> All
    {
        get
        {
            for (var i = 0; i < Numbers.Length; i++)
                yield return (Numbers[i], Serializer.TypeOf(Keys[i]));
        }
    }

    /// <summary>The message class with this opcode, or null.</summary>
    public static Type? TypeOf(int opcode)
    {
        var index = opcode is >= 0 and <= ushort.MaxValue ? Numbers.BinarySearch((ushort)opcode) : -1;
        return index >= 0 ? Serializer.TypeOf(Keys[index]) : null;
    }

    /// <summary>The opcode of a message class, or -1 for any other type.</summary>
    public static int Of(Type message)
    {
        var key = Serializer.KeyOf(message);
        return key >= 0 ? OpcodeOfKey[key] : -1;
    }

    /// <summary>The opcode of a message class, or -1 for any other type.</summary>
    public static int Of<T>() where T : class => Cache<T>.Opcode;

    private static class Cache<T>
    {
        public static readonly int Opcode = Of(typeof(T));
    }
}
