using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;

namespace Zorth.Client.Social.Profiles;

/// <summary>A page for one ship on a player's profile, with its fitted items.</summary>
public sealed class PlayerInfoDialogShipEntry : Behaviour
{
    private const int Slots = 8;

    /// <summary>How far ships on the neighbouring pages are moved towards the middle, so that they can be seen at the edges.</summary>
    private const float NeighbourOffset = 380;

    [Bound] private ShipIcon m_shipIcon = null!;
    [Bound] private SceneObject m_itemRoot = null!;
    [Bound] private SceneObject m_emptySlot = null!;
    [Bound] private Label m_powerScore = null!;
    [Bound] private ControlGroup m_details = null!;
    [Bound] private RectTransform m_afloat = null!;

    /// <param name="items">The ship, followed by the items that are fitted to it.</param>
    public void Prepare(IReadOnlyList<Item> items)
    {
        m_shipIcon.Prepare(items[0].type, InventoryShip.CalcLevel(items[0].xp));
        m_powerScore.Text = StringUtils.ToStringWithThousandSeparators(items[0].power_score);
        m_emptySlot.Active = false;
        foreach (var item in items.Skip(1))
        {
            if (InventoryItemBase.Create(item) is not InventoryItem fitted)
                continue;
            var icon = ItemIcon.Create(fitted);
            icon.DisableDragging();
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
            icon.Object.SetParent(m_itemRoot);
        }
        for (var empty = items.Count; empty <= Slots; empty++)
            m_emptySlot.Copy(m_itemRoot, "Empty").Active = true;
    }

    /// <summary>Places the ship and shows its details only near the middle.</summary>
    /// <param name="pages">The page's distance from the middle, in pages; positive to the right.</param>
    public void Show(float pages)
    {
        m_details.Opacity = Math.Clamp(1 - 2 * Math.Abs(pages), 0, 1);
        m_afloat.AnchoredPosition = m_afloat.AnchoredPosition with { X = -NeighbourOffset * Math.Clamp(pages, -1, 1) };
    }
}
