namespace Zorth.Practice;

/// <summary>The player's tickets and spent keys in the weekend event; part of the account.</summary>
[Formerly("WeekendLog")]
public sealed class WeekendState
{
    /// <summary>The id of the event to which all this belongs, except for the spent keys; 0 if there is none.</summary>
    public uint Id;

    /// <summary>Keys spent that count towards the great prize, also those of earlier events.</summary>
    [Formerly("Spent")]
    public uint SpentKeys;

    /// <summary>When the wait for the next free ticket began.</summary>
    [Formerly("Since")]
    public DateTimeOffset TicketsSince;

    /// <summary>Whether the event's first tickets or quests were given.</summary>
    [Formerly("IsBegun")]
    public bool IsStarted;

    /// <summary>The player's quests in the last events that are over, by the event's id. An event goes on if the machine's clock was wrong and shows its days again.</summary>
    public Dictionary<uint, List<PlayerQuest>> Finished = [];
}
