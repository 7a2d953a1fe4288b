namespace Zorth.Rules.Net;

/// <summary>Reuses the buffers of one connection. Not thread-safe: used under the connection's lock.</summary>
internal sealed class MessageBufferPool
{
    private readonly Stack<MessageBuffer> m_free = new();

    public MessageBuffer Rent()
    {
        var buffer = m_free.Count > 0 ? m_free.Pop() : new MessageBuffer();
        buffer.Length = buffer.Backoff = 0;
        buffer.FirstSentAt = buffer.SentAt = 0;
        return buffer;
    }

    public void Return(MessageBuffer buffer)
    {
        if (m_free.Count < 64)
            m_free.Push(buffer);
    }
}
