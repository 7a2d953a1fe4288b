using System.Globalization;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The store's purchases, which cost no real money here; part of the account.</summary>
[Formerly("PurchaseBook", "StoreBook")]
public sealed class PurchaseState
{
    /// <summary>Ids of products that are bought and not delivered yet.</summary>
    public List<uint> Undelivered = [];

    /// <summary>How often each product was bought, by its id.</summary>
    public Dictionary<uint, int> Bought = [];

    /// <summary>The last day on which premium has given its pearls.</summary>
    public int PearlDay;

    /// <summary>Adds a purchase to deliver and saves the account. Returns false if there is no such product. Works also while nobody is logged in.</summary>
    public static bool TryAdd(Account account, string product)
    {
        if (!uint.TryParse(product, NumberStyles.None, CultureInfo.InvariantCulture, out var id) || StaticData.IAPs.All(row => row.ID != id))
            return false;
        account.Get<PurchaseState>().Undelivered.Add(id);
        // Saved at once, since it was paid for: the server may be ended at any time.
        account.Save();
        return true;
    }
}
