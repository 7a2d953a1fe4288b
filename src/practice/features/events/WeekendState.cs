namespace Zorth.Practice;

/// <summary>The player's tickets and spent keys in the weekend event; part of the account.</summary>
[Formerly("WeekendLog")]
public sealed class WeekendState
{
    /// <summary>The id of the event to which all this belongs; 0 if there is none.</summary>
    public uint Id;

    /// <summary>Keys spent that count towards the great prize.</summary>
    [Formerly("Spent")]
    public uint SpentKeys;

    /// <summary>When the wait for the next free ticket began.</summary>
    [Formerly("Since")]
    public DateTimeOffset TicketsSince;

    /// <summary>Whether the event's first tickets or quests were given.</summary>
    [Formerly("IsBegun")]
    public bool IsStarted;
}
