namespace Zorth.Practice;

/// <summary>The latest period of each offer made to the player, by the offer's id; part of the account.</summary>
[Formerly("OfferBook")]
public sealed class OfferState
{
    [Formerly("Runs")]
    public Dictionary<uint, OfferPeriod> Periods = [];
}
