using System.Collections.Frozen;

namespace Zorth.Net;

/// <summary>What the transport makes of each opcode.</summary>
public static class MessageTypes
{
    public static readonly FrozenDictionary<ushort, MessageMetaData> All = Find();

    public static readonly FrozenDictionary<Type, ushort> Opcodes = All.ToFrozenDictionary(m => m.Value.Type, m => m.Key);

    private static FrozenDictionary<ushort, MessageMetaData> Find()
    {
        var found = new Dictionary<ushort, MessageMetaData>();
        foreach (var (opcode, type) in Proto.Opcodes.All)
        {
            // A body in a format of its own has a decoder of the same name.
            if (type.GetNestedType("Encoding") == null)
                found[opcode] = new MessageMetaData(type, MessageMetaData.Encoding.PROTOBUF);
            else if (typeof(custom_proto.Message).Assembly.GetType($"custom_proto.{type.Name}") is { } decoder)
                found[opcode] = new MessageMetaData(decoder, MessageMetaData.Encoding.CUSTOM);
            else
                Trace.TraceError("Custom protocol type of message \"{0}\" not found", type.Name);
        }
        return found.ToFrozenDictionary();
    }
}
