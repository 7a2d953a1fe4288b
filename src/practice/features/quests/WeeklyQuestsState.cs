namespace Zorth.Practice;

/// <summary>Stores to which weeks the player's weekly quests belong, as <see cref="GameDates"/> numbers them; part of the account.</summary>
public sealed class WeeklyQuestsState
{
    /// <summary>The week whose quests the player has; null before the first ones.</summary>
    public int? Week;

    /// <summary>The week whose quests the player had before.</summary>
    public int? LastWeek;

    /// <summary>The quests of <see cref="LastWeek"/> that weren't completed. They come back if the machine's clock was wrong and shows that week again.</summary>
    public List<PlayerQuest> LastQuests = [];

    /// <summary>What this version last wrote to <see cref="QuestsState.NextWeekly"/>. If that differs, an older version has changed it.</summary>
    public DateTimeOffset NextWeekly;
}
