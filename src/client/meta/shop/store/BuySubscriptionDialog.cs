using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows what premium contains and costs, with a button that buys it.</summary>
public sealed class BuySubscriptionDialog : Dialog
{
    [Bound] private TextLocalizer m_duration = null!;
    [Bound] private Label m_price = null!;
    private IAPItem m_item = null!;

    public static BuySubscriptionDialog Create(IAPItem item, Func<string> price, string durationTextID)
    {
        var dialog = GetInstance<BuySubscriptionDialog>(DialogAssets.Require(nameof(BuySubscriptionDialog)));
        dialog.m_item = item;
        dialog.m_price.SetText(price);
        dialog.m_duration.TextID = durationTextID;
        return dialog;
    }

    /// <summary>Closes the dialog first, since the purchase may open others.</summary>
    public void Buy()
    {
        Pop();
        m_item.Buy();
    }
}
