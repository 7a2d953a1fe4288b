namespace Zorth.Client.Accounts;

/// <summary>What the chat asks about the guild's quests and boosts, so that it shows no news that are over. Whoever keeps them answers.</summary>
public sealed class GuildTasks
{
    public static GuildTasks Current => Account.Current.Get<GuildTasks>();

    /// <summary>By the quest's id.</summary>
    public Func<uint, bool> IsQuestUnclaimed { get; set; } = _ => false;

    /// <summary>By level and epoch.</summary>
    public Func<uint, ulong, bool> HasBoard { get; set; } = (_, _) => false;

    /// <summary>How many boosts of a giver wait for the player, of the big kind or the normal one.</summary>
    public Func<uint, bool, int> CountClaimableBoosts { get; set; } = (_, _) => 0;

    public ZorthEvent<uint> OnQuestClaimed { get; } = new();

    public ZorthEvent<uint, ulong> OnQuestBoardClaimed { get; } = new();

    public ZorthEvent<uint, bool> OnQuestBoostClaimed { get; } = new();
}
