using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Items;

// Things that go, and what comes of them. The server tells what that is; the dialogs wait for it.
public sealed partial class InventoryController
{
    /// <summary>A stack of pieces has become something; empty if the server would not have it.</summary>
    public static readonly ZorthEvent<CombineStackResult> OnCombined = new();

    /// <summary>What is left of a scrapped thing; empty if the server would not have it.</summary>
    public static readonly ZorthEvent<SalvageItemResult> OnSalvaged = new();

    /// <param name="done">Called once it is paid and asked for.</param>
    public void Combine(InventoryPiece piece, Action done) => ZorthResources.Spend(() =>
    {
        RealtimeConnection.Send(new CombineStack { transient_id = piece.TemporaryID });
        done();
    }, null, [.. piece.PieceData.Prices]);

    public void Salvage(InventoryItemBase item) => RealtimeConnection.Send(new SalvageItem { transient_id = item.TemporaryID });

    /// <summary>Trades an item that is out of date for another.</summary>
    public void Transmute(InventoryItem item, ItemRow target)
    {
        RealtimeConnection.Send(new TransmuteItem { transient_id = item.TemporaryID, transmute_target_type = target.ID });
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.IAPDoneEvent);
    }

    /// <summary>Asks first, and again if the money would have no room.</summary>
    public void Sell(InventoryItemBase item)
    {
        var price = item.SalePrice;
        AskToSell("MI_SELL_CONFIRMATION", price, button =>
        {
            if (ZorthResources.IsFull(price.Type))
                AskToSell(price.Type == ResourceType.Type.SC_ITEM ? "MI_GOLD_SELL_OVERFLOW" : "MT_ERROR", price, point => SellNow(item, price, point), price.Value);
            else
                SellNow(item, price, button);
        }, new LocalizedText((item.BaseData as PerkItemRow)?.ItemName ?? item.BaseData.Name));
    }

    private static void AskToSell(string textId, Price price, Action<Vector2> ok, object argument)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MB_SELL");
        dialog.SetText(textId, argument);
        dialog.SetButtonText("MB_SELL");
        dialog.SetButtonSound(ButtonSfx.PURCHASE);
        dialog.ShowPrice(true);
        dialog.Price?.Prepare(price, gain: true);
        dialog.SetOk(() => ok(dialog.ButtonPoint));
        dialog.Show();
    }

    /// <param name="from">The point of the screen from which the money flies.</param>
    private void SellNow(InventoryItemBase item, Price price, Vector2 from)
    {
        DialogManager.Instance?.PopAllDialogs();
        RealtimeConnection.Send(new SellItem { transient_id = item.TemporaryID });
        EffectController.Instance?.Spawn(price.Type, from, (uint)price.Value);
        var gone = new RemoveInventory();
        gone.items.Add(new Item { transient_id = item.TemporaryID });
        OnRemoveInventory(gone);
        ZorthResources.Add(price.Type, price.Value, true, true);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.IAPDoneEvent);
    }
}
