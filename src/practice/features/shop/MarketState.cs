namespace Zorth.Practice;

/// <summary>The goods that the market offers this player now, and until when; part of the account.</summary>
[Formerly("MarketLoad")]
public sealed class MarketState
{
    public uint Number;
    public DateTimeOffset Until;
    public bool IsSeen;
    public List<MarketGood> Goods = [];

    /// <summary>The last day on which the free good was taken.</summary>
    public int GiftDay = -1;

    /// <summary>The last day on which the goods were renewed for free.</summary>
    public int FreeDay = -1;
}
