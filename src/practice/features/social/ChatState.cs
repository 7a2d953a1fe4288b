namespace Zorth.Practice;

/// <summary>The messages of all channels, by their addresses, and the harbour's chat room that the player selected; part of the account.</summary>
[Formerly("ChatLogs")]
public sealed class ChatState
{
    public Dictionary<ulong, ChatLog> Channels = [];
    public ulong Room;
}
