using Zorth.Data;

namespace Zorth.Practice;

/// <summary>One good on the market, with its price; part of <see cref="MarketState"/>.</summary>
public sealed class MarketGood
{
    public uint Item;
    public ResourceType.Type Currency;

    /// <summary>The price in <see cref="Currency"/>; 0 for the free good.</summary>
    public int Amount;

    /// <summary>The captain level from which it can be bought.</summary>
    public int FromLevel;
    public bool IsBought;
}
