/*
 * Turns one entry of an event's key rewards into a card with icon, amount and price, and handles
 * its purchase. Prepare resolves the bundle id to an item and builds a deal whose action is Buy.
 * That deal is shared by the icon's information dialog and by the confirmation that OnClick opens
 * for resources, so both ways end in the same check of the player's keys.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Events;

/// <summary>A reward that the player can buy for an event's keys.</summary>
public sealed class EventKeyProgressionReward : Behaviour
{
    /// <summary>From this id on, a bundle id means an item: its id is what remains.</summary>
    private const uint FirstItem = 10_000_000;

    [Bound] private Image m_ground = null!;
    [Bound] private TextLocalizer m_label = null!;
    [Bound] private SceneObject m_iconRoot = null!;
    [Bound] private Label m_amount = null!;
    [Bound] private PriceLabel m_priceLabel = null!;
    private BaseItemIcon? m_itemIcon;
    private Deal? m_deal;

    public void Prepare(TimedEvent timedEvent, int index)
    {
        var keys = timedEvent.ClientData.progression_data!.key_progression;
        var reward = keys.rewards[index];
        m_priceLabel.Prepare(reward.key_req, keys.key_resource, overrideColor: true);
        m_iconRoot.DestroyChildren();
        m_itemIcon = null;
        // An id of 10,000,042 gives item 42. A smaller one is looked up among the bundles and
        // counts only if its bundle holds exactly one item.
        var row = Find(reward.bundle_id);
        // Without an item or icon the card keeps its price but gets no new label or amount. As
        // m_itemIcon stays null, a click on it does nothing.
        if (row == null || BaseItemIcon.Create(row.ID) is not { } icon)
        {
            Log.Error($"Invalid bundle id {reward.bundle_id} for event {timedEvent.EventID}");
            return;
        }
        m_itemIcon = icon;
        m_label.SetTextAndArguments(string.IsNullOrEmpty(reward.label) ? row.Name : reward.label);
        // Only a resource stack has an amount, taken from the first description of its content.
        // For other items the count is null, which gives an empty text.
        var count = row is ItemBoxRow { IsResourceStack: true } stack && BoxUIDescriptionRow.GetDescriptions(stack.ContentDescription) is [var content, ..] ? content.Count : null;
        m_amount.Text = $"{count}";
        m_ground.Sprite = SceneAssets.Get<Sprite>(row.Rarity >= 4 ? "progress/keyCardEpic" : "progress/keyCard");
        icon.DisableDragging();
        icon.FillInto(m_iconRoot);
        // The action holds the event and the index, and Buy reads the reward from them when it is
        // invoked.
        m_deal = new Deal(new Price(keys.key_resource, (int)reward.key_req), () => Buy(timedEvent, index), DescriptionId: "MI_BATTLE_COINS_FLUFF");
        icon.OpenInfoFromClick(ItemInfoDialog.Mode.Buy, new ItemInfoParams { Deal = m_deal });
    }

    private static void Buy(TimedEvent timedEvent, int index)
    {
        var data = timedEvent.ClientData;
        var keys = data.progression_data!.key_progression;
        // Checked at the time of purchase because the balance may have changed since Prepare. With
        // too few keys the shop opens and nothing is bought.
        if (ZorthResources.Get(keys.key_resource) < keys.rewards[index].key_req)
        {
            EventShopDialog.Create(timedEvent, data.spending_data?.key_spending != null).Show();
            return;
        }
        // Remembered before the purchase, so that the callback closes the dialog it was started
        // from and not one opened in the meantime.
        var seller = DialogManager.Instance?.TopMostDialog;
        EventController.BuyEventKeyReward(timedEvent, index, () => seller?.Pop());
    }

    /// <summary>The item that a bundle id stands for; null if there isn't exactly one.</summary>
    public static BaseItemRow? Find(uint bundle) => bundle >= FirstItem ? BaseItemRow.GetRow<BaseItemRow>(bundle - FirstItem)
        : StaticData.Bundles.FirstOrDefault(row => row.ID == bundle) is { Items: [var only] } ? BaseItemRow.GetRow<BaseItemRow>(only) : null;

    public void OnClick()
    {
        // Other items leave the click to their icon, which opens the information dialog set up in
        // Prepare.
        if (m_itemIcon is not { BaseItemData: ItemBoxRow { IsResourceStack: true } row })
        {
            m_itemIcon?.Click();
            return;
        }
        // A resource has no dialog of its own.
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle(row.Name);
        dialog.SetText(row.Description);
        dialog.SetButtonText("MB_BUY");
        dialog.ShowPrice(true);
        dialog.Price?.Prepare(m_deal!.Price, overrideColor: true);
        dialog.SetOk(() => m_deal?.Take?.Invoke());
        dialog.Show();
    }
}
