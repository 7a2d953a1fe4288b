using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

// Making things better: paid, asked for and shown at once; what the server answers corrects it.
public sealed partial class InventoryController
{
    /// <summary>Does nothing at the highest level.</summary>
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

    /// <summary>Does nothing at the highest level.</summary>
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
        Grow(thing, thing.TypeID, xp, perks);
    }

    /// <summary>What an evolution would use up: of each kind the least used, and nothing twice. Null for what is missing.</summary>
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

    /// <summary>Turns an item into the next of its kind. Does nothing if it has none, or if a material is missing.</summary>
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
                var gone = new RemoveInventory();
                gone.items.AddRange(materials.Select(material => new Item { transient_id = material.TemporaryID }));
                OnRemoveInventory(gone);
            }
            Grow(item, target.ID, evolution.TargetLevel - 1, item.Perks);
            done?.Invoke();
        }, null, [.. evolution.Prices]);
    }

    private void Grow(InventoryItemBase thing, uint type, uint xp, List<uint> perks)
    {
        var record = new Item { transient_id = thing.TemporaryID, type = type, xp = xp, context = thing.Context, index = thing.Index };
        record.perks.AddRange(perks);
        Show(record);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CrewLevelupEvent);
    }
}
