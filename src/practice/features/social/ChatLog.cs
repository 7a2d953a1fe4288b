namespace Zorth.Practice;

/// <summary>The messages of a channel, as they were sent; a part of <see cref="ChatState"/>.</summary>
public sealed class ChatLog
{
    /// <summary>The sequence number of the last message. The numbers go on when old messages are dropped.</summary>
    public uint Last;

    public List<byte[]> Messages = [];

    /// <summary>The last span of time for which the captains' small talk was made up.</summary>
    [Formerly("Talked")]
    public int? LastTalkSpan;
}
