namespace Zorth.Practice;

/// <summary>The player's list of conversations; part of the account.</summary>
[Formerly("Talks")]
public sealed class ConversationState
{
    /// <summary>The sequence number of the last message that the player has read, by the captain's number.</summary>
    public Dictionary<uint, uint> Seen = [];
}
