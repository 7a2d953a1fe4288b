namespace Zorth.Practice;

/// <summary>A chat line that a simulated captain will write to the player, and when; part of <see cref="PendingChatState"/>.</summary>
public sealed class PendingChatLine
{
    /// <summary>The captain's id.</summary>
    public uint From;
    public DateTimeOffset At;
    public string Text = "";
}
