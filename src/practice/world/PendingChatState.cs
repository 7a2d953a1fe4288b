namespace Zorth.Practice;

/// <summary>Stores the chat lines that captains will write to the player: answers, and praise after a battle; part of the account.</summary>
[Formerly("Letters", "PraiseLetterState")]
public sealed class PendingChatState
{
    public List<PendingChatLine> Waiting = [];
}
