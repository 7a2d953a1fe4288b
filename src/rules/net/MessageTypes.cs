using System.Collections.Frozen;
using Zorth.Rules.Motion;

namespace Zorth.Rules.Net;

/// <summary>What the transport makes of each opcode.</summary>
public static class MessageTypes
{
    public static readonly FrozenDictionary<ushort, MessageMetaData> All = Find();

    public static readonly FrozenDictionary<Type, ushort> Opcodes = All.ToFrozenDictionary(m => m.Value.Type, m => m.Key);

    /// <summary>Messages that only developers send and hear. Among their numbers stand two that every player needs, and two of theirs stand elsewhere.</summary>
    public static bool IsForDevelopers(Type message) =>
        message == typeof(Proto.MapTravel) || message == typeof(Scenario.ScenarioTravel)
        || Opcodes.GetValueOrDefault(message) >= 5000 && message != typeof(Proto.ForceSkinTutorial) && message != typeof(Proto.EquipSkinResult);

    private static FrozenDictionary<ushort, MessageMetaData> Find()
    {
        var found = new Dictionary<ushort, MessageMetaData>();
        foreach (var (opcode, type) in Proto.Opcodes.All)
        {
            // Packed by hand, and heard as the class that unpacks it.
            found[opcode] = type == typeof(Proto.ShipPhysUpdate)
                ? new MessageMetaData(typeof(ShipPhysUpdate), MessageMetaData.Encoding.CUSTOM)
                : new MessageMetaData(type, MessageMetaData.Encoding.PROTOBUF);
        }
        return found.ToFrozenDictionary();
    }
}
