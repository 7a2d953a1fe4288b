using Zorth.Proto;

namespace Zorth.Rules.Net;

/// <summary>Decodes message bodies, both protobuf ones and those with an encoding of their own.</summary>
internal static class MessageCodec
{
    public static object Read(MessageMetaData meta, ReadOnlySpan<byte> body)
    {
        if (meta.Kind == MessageMetaData.Encoding.PROTOBUF)
            return Serializer.Parse(meta.Type, body);
        var update = new Motion.ShipPhysUpdate();
        return update.decode(body) ? update : throw new ProtocolException("A packed update is cut off");
    }
}
