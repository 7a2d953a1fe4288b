using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>Packs of a soft currency for hard currency, whose size is a share of what the captain can store.</summary>
public static class StorePack
{
    /// <summary>How much the pack contains for this captain now, and whether they have room for it.</summary>
    public static (int Amount, bool Fits) Of(CurrencyPackRow pack, int balance, int captainLevel)
    {
        if (StoreLimit.Of(pack.Currency, captainLevel) is not { } limit)
            return (0, false);
        var amount = Math.Max(0, pack.FillFraction < 1 ? (int)(pack.FillFraction * limit) : limit - balance);
        return (amount, amount > 0 && (long)balance + amount <= limit);
    }

    public static Price PriceOf(CurrencyPackRow pack, int amount) => new(ResourceType.Type.HC, HardCurrency.ConvertToHC(pack.Discount, new Price(pack.Currency, amount)));
}
