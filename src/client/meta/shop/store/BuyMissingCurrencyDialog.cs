/*
 * Asks for a confirmation before a purchase, paid either with a resource or with real money. The
 * private Create sets what both kinds share and shows one of the two price labels, and its callers
 * then fill in the goods and the price. Ask shows the dialog itself, while the public overloads
 * return it for the caller to show. OkClicked then runs the stored handler.
 */
using Orvex;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows what the player is going to buy and its price, and asks for a confirmation.</summary>
public sealed class BuyMissingCurrencyDialog : Dialog
{
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_header = null!;
    [Bound] private PriceLabel m_productPriceLabel = null!;
    [Bound] private PriceLabel m_currenyPriceLable = null!;
    [Bound] private Label m_money = null!;
    private Action? m_okHandler;

    /// <summary>
    /// The flag isForMoney chooses the price label: m_money for a text from the store,
    /// m_currenyPriceLable for a price in a resource. The caller must fill the one that is active.
    /// </summary>
    private static BuyMissingCurrencyDialog Create(Action? okHandler, string titleTextID, string headerTextID, bool isForMoney)
    {
        var dialog = GetInstance<BuyMissingCurrencyDialog>(DialogAssets.Require(nameof(BuyMissingCurrencyDialog)));
        dialog.m_okHandler = okHandler;
        dialog.m_title.TextID = titleTextID;
        dialog.m_header.TextID = headerTextID;
        dialog.m_money.Object.Active = isForMoney;
        dialog.m_currenyPriceLable.Object.Active = !isForMoney;
        return dialog;
    }

    [Door("purchase")]
    private static void Ask(PlannedPurchase purchase)
    {
        var dialog = Create(purchase.Buy, purchase.Title, "MI_ARE_YOU_SURE", false);
        dialog.m_productPriceLabel.Prepare(purchase.Goods, overrideColor: true);
        dialog.m_currenyPriceLable.Prepare(purchase.Cost, overrideColor: true);
        UIUtils.TogglePSANotice(dialog.Object, purchase.Cost.Type, false);
        dialog.Show();
    }

    /// <summary>For a product of the store.</summary>
    public static BuyMissingCurrencyDialog Create(Action? okHandler, Price goods, Billing.Product product, string titleTextID)
    {
        var dialog = Create(okHandler, titleTextID, "MI_ARE_YOU_SURE", true);
        dialog.m_productPriceLabel.Prepare(goods, overrideColor: true);
        dialog.m_money.SetText(() => product.GetPrice().LocalizedPrice);
        UIUtils.TogglePSANotice(dialog.Object, goods.Type, true);
        return dialog;
    }

    /// <summary>For a product of the store.</summary>
    /// <param name="priceLabel">A label that shows what the product contains.</param>
    public static BuyMissingCurrencyDialog Create(Action? okHandler, PriceLabel priceLabel, Billing.Product product, string? titleTextID = null, bool hasdoubleValue = false)
    {
        var dialog = Create(okHandler, titleTextID ?? "MT_IAP_PEARLS", "MI_ARE_YOU_SURE", true);
        dialog.m_productPriceLabel.Prepare(priceLabel, hasdoubleValue);
        dialog.m_money.SetText(() => product.GetPrice().LocalizedPrice);
        // The label may have no cost yet, and then the notice gets the resource type with the
        // value 0.
        UIUtils.TogglePSANotice(dialog.Object, priceLabel.Cost?.Type ?? 0, true);
        return dialog;
    }

    public void OkClicked()
    {
        // Closed before the handler runs, because a purchase can open a notice of its own, which
        // must not be the dialog that Pop meets.
        Pop();
        m_okHandler?.Invoke();
    }
}
