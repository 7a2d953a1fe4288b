namespace Zorth.Practice;

/// <summary>The messages of all channels, and the chat room that the player selected in the harbour; part of the account.</summary>
[Formerly("ChatLogs")]
public sealed class ChatState
{
    /// <summary>The messages of each channel, by its address.</summary>
    public Dictionary<ulong, ChatLog> Channels = [];

    /// <summary>The selected chat room's address; 0 if the player hasn't selected one.</summary>
    public ulong Room;
}
