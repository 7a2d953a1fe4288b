using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

// Upgrades of things. They are paid and shown at once; the server's answer corrects that if necessary.
public sealed partial class InventoryController
{
    /// <summary>Pays for an item's next level. Does nothing at the highest level.</summary>
    /// <param name="done">Called once it is paid and shown.</param>
    public void LevelUp(InventoryItem item, Action? done = null)
    {
        if (item.LevelUpPrices is not { } prices)
            return;
        ZorthResources.Spend(() =>
        {
            LevelUp(item, (uint)item.XPForLevel(item.Level + 1), item.Perks);
            done?.Invoke();
        }, null, [.. prices]);
    }

    /// <summary>Pays for a ship's next level. Does nothing at the highest level.</summary>
    /// <param name="done">Called once it is paid and shown.</param>
    public void LevelUp(InventoryShip ship, Action? done = null)
    {
        if (ship.IsMaxLevel)
            return;
        ZorthResources.Spend(() =>
        {
            LevelUp(ship, InventoryShip.XPForLevel(ship.Level + 1), []);
            done?.Invoke();
        }, null, ship.UpgradePrice);
    }

    private void LevelUp(InventoryItemBase thing, uint xp, List<uint> perks)
    {
        RealtimeConnection.Send(new LevelUpItem { transient_id = thing.TemporaryID });
        ShowUpgraded(thing, thing.TypeID, xp, perks);
    }

    /// <summary>Finds an owned item for each material of an evolution: the one with the least experience, and none twice. Missing ones are null.</summary>
    public List<(string ID, InventoryItem? Found)> FindMaterials(InventoryItem item, EvolutionRow evolution)
    {
        var found = new List<(string ID, InventoryItem? Found)>();
        foreach (var material in evolution.Materials)
        {
            found.Add((material, Items.Values.OfType<InventoryItem>().Where(other => other.BaseData.IDText == material && other != item && !found.Exists(taken => taken.Found == other))
                .OrderBy(other => other.TotalXP).ThenBy(other => other.Context).ThenBy(other => other.Index).FirstOrDefault()));
        }
        return found;
    }

    /// <summary>Turns an item into the next stage of its evolution. Does nothing if there is none, or if a material is missing.</summary>
    /// <param name="done">Called once it is paid and shown.</param>
    public void Evolve(InventoryItem item, Action? done = null)
    {
        if (item.Evolution is not { } evolution || BaseItemRow.GetRow<ItemRow>(evolution.TargetID) is not { } target)
            return;
        var materials = FindMaterials(item, evolution).Select(material => material.Found).OfType<InventoryItem>().ToList();
        if (materials.Count < evolution.Materials.Count)
            return;
        ZorthResources.Spend(() =>
        {
            var request = new Evolution { item_id = item.TemporaryID, evolution_id = (uint)evolution.EvolutionID };
            request.feed.AddRange(materials.Select(material => material.TemporaryID));
            RealtimeConnection.Send(request);
            if (materials.Count > 0)
            {
                var removed = new RemoveInventory();
                removed.items.AddRange(materials.Select(material => new Item { transient_id = material.TemporaryID }));
                OnRemoveInventory(removed);
            }
            ShowUpgraded(item, target.ID, evolution.TargetLevel - 1, item.Perks);
            done?.Invoke();
        }, null, [.. evolution.Prices]);
    }

    private void ShowUpgraded(InventoryItemBase thing, uint type, uint xp, List<uint> perks)
    {
        var record = new Item { transient_id = thing.TemporaryID, type = type, xp = xp, context = thing.Context, index = thing.Index };
        record.perks.AddRange(perks);
        ShowExpected(record);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CrewLevelupEvent);
    }
}
