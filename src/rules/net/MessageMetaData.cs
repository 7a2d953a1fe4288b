namespace Zorth.Rules.Net;

/// <summary>What an opcode stands for.</summary>
public readonly record struct MessageMetaData(Type Type, MessageMetaData.Encoding Kind)
{
    public enum Encoding
    {
        PROTOBUF,
        CUSTOM,
    }
}
