/*
 * Writes an inventory and its balances as text, one line for each thing and one for each balance
 * that is not zero, so that a test can compare client and server as two strings. Shown and Known
 * differ in their sources alone; both go through Tell.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Data;
using Zorth.Practice;
using Zorth.Rules.Items;

namespace Zorth.Journeys;

/// <summary>What the player has, as the client shows it and as the server knows it: in the same words.</summary>
public static class BothEnds
{
    /// <summary>
    /// GetValues repeats a value that has several names; Distinct keeps its balance from being told
    /// twice.
    /// </summary>
    private static readonly ResourceType.Type[] s_money = [.. Enum.GetValues<ResourceType.Type>().Distinct()];

    public static string Shown => Tell(InventoryController.Instance!.Items.Values, ZorthResources.Get);

    public static string Known(Session session) => Tell(session.Get<PlayerInventory>().State.Items.Select(thing => thing.ToItem()!), type => session.Get<Wallet>()[type]);

    /// <summary>
    /// Sorted by TemporaryID, so the order in which either end stores its things does not matter.
    /// </summary>
    private static string Tell(IEnumerable<InventoryItemBase> things, Func<ResourceType.Type, int> balance) =>
        string.Join('\n', things.OrderBy(thing => thing.TemporaryID).Select(Describe).Concat(s_money.Where(type => balance(type) != 0).Select(type => $"{type} {balance(type)}")));

    private static string Describe(InventoryItemBase thing)
    {
        // For a thing of another kind the casts give null, which leaves gaps in the line instead
        // of failing.
        var item = thing as InventoryItem;
        return $"{thing.TemporaryID} {thing.BaseData.IDText} {thing.Context}/{thing.Index} ×{(thing as InventoryPiece)?.StackSize} {item?.TotalXP} {string.Join(',', item?.Perks ?? [])}";
    }
}
