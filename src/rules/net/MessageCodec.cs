using Zorth.Proto;

namespace Zorth.Rules.Net;

/// <summary>Reads bodies of both kinds.</summary>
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
