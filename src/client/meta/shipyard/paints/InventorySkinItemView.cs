/*
 * Fills one entry of a list with a paint and passes its clicks to the area that holds it.
 * Initialize must run before the other members are used, since it sets both the area and the
 * paint. A click changes nothing in the entry itself, so a new state shows only after another
 * Initialize.
 */
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>One paint: its pot, its name, a look at it on the ship, and the brush.</summary>
public sealed class InventorySkinItemView : Behaviour
{
    private const uint Worn = 1;

    [Bound] private Image m_skinIcon = null!;
    [Bound] private Image m_ground = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private SceneObject m_buttonApplySkin = null!;
    [Bound] private SceneObject m_buttonRemoveSkin = null!;
    [Bound] private SceneObject m_skinEntryHighlight = null!;
    private InventorySkinsAreaView m_area = null!;
    private InventoryItem m_paint = null!;

    public bool IsSkinInUse => m_paint.PowerScore == Worn;

    public void Initialize(InventorySkinsAreaView area, InventoryItem paint, bool isPreviewed)
    {
        (m_area, m_paint) = (area, paint);
        var row = (ShipSkinsRow)paint.BaseData;
        Object.Name = row.IDText;
        m_name.SetTextAndArguments(row.Name);
        // A texture without a known colour counts as white, so the pot's sprite name and the
        // ground both get a value.
        var colour = ShipSkinHelperComponent.ColourOf(row.Texture) ?? "#FFFFFF";
        m_skinIcon.Sprite = Content.Load<Sprite>("models/paint-pot paint=" + colour);
        m_ground.Colour = Colour.Parse(colour);
        // The two buttons exclude each other: a PowerScore of 1 shows the one to remove, another
        // value the one to apply.
        m_buttonApplySkin.Active = !IsSkinInUse;
        m_buttonRemoveSkin.Active = IsSkinInUse;
        m_skinEntryHighlight.Active = isPreviewed;
    }

    public void ApplyClicked() => m_area.Paint(m_paint, false);

    public void RemoveClicked() => m_area.Paint(m_paint, true);

    public void PreviewClicked() => m_area.Preview(m_paint);
}
