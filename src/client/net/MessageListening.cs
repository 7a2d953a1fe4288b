using Zorth.Engine;

namespace Zorth.Client.Net;

/// <summary>Adds a behaviour's listener for one type of the server's messages, and removes it by itself, as <see cref="Listening"/> does for events.</summary>
public static class MessageListening
{
    /// <summary>Does nothing if there is no connection.</summary>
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
