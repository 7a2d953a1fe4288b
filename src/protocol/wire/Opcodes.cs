using System.Diagnostics.CodeAnalysis;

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
                yield return (Numbers[i], TypeOf(Numbers[i])!);
        }
    }

    /// <summary>The opcode of a message class, or -1 for any other type.</summary>
    public static int Of(Type message) => Table.ByType.TryGetValue(message, out var opcode) ? opcode : -1;

    /// <summary>The opcode of a message class, or -1 for any other type.</summary>
    public static int Of<T>() where T : class => Cache<T>.Opcode;

    private static class Cache<T>
    {
        public static readonly int Opcode = Of(typeof(T));
    }

    private static class Table
    {
        public static readonly Dictionary<Type, int> ByType = All.ToDictionary(m => m.Type, m => (int)m.Opcode);
    }
}
