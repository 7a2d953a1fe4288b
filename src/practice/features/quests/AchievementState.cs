namespace Zorth.Practice;

/// <summary>The captain's progress in each achievement, and the tiers claimed, by the achievement's id; part of the account.</summary>
[Formerly("AchievementBook", "DeedBook")]
public sealed class AchievementState
{
    /// <summary>The progress in each achievement. It never falls, even if a ship that counted is sold.</summary>
    public Dictionary<uint, ulong> Progress = [];

    /// <summary>The highest tier of each achievement whose reward was claimed.</summary>
    public Dictionary<uint, uint> Claimed = [];

    /// <summary>Battles won in a row.</summary>
    public uint Streak;

    /// <summary>Battles lost in a row.</summary>
    public int Defeats;
}
