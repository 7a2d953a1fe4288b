/*
 * Shows one pack and sells it. Prepare has to set the ID and the content before the pack can be
 * used; afterwards events of the store run Refresh, which switches between the price and a
 * spinner. A click buys directly, or through a dialog where the payment services act applies. When
 * the purchase succeeds, OnBought spawns the effect and closes the dialog around the pack.
 */
using Orvex;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>A pack of a ship's pieces, with its price.</summary>
public sealed class ShipPieceShopPurchasable : Behaviour
{
    [Bound] private SceneObject m_icon = null!;
    [Bound] private PriceLabel m_content = null!;
    [Bound] private Graphic m_glow = null!;
    [Bound] private Label m_realMoneyPrice = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private ControlGroup m_buyButton = null!;
    private uint m_iapId;

    public void Prepare(uint IAPID, Colour glowColour)
    {
        m_iapId = IAPID;
        // Throws unless exactly one row has this ID, and the next line needs that row to have
        // content.
        var row = StaticData.IAPs.Single(row => row.ID == IAPID);
        m_content.Prepare(IAPController.ContentOf(row)!.Value, overrideColor: true, largeIcon: true);
        // Only the hue comes from the caller; the glow keeps its own transparency.
        m_glow.Colour = glowColour with { A = m_glow.Colour.A };
        Refresh();
    }

    protected override void OnEnable()
    {
        this.Listen(IAPController.OnStateChanged, _ => Refresh());
        this.Listen(IAPController.OnPurchaseStatusChanged, _ => Refresh());
        this.Listen(IAPController.OnProductPurchaseSucceeded, OnBought);
    }

    private Billing.Product? Product
    {
        get
        {
            var product = IAPController.Instance?.GetProduct(m_iapId);
            if (product == null)
                Log.Error($"Product for IAP ID {m_iapId} not found!");
            return product;
        }
    }

    private void Refresh()
    {
        var isEnabled = IAPController.CanBuy;
        // The product is read only while buying is possible, because its getter logs an error if
        // there is none.
        if (isEnabled)
        {
            if (Product is not { } product)
                return;
            m_realMoneyPrice.SetText(() => product.GetPrice().LocalizedPrice);
        }
        UIUtils.SetInteractable(m_buyButton, isEnabled);
        m_realMoneyPrice.Object.Active = isEnabled;
        m_loadingSpinner.Active = !isEnabled;
    }

    public void BuyClicked()
    {
        if (Product is not { } product)
            return;
        if (PaymentServices.IsPaymentServicesActApplicable)
            BuyMissingCurrencyDialog.Create(() => IAPController.Instance?.Buy(product), m_content, product, "MI_SHIP_PIECES").Show();
        else
            IAPController.Instance?.Buy(product);
    }

    private void OnBought(string productName)
    {
        // The event can concern another product, so each pack compares the name with its own.
        // Otherwise one purchase would set off the effect of all packs in the dialog.
        if (Product?.GetVirtualProductName() != productName || m_content.Cost is not { } content)
            return;
        EffectController.Instance?.Spawn(content.Type, CanvasCameras.ToScreen(m_icon.Transform.Position, null), (uint)content.Value);
        GetInParents<Dialog>()?.Close();
    }
}
