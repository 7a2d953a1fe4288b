using Zorth.Data;

namespace Zorth.Practice;

/// <summary>One good on the market, with its price; part of <see cref="MarketState"/>.</summary>
public sealed class MarketGood
{
    public uint Item;
    public ResourceType.Type Currency;
    public int Amount;
    public int FromLevel;
    public bool IsBought;
}
