using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

public sealed partial class InventoryController
{
    /// <summary>Computes what it takes to have room for a number of further things.</summary>
    /// <param name="slots">The slots to be bought.</param>
    /// <param name="cost">Their price in hard currency.</param>
    /// <param name="ignoreOverflow">Whether to leave out the things that wait for a free slot already.</param>
    /// <returns>The rows to be bought.</returns>
    public int ComputeInventoryExpansionCost(int increase, out int slots, out int cost, bool ignoreOverflow)
    {
        var row = GridRows.SlotsPerRow;
        var need = increase + (ignoreOverflow ? 0 : Items.Values.Count(i => i.Context == InventoryItemBase.Overflow));
        var bought = (int)Size - GridRows.FirstSlots;
        var current = bought / row;
        var target = (bought + need) / row + (need % row != 0 ? 1 : 0);
        slots = (target - current) * row;
        cost = 0;
        for (var i = current; i < target; i++)
            cost += GridRows.Price(i);
        return target - current;
    }

    /// <summary>Calls the handler if the inventory has room for a number of further things. Otherwise offers to buy the missing slots first.</summary>
    /// <param name="question">The text of that offer, with the number of slots.</param>
    public void OutOfInventoryCheck(int increase, Action okHandler, Action? closeHandler, string question = "MI_BUY_INVENTORY_SLOTS_FULL")
    {
        var shortage = increase + ItemsCountInInventory() - (int)Size;
        if (increase <= 0 || shortage <= 0)
        {
            okHandler();
            return;
        }
        var rows = ComputeInventoryExpansionCost(shortage, out var slots, out var cost, false);
        var dialog = AskToBuy(question, rows, slots, cost, okHandler, closeHandler);
        dialog.SetDelay(3);
        dialog.Show();
    }

    /// <summary>Offers to buy one more row of slots.</summary>
    public void BuyInventory()
    {
        ComputeInventoryExpansionCost(1, out var slots, out var cost, true);
        AskToBuy("MI_BUY_INVENTORY_SLOTS", 1, slots, cost, bought: null, closeHandler: null).Show();
    }

    private ConfirmationDialog AskToBuy(string textId, int rows, int slots, int cost, Action? bought, Action? closeHandler)
    {
        var price = new Price(ResourceType.Type.HC, cost);
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_BUY_SLOTS");
        dialog.SetText(textId, slots);
        dialog.SetButtonText("MB_BUY");
        dialog.SetButtonSound(ButtonSfx.PURCHASE);
        dialog.ShowPrice(true);
        dialog.Price?.Prepare(price);
        dialog.SetOk(() => ZorthResources.Spend(() =>
        {
            for (var i = 0; i < rows; i++)
                RealtimeConnection.Send<BuyInventorySlots>(null);
            dialog.Pop();
            Resize(Size + (uint)(rows * GridRows.SlotsPerRow));
            bought?.Invoke();
        }, closeHandler, price));
        dialog.SetClose(() =>
        {
            dialog.Pop();
            closeHandler?.Invoke();
        });
        return dialog;
    }
}
