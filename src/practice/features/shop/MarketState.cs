namespace Zorth.Practice;

/// <summary>The goods that the market offers this player now, and until when; part of the account.</summary>
[Formerly("MarketLoad")]
public sealed class MarketState
{
    /// <summary>Counts the renewals of the goods: a purchase must name the present number.</summary>
    public uint Number;
    public DateTimeOffset Until;

    /// <summary>Whether the player has looked at the present goods.</summary>
    public bool IsSeen;
    public List<MarketGood> Goods = [];

    /// <summary>The last day on which the free good was taken.</summary>
    public int GiftDay = -1;

    /// <summary>The last day on which the goods were renewed for free.</summary>
    public int FreeDay = -1;
}
