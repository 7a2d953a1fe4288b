using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Items;

/// <summary>Claims a reward after checking that there is room for it: for a thing in the inventory, for a resource in its store.</summary>
public static class RewardClaim
{
    /// <summary>Claims a reward. If there is no room for it, asks the player first.</summary>
    /// <param name="claim">Asks the server for the reward. Called at once, or later if the player agrees.</param>
    /// <param name="from">The screen point from which a resource flies to its counter; null to leave that out.</param>
    /// <param name="refuse">Called if the store is full and the player decides not to claim a resource.</param>
    public static void Take(Reward reward, Action claim, Vector2? from = null, Action? refuse = null)
    {
        if (reward.resource is not { } resource || reward.item_idSpecified)
        {
            if (InventoryController.Instance is { } inventory)
                inventory.OutOfInventoryCheck(1, claim, null, "MI_BUY_INVENTORY_SLOTS_REWARD");
            else
                claim();
            return;
        }
        void Take()
        {
            claim();
            if (from is { } point)
                EffectController.Instance?.Spawn(resource.type, point, resource.amount);
        }
        if (!ZorthResources.IsFull(resource.type))
        {
            Take();
            return;
        }
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MB_CLAIM");
        dialog.SetText(StaticData.Resources.Single(row => row.ResourceID == resource.type).OverflowText, resource.amount);
        dialog.SetButtonText("MB_CLAIM");
        dialog.SetOk(() =>
        {
            dialog.Pop();
            Take();
        });
        dialog.SetClose(() => refuse?.Invoke());
        dialog.Show();
    }
}
