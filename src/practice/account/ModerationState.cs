namespace Zorth.Practice;

/// <summary>Stores the player's moderation privileges, the bans that are in force, and the player's reports; part of the account.</summary>
[Formerly("OrderBook")]
public sealed class ModerationState
{
    /// <summary>Bit n stands for the privilege of value n.</summary>
    public ulong Privileges;

    /// <summary>When bans from chat and from the game end, by user id; the player's own bans are among them.</summary>
    public Dictionary<uint, DateTimeOffset> ChatBans = [], GameBans = [];

    public List<string> Reports = [];
}
