namespace Zorth.Practice;

/// <summary>What the player may do for order, whom the player has kept from writing or playing, and whom the player has reported; part of the account.</summary>
[Formerly("OrderBook")]
public sealed class ModerationState
{
    /// <summary>Bit n stands for the privilege of value n.</summary>
    public ulong Privileges;

    /// <summary>Ends by the banned one's number; the player's own is among them.</summary>
    public Dictionary<uint, DateTimeOffset> ChatBans = [], GameBans = [];

    public List<string> Reports = [];
}
