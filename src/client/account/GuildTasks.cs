namespace Zorth.Client.Accounts;

/// <summary>Lets the chat ask about the guild's quests and boosts, so that it hides messages about rewards which the player has taken. The controller of the quests sets the functions.</summary>
public sealed class GuildTasks
{
    public static GuildTasks Current => Account.Current.Get<GuildTasks>();

    /// <summary>Whether the quest with this id exists and its reward hasn't been claimed.</summary>
    public Func<uint, bool> IsQuestUnclaimed { get; set; } = _ => false;

    /// <summary>Whether the board of a level and an epoch still has something to claim.</summary>
    public Func<uint, ulong, bool> HasBoard { get; set; } = (_, _) => false;

    /// <summary>The number of boosts that the player can claim, by the id of the player who gave them and whether they are big ones.</summary>
    public Func<uint, bool, int> CountClaimableBoosts { get; set; } = (_, _) => 0;

    /// <summary>Raised with the quest's id.</summary>
    public ZorthEvent<uint> OnQuestClaimed { get; } = new();

    /// <summary>Raised with the board's level and epoch.</summary>
    public ZorthEvent<uint, ulong> OnQuestBoardClaimed { get; } = new();

    /// <summary>Raised with the id of the player who gave the boost, and whether it was a big one.</summary>
    public ZorthEvent<uint, bool> OnQuestBoostClaimed { get; } = new();
}
