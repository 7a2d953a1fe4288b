/*
 * Draws a perk from its table row and, if the player owns it, keeps the InventoryPerk in Item. The
 * Create methods copy the template and end in Prepare(PerkItemRow), which sets the row and all
 * sprites. Refresh runs the icon through Prepare again with itself as the source, so it redraws
 * either the owned perk or the bare row.
 */
using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The icon of a perk.</summary>
public sealed class PerkIcon : BaseItemIcon
{
    [Bound] private Image m_background = null!;
    [Bound] private Image m_customBackground = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private SceneObject m_highlight = null!;
    [Bound] private SceneObject m_checkmark = null!;

    public PerkItemRow PerkData => (PerkItemRow)BaseItemData;

    public static PerkIcon Create(InventoryPerk perk)
    {
        var icon = Create(perk.PerkData);
        icon.Item = perk;
        return icon;
    }

    public static PerkIcon Create(PerkItemRow row)
    {
        var icon = FromTemplate<PerkIcon>();
        icon.Prepare(row);
        return icon;
    }

    /// <summary>
    /// Hides the base method with the same parameter; an unknown id throws here instead of giving
    /// null.
    /// </summary>
    public static new PerkIcon Create(uint id) => Create(BaseItemRow.GetRow<PerkItemRow>(id) ?? throw new KeyNotFoundException($"There is no perk {id}"));

    public void Prepare(PerkItemRow row)
    {
        SetRow(row);
        m_background.Sprite = SceneAssets.Get<Sprite>("items/perk_border_" + row.Rarity);
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
        // Inside the ring, however large the icon is drawn.
        (m_icon.Rect.AnchorMin, m_icon.Rect.AnchorMax) = (new Vector2(0.24f), new Vector2(0.76f));
        // With no extra size the anchors alone decide: 0.76 - 0.24 leaves 0.52 of the parent's
        // width and height.
        m_icon.Rect.SizeDelta = Vector2.Zero;
        m_customBackground.Object.Active = !string.IsNullOrEmpty(row.Background);
        m_customBackground.Sprite = string.IsNullOrEmpty(row.Background) ? null : SceneAssets.Get<Sprite>(row.Background);
    }

    public void Prepare(InventoryPerk perk)
    {
        Prepare(perk.PerkData);
        Item = perk;
    }

    public void Prepare(PerkIcon icon)
    {
        if (icon.Item is InventoryPerk perk)
        {
            Prepare(perk);
            return;
        }
        Prepare(icon.PerkData);
        // An icon that showed an owned perk before must not keep it when it now copies a bare row.
        Item = null;
    }

    public override void Refresh() => Prepare(this);

    /// <summary>
    /// The dialog is created at the click, from what the icon holds then.
    /// </summary>
    public override void OpenInfoFromClick(ItemInfoDialog.Mode mode, ItemInfoParams? parameters = null) => SetClickAction(() => PerkInfoDialog.Create(this, mode, parameters).Show());

    /// <summary>Lets a click open the dialog of a perk that is fitted to an item and can be removed from it.</summary>
    public void OpenInfoFromClick(InventoryItem attachedTo, int slot) => SetClickAction(() => PerkInfoDialog.Create(this, attachedTo, slot).Show());

    public void ShowHighlight(bool show) => m_highlight.Active = show;

    public void ShowCheckmark(bool show) => m_checkmark.Active = show;
}
