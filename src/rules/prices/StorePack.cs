using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>A share of what a store room holds, for pearls.</summary>
public static class StorePack
{
    /// <summary>How much the pack brings just now, and whether there is room for it.</summary>
    public static (int Amount, bool Fits) Of(CurrencyPackRow pack, int balance, int captainLevel)
    {
        if (StoreLimit.Of(pack.Currency, captainLevel) is not { } limit)
            return (0, false);
        var amount = Math.Max(0, pack.FillFraction < 1 ? (int)(pack.FillFraction * limit) : limit - balance);
        return (amount, amount > 0 && (long)balance + amount <= limit);
    }

    public static Price PriceOf(CurrencyPackRow pack, int amount) => new(ResourceType.Type.HC, HardCurrency.ConvertToHC(pack.Discount, new Price(pack.Currency, amount)));
}
