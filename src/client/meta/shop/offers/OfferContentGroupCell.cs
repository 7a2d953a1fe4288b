/*
 * Draws one part of an offer and answers clicks on it. Prepare reduces the record to a picture and
 * an amount, where the first matching kind wins, adjusts the space for text, and then loads a
 * sprite or leaves an item to ShowItem. It keeps the resource or the item's icon, at most one of
 * them, and ShowInfo, ResourceClicked and SpawnGain work from these two fields. Before Prepare
 * both are null and those calls do nothing.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Record = Zorth.Data.OfferContentGroupCell;

namespace Zorth.Client.Meta.Shops;

/// <summary>A part of an offer: a resource, an item, places in the inventory, premium or experience.</summary>
public sealed class OfferContentGroupCell : Behaviour
{
    /// <summary>The space below the picture for a name or number, for items and for other pictures, and the space without one.</summary>
    private const float TextSpace = 74, PictureTextSpace = 60, Edge = 10;

    [Bound] private SceneObject m_tray = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Image m_picture = null!;
    [Bound] private SceneObject m_itemIconRoot = null!;
    [Bound] private Label m_amount = null!;
    private OfferBundleResource? m_resource;
    /// <summary>
    /// Stays null for ship skins and unknown items too, as they are drawn as a plain picture.
    /// </summary>
    private BaseItemIcon? m_icon;

    /// <param name="isLarge">Whether it is the large cell above the others, which has no frame.</param>
    public void Prepare(Record record, bool isLarge, bool showsName)
    {
        m_tray.Active = !isLarge;
        // A name in the data isn't enough: the form must have space for it, and the large cell
        // shows none.
        m_name.Object.Active = record.nameSpecified && showsName && !isLarge;
        m_name.TextID = record.name;
        // Removes the icon of an earlier call, which would otherwise show through behind a
        // resource's picture.
        m_itemIconRoot.DestroyChildren();
        (m_resource, m_icon) = (record.resource, null);
        (string? Picture, Func<string>? Amount) look = record switch
        {
            { resource: { } resource } => (null, () => PriceLabel.FormatCurrency((int)resource.amount, false)),
            { item: { } item } => (null, record.item_count > 1 ? () => "×" + record.item_count : null),
            { inventory_slotsSpecified: true } => ("shop/tabMarket", () => "+" + record.inventory_slots),
            { subscription: { } subscription } => ("models/captain", () => string.Format(null, Localization.Instance.Get("MI_PREMIUM_DAYS"), subscription.duration)),
            { xpSpecified: true } => ("models/captain", () => PriceLabel.FormatCurrency((int)record.xp, true)),
            _ => (null, null),
        };
        var (picture, amount) = look;
        m_amount.Object.Active = amount != null;
        m_amount.SetText(amount ?? (() => ""));
        // Reads back the two flags set above, so it has to follow them. A single item without a
        // name has no text and gets the small edge of 10; with a count of 3 it shows "×3" and
        // leaves 74.
        var hasText = m_name.Object.Active || m_amount.Object.Active;
        m_itemIconRoot.Rect.OffsetMin = m_itemIconRoot.Rect.OffsetMin with { Y = hasText ? TextSpace : Edge };
        m_picture.Object.Rect.OffsetMin = m_picture.Object.Rect.OffsetMin with { Y = hasText ? PictureTextSpace : Edge };
        // Off for items at this point; ShowItem turns it on again if it needs a plain picture.
        m_picture.Object.Active = record.resource != null || picture != null;
        if (record.resource is { } shown)
            m_picture.Sprite = ZorthResources.GetOfferIcon(shown.resource) ?? ZorthResources.GetLargeIcon(shown.resource) ?? ZorthResources.GetIcon(shown.resource);
        else if (record.item is { } thing)
            ShowItem(thing);
        else if (picture != null)
            m_picture.Sprite = SceneAssets.Get<Sprite>(picture);
    }

    private void ShowItem(OfferBundleItem thing)
    {
        // Skins get no item icon, so m_icon stays null and ShowInfo has nothing to open for them.
        if (BaseItemRow.GetRow<ShipSkinsRow>(thing.type_id) is { } skin)
        {
            m_picture.Object.Active = true;
            m_picture.Sprite = ItemIcon.LoadIcon(skin);
            return;
        }
        // An item with experience or perks is built in full, so that its icon can reflect them. If
        // that isn't possible, or there are none, the type alone decides.
        var icon = (thing.xp > 0 || thing.perks.Count > 0) && Owned(thing) is { } owned ? BaseItemIcon.Create(owned) : BaseItemIcon.Create(thing.type_id);
        if (icon == null)
        {
            // An item without an icon gets a visible placeholder, so the cell isn't blank.
            m_picture.Object.Active = true;
            m_picture.Sprite = SceneAssets.Get<Sprite>(AssetPaths.NotFound);
            return;
        }
        icon.OpenInfoFromClick(icon is BoxIcon { BoxData.GachaRevealFlow: true } ? ItemInfoDialog.Mode.GachaView : ItemInfoDialog.Mode.View);
        icon.DisableDragging();
        icon.ShowPictureOnly();
        icon.FillInto(m_itemIconRoot);
        m_icon = icon;
    }

    /// <summary>Opens information about the item or resource.</summary>
    public void ShowInfo()
    {
        // At most one of these two calls has an effect, since an icon is made only if there is no
        // resource.
        m_icon?.Click();
        ResourceClicked();
    }

    /// <summary>
    /// Makes a temporary item from the offer's data. Nothing is looked up in the player's
    /// inventory, in spite of the name.
    /// </summary>
    private static InventoryItemBase? Owned(OfferBundleItem thing)
    {
        var item = new Item { type = thing.type_id, xp = thing.xp };
        item.perks.AddRange(thing.perks);
        return InventoryItemBase.Create(item);
    }

    public void ResourceClicked()
    {
        if (m_resource is { } resource)
            ResourceInfoDialog.Create(resource.resource).Show();
    }

    public void SpawnGain()
    {
        // Only resources fly to a balance; for other contents this does nothing.
        if (m_resource is { } resource)
            EffectController.Instance?.Spawn(resource.resource, CanvasCameras.ToScreen(m_picture.Transform.Position, null), resource.amount);
    }
}
