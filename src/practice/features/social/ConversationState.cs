namespace Zorth.Practice;

/// <summary>The captains in the player's list of conversations, and the last message that the player has read of each; part of the account.</summary>
[Formerly("Talks")]
public sealed class ConversationState
{
    public Dictionary<uint, uint> Seen = [];
}
