/*
 * Fills one row for a skin and passes its clicks to the page. ShopSkinsTab reuses rows and calls
 * Initialize again with other skins, so whatever depends on the skin, its ownership or the preview
 * must be set both ways, on and off, each time. The row doesn't store whether it is previewed:
 * PreviewClicked changes that in the page, whose Refresh then calls Initialize.
 */
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>A row for a skin in the shop, with its price and a button to preview it.</summary>
public sealed class ShopSkinEntry : Behaviour
{
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Image m_skinIcon = null!;
    [Bound] private Image m_ground = null!;
    [Bound] private PriceLabel m_buyPriceLabel = null!;
    [Bound] private SceneObject m_buttonBuySkin = null!;
    [Bound] private SceneObject m_buttonPreviewSkin = null!;
    [Bound] private SceneObject m_isPreviewed = null!;
    [Bound] private SceneObject m_skinEntryHighlight = null!;
    [Bound] private SceneObject m_skinOwnedContainer = null!;
    private ShopSkinsTab m_page = null!;
    private ShipSkinsRow m_skin = null!;

    public void Initialize(ShopSkinsTab page, ShipSkinsRow skin, bool isPreviewed)
    {
        (m_page, m_skin) = (page, skin);
        Object.Name = skin.IDText;
        m_name.SetTextAndArguments(skin.Name);
        // One colour serves both the icon's path and the ground, so they match. White is used if
        // the texture has none.
        var colour = ShipSkinHelperComponent.ColourOf(skin.Texture) ?? "#FFFFFF";
        m_skinIcon.Sprite = Content.Load<Sprite>("models/paint-pot paint=" + colour);
        m_ground.Colour = Colour.Parse(colour);
        var isOwned = ShopController.Owns(skin.ID);
        m_skinOwnedContainer.Active = isOwned;
        m_buttonBuySkin.Active = !isOwned;
        m_buyPriceLabel.Prepare(skin.SkinPrice, overrideColor: true);
        m_skinEntryHighlight.Active = m_isPreviewed.Active = isPreviewed;
        m_buttonPreviewSkin.Active = !isPreviewed;
    }

    public void PreviewClicked() => m_page.Preview(m_skin);

    public void BuyClicked() => m_page.Buy(m_skin);
}
