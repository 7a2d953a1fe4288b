namespace Zorth.Practice;

/// <summary>Counts the battles that the player fought and won on one day; part of the account.</summary>
[Formerly("DayOfWins")]
public sealed class DailyBattleState
{
    /// <summary>The day that the counts are of, as <see cref="GameDates"/> numbers it.</summary>
    public int Day;

    [Formerly("Won")]
    public int BattlesWon;

    [Formerly("Casual")]
    public uint CasualBattles;

    [Formerly("FreeForAll")]
    public uint FreeForAllBattles;

    /// <summary>Returns this object, after setting its counts to 0 if they are of another day.</summary>
    public DailyBattleState ForDay(int day)
    {
        if (Day != day)
            (Day, BattlesWon, CasualBattles, FreeForAllBattles) = (day, 0, 0, 0);
        return this;
    }
}
