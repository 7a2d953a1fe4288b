/*
 * Picks the parser by the metadata's encoding: Serializer, or the type's own decode.
 */
using Zorth.Proto;

namespace Zorth.Net;

/// <summary>Reads bodies of both kinds.</summary>
internal static class MessageCodec
{
    public static object Read(MessageMetaData meta, byte[] buffer, int offset, int length)
    {
        if (meta.Kind != MessageMetaData.Encoding.CUSTOM)
            return Serializer.Parse(meta.Type, buffer.AsSpan(offset, length));
        // An instance must exist before decode fills it, so the type needs a public parameterless
        // constructor.
        var message = (custom_proto.Message)Activator.CreateInstance(meta.Type)!;
        message.decode(buffer, offset, length);
        return message;
    }
}
