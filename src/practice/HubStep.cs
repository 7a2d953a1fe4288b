namespace Zorth.Practice;

/// <summary>
/// The order in which features send their state when the player enters the harbour, and in which they are called at all other times. Each feature has
/// a step of its own, called like it: the messages of later steps refer to those of earlier ones.
/// </summary>
public enum HubStep
{
    Presence,
    Wallet,
    PlayerInventory,
    CrewMembers,
    GachaShop,
    Offers,
    Purchases,
    ShopMarket,
    TreasureDives,
    Events,
    Weekend,
    Seasons,
    Fleets,
    Friends,
    GuildQuests,
    Guilds,
    Chats,
    Conversations,
    Inbox,
    Moderation,
    BattleLog,
    Achievements,
    Calendar,
    CaptainLevels,
    Cheats,
    DailyBonus,
    FleetProposals,
    GuildBoosts,
    GuildMembers,
    GuildRaffles,
    GuildRivalry,
    HarbourCaptains,
    HubEntry,
    Lobbies,
    Matchmaking,
    Naming,
    PraiseLetters,
    Profiles,
    Quests,
    Refunds,
    Replays,
    Scenarios,
    SharedBattles,
    Tutorials,

    /// <summary>After the tutorials: a survey waits while there is one.</summary>
    Surveys,
}
