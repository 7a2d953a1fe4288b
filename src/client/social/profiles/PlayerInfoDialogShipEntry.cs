using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;

namespace Zorth.Client.Social.Profiles;

/// <summary>One ship of a captain's card, with the slots below it.</summary>
public sealed class PlayerInfoDialogShipEntry : Behaviour
{
    private const int Slots = 8;

    /// <summary>A neighbour lies so much nearer than its page.</summary>
    private const float Peep = 380;

    [Bound] private ShipIcon m_shipIcon = null!;
    [Bound] private SceneObject m_itemRoot = null!;
    [Bound] private SceneObject m_emptySlot = null!;
    [Bound] private Label m_powerScore = null!;
    [Bound] private ControlGroup m_details = null!;
    [Bound] private RectTransform m_afloat = null!;

    /// <param name="items">The ship and then what is fitted to it.</param>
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

    /// <summary>Neighbours that peep in show their ships only.</summary>
    /// <param name="pages">How far it is from the middle, to the right.</param>
    public void Show(float pages)
    {
        m_details.Opacity = Math.Clamp(1 - 2 * Math.Abs(pages), 0, 1);
        m_afloat.AnchoredPosition = m_afloat.AnchoredPosition with { X = -Peep * Math.Clamp(pages, -1, 1) };
    }
}
