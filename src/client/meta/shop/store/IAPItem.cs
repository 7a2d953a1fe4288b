/*
 * Shows one product for real money, with its content and price, and lets a sale product take its
 * place. Prepare hands the products to the base class, and Refresh then reads Row and OnSale from
 * there, so it must run after each change to them.
 */
using System.Globalization;
using Orvex;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>A pack of pearls, or premium for some time, which is sold for real money.</summary>
public sealed class IAPItem : IAPPlacement
{
    [Bound] private PriceLabel? m_content;
    [Bound] private Label m_price = null!;
    [Bound] private TextLocalizer? m_forDays;
    [Bound] private SceneObject? m_doubleValueLabel;
    [Bound] private SceneObject? m_unlimitedDoubleValueLabel;

    protected override PriceLabel? Content => m_content;

    public void Prepare(IAPRow? row, Billing.Product? product, Billing.Product? saleProduct, IAPShopDialog dialog)
    {
        Object.Active = row != null && product != null;
        SetProducts(row, product, saleProduct, dialog);
        Refresh();
    }

    /// <summary>Shows the content and price of the product that is sold now. During a sale it is another one.</summary>
    private void Refresh()
    {
        // Without a row or a product the labels keep their old values, and Prepare has hidden the
        // item.
        if (Row is not { } row || OnSale is not { } product)
            return;
        if (row.Duration is { } days)
        {
            // The pearls of premium come from the configuration, not from the product's bundle.
            m_content?.Prepare(StaticData.GetConfigInt("SUBSCRIPTION_PEARLS"), ResourceType.Type.HC, overrideColor: true);
            m_forDays?.SetTextAndArguments("MI_PREMIUM_DAYS", days);
        }
        else if (IAPController.ContentOf(StaticData.IAPs.Single(sold => sold.ID == uint.Parse(product.GetVirtualProductName(), CultureInfo.InvariantCulture))) is { } content)
        {
            // This is the content of the product on sale now, which can differ from that of Row.
            m_content?.Prepare(content, overrideColor: true);
        }
        m_price.SetText(() => product.GetPrice().LocalizedPrice);
    }

    public void SetDoubleValueLabelVisible(bool visible) => m_doubleValueLabel?.Active = visible;

    public void SetUnlimitedDoubleValueLabelVisible(bool visible)
    {
        // Without a sale product the label stays hidden, even if true is passed.
        m_unlimitedDoubleValueLabel?.Active = visible && HasSaleProduct;
        Refresh();
    }

    protected override bool HasDoubleValue() => m_doubleValueLabel is { ActiveInScene: true };

    /// <summary>
    /// The price is read from the label each time, so the dialog shows the same text. A duration of
    /// 7 days is priced per week, any other per month.
    /// </summary>
    public void ShowBuySubscriptionDialog() => BuySubscriptionDialog.Create(this, () => m_price.Text, Row?.Duration == 7 ? "MI_VIP_PER_WEEK" : "MI_VIP_PER_MONTH").Show();
}
