namespace Zorth.Rules.Net;

/// <summary>The type and encoding of the messages with an opcode.</summary>
public readonly record struct MessageMetaData(Type Type, MessageMetaData.Encoding Kind)
{
    public enum Encoding
    {
        PROTOBUF,
        CUSTOM,
    }
}
