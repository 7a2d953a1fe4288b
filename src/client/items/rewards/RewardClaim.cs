using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Items;

/// <summary>How every reward is fetched: not without room for a thing, and not unasked into a full store.</summary>
public static class RewardClaim
{
    /// <param name="claim">Asks the server for it; called at once, later or never.</param>
    /// <param name="from">The screen point from which it flies to its counter.</param>
    /// <param name="refuse">The player would rather leave it where it is.</param>
    public static void Take(Reward reward, Action claim, Vector2? from = null, Action? refuse = null)
    {
        if (reward.resource is not { } resource || reward.item_idSpecified)
        {
            if (InventoryController.Instance is { } inventory)
                inventory.OutOfInventoryCheck(1, claim, null);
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
