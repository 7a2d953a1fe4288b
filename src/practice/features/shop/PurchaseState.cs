using System.Globalization;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>What the practice store has sold, for nothing; part of the account.</summary>
[Formerly("PurchaseBook", "StoreBook")]
public sealed class PurchaseState
{
    /// <summary>Products that are paid for and still to be delivered, by their numbers.</summary>
    public List<uint> Undelivered = [];

    /// <summary>How often each product was bought.</summary>
    public Dictionary<uint, int> Bought = [];

    /// <summary>The last day for which premium has paid its pearls.</summary>
    public int PearlDay;

    /// <summary>The store takes an order, though nobody need be logged in; false for what it doesn't have.</summary>
    public static bool TryAdd(Account account, string product)
    {
        if (!uint.TryParse(product, NumberStyles.None, CultureInfo.InvariantCulture, out var id) || StaticData.IAPs.All(row => row.ID != id))
            return false;
        account.Get<PurchaseState>().Undelivered.Add(id);
        // Whatever happens to the server now, this was paid for.
        account.Save();
        return true;
    }
}
