namespace Zorth.Practice;

/// <summary>What was fought on the present day; part of the account.</summary>
[Formerly("DayOfWins")]
public sealed class DailyBattleState
{
    public int Day;
    public int Won;
    public uint Casual, FreeForAll;

    /// <summary>With a new day all counts begin anew.</summary>
    public DailyBattleState On(int day)
    {
        if (Day != day)
            (Day, Won, Casual, FreeForAll) = (day, 0, 0, 0);
        return this;
    }
}
