/*
 * Shows a skin's icon and price with the payment notice, and runs the caller's handler on OK.
 * OkClicked doesn't close the dialog, so the handler given to Create has to do that before it goes
 * on with the purchase.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Asks before a skin is bought, if the law on payment services applies.</summary>
public sealed class BuySkinDialog : Dialog
{
    [Bound] private Image m_skinIcon = null!;
    [Bound] private PriceLabel m_priceLabel = null!;
    private Action? m_okHandler;

    public static BuySkinDialog Create(Action okHandler, Price price, Sprite? skin)
    {
        var dialog = GetInstance<BuySkinDialog>(DialogAssets.Require(nameof(BuySkinDialog)));
        dialog.m_okHandler = okHandler;
        dialog.m_skinIcon.Sprite = skin;
        dialog.m_priceLabel.Prepare(price, overrideColor: true);
        UIUtils.TogglePSANotice(dialog.Object, price.Type, false);
        return dialog;
    }

    public void OkClicked() => m_okHandler?.Invoke();
}
