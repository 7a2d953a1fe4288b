using Zorth.Engine;

namespace Zorth.Client.Net;

/// <summary>Hearing the server's messages for as long as <see cref="Listening"/> says.</summary>
public static class MessageListening
{
    /// <summary>Without a connection there is nothing to hear.</summary>
    public static void Listen<T>(this Behaviour me, OnMessageDelegate<T> handler)
    {
        RealtimeConnection.AddListener(handler);
        me.AtEnd(() => RealtimeConnection.RemoveListener(handler), true);
    }

    public static void Listen<T>(this Behaviour me, OnMessageFrameDelegate<T> handler)
    {
        RealtimeConnection.AddListener(handler);
        me.AtEnd(() => RealtimeConnection.RemoveListener(handler), true);
    }
}
