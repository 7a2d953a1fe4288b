using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using State = Zorth.Proto.EventState.State;

namespace Zorth.Practice;

/// <summary>What the player has done in the weekend's event; part of the account.</summary>
[Formerly("WeekendLog")]
public sealed class WeekendState
{
    /// <summary>The event that the rest is about; 0 before the first.</summary>
    public uint Id;

    /// <summary>Keys spent towards the great prize.</summary>
    [Formerly("Spent")]
    public uint SpentKeys;

    /// <summary>Since when the next ticket grows.</summary>
    [Formerly("Since")]
    public DateTimeOffset TicketsSince;

    /// <summary>Tickets and quests were given out.</summary>
    [Formerly("IsBegun")]
    public bool IsStarted;
}
