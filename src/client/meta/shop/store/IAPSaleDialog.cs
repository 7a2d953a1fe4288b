/*
 * Takes a sale in Create, counts down to its expiration frame and closes itself at zero. Seen
 * records the sale through IAPSaleController, which then does not queue the dialog for it again,
 * and the button leads to the page for pearls.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Shops;

/// <summary>Announces a sale of pearls.</summary>
public sealed class IAPSaleDialog : Dialog
{
    [Bound] private CountdownTimer m_countdownTimer = null!;
    private IAPSale? m_sale;

    public static IAPSaleDialog Create(IAPSale sale)
    {
        var dialog = GetInstance<IAPSaleDialog>(DialogAssets.Require(nameof(IAPSaleDialog)));
        dialog.m_sale = sale;
        dialog.m_countdownTimer.TargetFrame = sale.expiration_frame;
        return dialog;
    }

    protected override void OnEnable() => this.Listen(m_countdownTimer.OnReachedZero, Close);

    public override void Seen()
    {
        if (m_sale != null)
            IAPSaleController.MarkSeen(m_sale);
    }

    public void OkClicked() => IAPShopDialog.OpenPearls("IAPSale");
}
