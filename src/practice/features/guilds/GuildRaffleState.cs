namespace Zorth.Practice;

/// <summary>How often each slot of the guild's raffles was won this week; part of the account.</summary>
[Formerly("RaffleBook", "WheelBook")]
public sealed class GuildRaffleState
{
    /// <summary>The number of the week that the wins belong to.</summary>
    public int Week;

    /// <summary>The wins of each slot, by the raffle's number in the table.</summary>
    public Dictionary<uint, int[]> Wins = [];
}
