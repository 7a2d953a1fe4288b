using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>What the market has for this player just now; part of the account.</summary>
[Formerly("MarketLoad")]
public sealed class MarketState
{
    public uint Number;
    public DateTimeOffset Until;
    public bool IsSeen;
    public List<MarketGood> Goods = [];

    /// <summary>The day on which the day's gift was taken last.</summary>
    public int GiftDay = -1;

    /// <summary>The day on which new goods were had for nothing last.</summary>
    public int FreeDay = -1;
}
