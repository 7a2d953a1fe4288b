using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The offers made to the player, by their numbers; part of the account.</summary>
[Formerly("OfferBook")]
public sealed class OfferState
{
    [Formerly("Runs")]
    public Dictionary<uint, OfferPeriod> Periods = [];
}
