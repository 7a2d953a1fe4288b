using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>What premium gives and costs, before it is ordered.</summary>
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

    /// <summary>The order may open dialogs of its own, so this one goes first.</summary>
    public void Buy()
    {
        Pop();
        m_item.Buy();
    }
}
