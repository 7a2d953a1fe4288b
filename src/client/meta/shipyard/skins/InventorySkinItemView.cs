/*
 * Shows one owned skin as a row and forwards its clicks to InventorySkinsAreaView, which previews
 * or equips it. The area takes rows from a pool, so a row may have shown another skin before.
 * Initialize therefore sets each visible part anew, and must run before a click or IsSkinInUse
 * reads the skin.
 */
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>A row for a skin that the player owns, with buttons to preview, apply or remove it.</summary>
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
    private InventoryItem m_skin = null!;

    /// <summary>
    /// Read from the item at each call, but the buttons keep the state they got in Initialize until
    /// the area lists its skins again.
    /// </summary>
    public bool IsSkinInUse => m_skin.PowerScore == Worn;

    public void Initialize(InventorySkinsAreaView area, InventoryItem skin, bool isPreviewed)
    {
        (m_area, m_skin) = (area, skin);
        var row = (ShipSkinsRow)skin.BaseData;
        Object.Name = row.IDText;
        m_name.SetTextAndArguments(row.Name);
        var colour = ShipSkinHelperComponent.ColourOf(row.Texture) ?? "#FFFFFF";
        m_skinIcon.Sprite = Content.Load<Sprite>("models/paint-pot paint=" + colour);
        m_ground.Colour = Colour.Parse(colour);
        m_buttonApplySkin.Active = !IsSkinInUse;
        // Passing true to EquipSkin later means removal, so this button shows only on a skin in
        // use.
        m_buttonRemoveSkin.Active = IsSkinInUse;
        m_skinEntryHighlight.Active = isPreviewed;
    }

    public void ApplyClicked() => m_area.EquipSkin(m_skin, false);

    public void RemoveClicked() => m_area.EquipSkin(m_skin, true);

    public void PreviewClicked() => m_area.Preview(m_skin);
}
