using System.Collections.Frozen;
using Zorth.Rules.Motion;

namespace Zorth.Rules.Net;

/// <summary>Maps opcodes to message types and back.</summary>
public static class MessageTypes
{
    public static readonly FrozenDictionary<ushort, MessageMetaData> All = Find();

    public static readonly FrozenDictionary<Type, ushort> Opcodes = All.ToFrozenDictionary(m => m.Value.Type, m => m.Key);

    /// <summary>Whether only developers send and receive a message. These have opcodes from 5000 on, with two exceptions on either side.</summary>
    public static bool IsForDevelopers(Type message) =>
        message == typeof(Proto.MapTravel) || message == typeof(Scenario.ScenarioTravel)
        || Opcodes.GetValueOrDefault(message) >= 5000 && message != typeof(Proto.ForceSkinTutorial) && message != typeof(Proto.EquipSkinResult);

    private static FrozenDictionary<ushort, MessageMetaData> Find()
    {
        var found = new Dictionary<ushort, MessageMetaData>();
        foreach (var (opcode, type) in Proto.Opcodes.All)
        {
            // This message has an encoding of its own, so listeners get the class that decodes it.
            found[opcode] = type == typeof(Proto.ShipPhysUpdate)
                ? new MessageMetaData(typeof(ShipPhysUpdate), MessageMetaData.Encoding.CUSTOM)
                : new MessageMetaData(type, MessageMetaData.Encoding.PROTOBUF);
        }
        return found.ToFrozenDictionary();
    }
}
