using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>One time that an offer stands; part of <see cref="OfferState"/>.</summary>
public sealed class OfferPeriod
{
    public DateTimeOffset Start;
    public DateTimeOffset End;
    public bool IsSold;

    /// <summary>The things in it, as the player saw them: once they are bought, others would take the place of paints.</summary>
    [Formerly("Things")]
    public List<uint> Items = [];

    /// <summary>Only for help with a new level: which level, and what was best aboard then.</summary>
    public int Milestone;
    public int Rarity;
}
