/*
 * Fills the images of one icon from an item's row; Prepare can be called again to show another
 * item.
 */
using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>A small icon of an item, with the colours of its kind and its rarity.</summary>
public sealed class ItemIconHUD : Behaviour
{
    [Bound] private Image m_background = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Image m_border = null!;
    [Bound] private Image m_tier = null!;

    public void Prepare(uint id)
    {
        // The id must belong to an existing item, since the row is used without a check.
        var row = BaseItemRow.GetRow<ItemRow>(id)!;
        m_background.Colour = SlotTypeRow.Get(row.SlotCategory)?.ItemBackgroundColour ?? Colour.White;
        m_icon.Sprite = ItemIcon.LoadIcon(row);
        m_border.Sprite = ItemIcon.LoadBorder(row);
        // Set in both cases, so that an icon used again for a lower evolution hides its old tier.
        m_tier.Object.Active = row.Evolution >= 2;
        if (row.Evolution >= 2)
            m_tier.Sprite = ItemIcon.LoadEvolution(row);
    }
}
