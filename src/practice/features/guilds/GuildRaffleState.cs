namespace Zorth.Practice;

/// <summary>How often each card of the guild's raffles was won this week; part of the account.</summary>
[Formerly("RaffleBook", "WheelBook")]
public sealed class GuildRaffleState
{
    public int Week;
    public Dictionary<uint, int[]> Wins = [];
}
