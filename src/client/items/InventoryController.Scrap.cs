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

// Things that are combined, scrapped, traded or sold. The server decides what comes of them; the dialogs wait for its answer.
public sealed partial class InventoryController
{
    /// <summary>Raised with what a stack of pieces has become; the message is empty if the server refused.</summary>
    public static readonly ZorthEvent<CombineStackResult> OnCombined = new();

    /// <summary>Raised with what a scrapped thing has yielded; the message is empty if the server refused.</summary>
    public static readonly ZorthEvent<SalvageItemResult> OnSalvaged = new();

    /// <summary>Pays for a stack of pieces to be combined and asks the server to do it.</summary>
    /// <param name="done">Called once the request is sent.</param>
    public void Combine(InventoryPiece piece, Action done) => ZorthResources.Spend(() =>
    {
        RealtimeConnection.Send(new CombineStack { transient_id = piece.TemporaryID });
        done();
    }, null, [.. piece.PieceData.Prices]);

    public void Salvage(InventoryItemBase item) => RealtimeConnection.Send(new SalvageItem { transient_id = item.TemporaryID });

    /// <summary>Trades an obsolete item for another one.</summary>
    public void Transmute(InventoryItem item, ItemRow target)
    {
        RealtimeConnection.Send(new TransmuteItem { transient_id = item.TemporaryID, transmute_target_type = target.ID });
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.IAPDoneEvent);
    }

    /// <summary>Asks the player and sells a thing. Asks again if the store is full and the money would be lost.</summary>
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

    /// <param name="from">The screen point from which the money flies to its counter.</param>
    private void SellNow(InventoryItemBase item, Price price, Vector2 from)
    {
        DialogManager.Instance?.PopAllDialogs();
        RealtimeConnection.Send(new SellItem { transient_id = item.TemporaryID });
        EffectController.Instance?.Spawn(price.Type, from, (uint)price.Value);
        var removed = new RemoveInventory();
        removed.items.Add(new Item { transient_id = item.TemporaryID });
        OnRemoveInventory(removed);
        ZorthResources.Add(price.Type, price.Value, cap: true, allowOverflow: true);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.IAPDoneEvent);
    }
}
