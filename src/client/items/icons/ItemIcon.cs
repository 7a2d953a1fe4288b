/*
 * Draws an item in two layers: first what its row determines, then the level and perks of an owned
 * one. Prepare with a row sets the pictures and clears the second layer; Prepare with an item adds
 * that layer and must come after it. Create and Refresh keep to this order, and so must callers
 * that use the overloads directly.
 */
using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The icon of a weapon or passive item. The background's colour shows its kind, the border its rarity.</summary>
public sealed class ItemIcon : BaseItemIcon
{
    /// <summary>
    /// Colour of the level number once the item is at its maximum level; below that it is white.
    /// </summary>
    private static readonly Colour s_fullLevel = new(1, 235 / 255f, 4 / 255f);

    [Bound] private Image m_background = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Image m_border = null!;
    [Bound] private Image m_tier = null!;
    [Bound] private Image m_levelBG = null!;
    [Bound] private Label m_level = null!;
    [Bound] private SceneObject m_perks = null!;
    [Bound] private Image m_upgradeArrow = null!;
    [Bound] private SceneObject m_glow = null!;

    /// <summary>
    /// The cast holds because this class only ever sets the row from an ItemRow. Null until the
    /// icon is first prepared.
    /// </summary>
    public ItemRow ItemData => (ItemRow)BaseItemData;

    public List<uint>? Perks { get; private set; }

    public static ItemIcon Create(InventoryItem item)
    {
        var icon = Create(item.ItemData);
        icon.Prepare(item, true);
        return icon;
    }

    public static ItemIcon Create(ItemRow row)
    {
        var icon = FromTemplate<ItemIcon>();
        icon.Prepare(row);
        return icon;
    }

    /// <summary>
    /// Hides the base class's method of the same signature, which accepts ids of several kinds.
    /// Here the id must belong to an ItemRow.
    /// </summary>
    public static new ItemIcon Create(uint id) => Create(BaseItemRow.GetRow<ItemRow>(id)!);

    public void Prepare(ItemRow row)
    {
        SetRow(row);
        var kind = SlotTypeRow.Get(row.SlotCategory);
        // A slot category without a row switches the background off; the white set next is then
        // not seen.
        m_background.Enabled = kind != null;
        m_background.Colour = kind?.ItemBackgroundColour ?? Colour.White;
        m_icon.Sprite = LoadIcon(row);
        m_border.Sprite = LoadBorder(row);
        // Rarities 4 and above glow, in their rarity's colour.
        m_glow.Active = row.Rarity >= 4;
        if (m_glow.Get<Image>() is { } glow)
            glow.Colour = ZorthColors.Rarity(row.Rarity);
        // The first stage carries no tier badge; it starts at evolution 2.
        m_tier.Object.Active = row.Evolution > 1;
        m_tier.Sprite = row.Evolution > 1 ? LoadEvolution(row) : null;
        m_levelBG.Object.Active = false;
        // AddPerks only appends, so preparing an owned item again without this step would stack
        // new perk icons on the old ones.
        m_perks.DestroyChildren();
    }

    public void Prepare(uint id) => Prepare(BaseItemRow.GetRow<ItemRow>(id)!);

    /// <summary>Shows what only an item of the player's has: its level and perks. The icon must have been prepared with the item's row before.</summary>
    public void Prepare(InventoryItem item, bool showPerks)
    {
        Item = item;
        m_levelBG.Object.Active = true;
        m_levelBG.Sprite = LoadLevelBG(item.ItemData);
        m_level.Text = item.VisualLevel.ToString();
        m_level.Colour = item.IsMaxLevel ? s_fullLevel : Colour.White;
        // With false, neither the perk icons nor the Perks property are touched.
        if (showPerks)
            AddPerks(item.Perks);
    }

    /// <summary>
    /// Copies what another icon shows. An owned item needs both layers, a mere type only the first.
    /// </summary>
    public void Prepare(ItemIcon icon)
    {
        if (icon.Item is InventoryItem item)
        {
            Prepare(item.ItemData);
            Prepare(item, true);
        }
        else
        {
            Prepare(icon.ItemData);
        }
    }

    /// <summary>
    /// Passes the icon itself as the source, which redraws it with the item's present level and
    /// perks. The picture is loaded again too, so this undoes ShowAsUnknown.
    /// </summary>
    public override void Refresh() => Prepare(this);

    public void AddPerks(List<uint>? perks)
    {
        Perks = perks;
        // Null counts as no perks. The corners suffice for four: a fifth, at index 4, would land
        // on the upper right one like index 2.
        for (var i = 0; i < (perks?.Count ?? 0); i++)
        {
            var icon = PerkIcon.Create(perks![i]);
            icon.DisableDragging();
            icon.Object.SetParent(m_perks);
            // The perks go into the corners, clockwise from the lower left one.
            var centre = new Vector2(i < 2 ? 0.1484375f : 0.8515625f, i is 0 or 3 ? 0.1484375f : 0.8515625f);
            // The anchors reach 0.17578125 to each side of the centre, so the first perk spans
            // about -0.027 to 0.324 of the icon's width and juts slightly over the edge. Zero
            // offsets make the size follow the anchors alone, so perks scale with the icon.
            var rect = icon.Object.Rect;
            (rect.AnchorMin, rect.AnchorMax) = (centre - new Vector2(0.17578125f), centre + new Vector2(0.17578125f));
            (rect.OffsetMin, rect.OffsetMax) = (Vector2.Zero, Vector2.Zero);
        }
    }

    /// <summary>Replaces the picture by that of an unknown item.</summary>
    public void ShowAsUnknown() => m_icon.Sprite = Content.Load<Sprite>("items/item_undefined");

    public void ShowUpgradeArrow(bool show) => m_upgradeArrow.Object.Active = show;

    /// <summary>
    /// The dialog is opened at the click, so it gets the icon in its state at that moment.
    /// </summary>
    public override void OpenInfoFromClick(ItemInfoDialog.Mode mode, ItemInfoParams? parameters = null) => SetClickAction(() => ItemInfoDialog.Open(this, mode, parameters));

    public static Sprite? LoadIcon(ItemRow row) => SceneAssets.GetOrDefault<Sprite>(row.Icon);

    public static Sprite? LoadBorder(ItemRow row) => SceneAssets.Get<Sprite>("items/item_border_" + row.Rarity);

    /// <summary>
    /// The number ends the asset's name, as in items/item_tier_2. Prepare asks for it only above
    /// evolution 1, whereas border and level background are looked up for whatever rarity the row
    /// has.
    /// </summary>
    public static Sprite? LoadEvolution(ItemRow row) => SceneAssets.Get<Sprite>("items/item_tier_" + row.Evolution);

    public static Sprite? LoadLevelBG(ItemRow row) => SceneAssets.Get<Sprite>("items/item_level_bg_" + row.Rarity);
}
