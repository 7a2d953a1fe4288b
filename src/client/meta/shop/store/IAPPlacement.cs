using Orvex;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Base of the places in the shop that sell a product for real money. During a sale they can sell another one instead.</summary>
public abstract class IAPPlacement : Behaviour
{
    private IAPShopDialog m_dialog = null!;
    private Billing.Product? m_product;
    private Billing.Product? m_saleProduct;

    public IAPRow? Row { get; private set; }

    protected bool HasSaleProduct => m_saleProduct != null;

    /// <summary>The product that a click buys now.</summary>
    protected Billing.Product? OnSale => IAPSaleController.IAPSale != null && m_saleProduct != null ? m_saleProduct : m_product;

    protected void SetProducts(IAPRow? row, Billing.Product? product, Billing.Product? saleProduct, IAPShopDialog dialog) =>
        (Row, m_product, m_saleProduct, m_dialog) = (row, product, saleProduct, dialog);

    /// <summary>The label that shows what the product contains.</summary>
    protected abstract PriceLabel? Content { get; }

    /// <summary>Whether the product contains twice as much now, because it is the first purchase.</summary>
    protected abstract bool HasDoubleValue();

    public void Buy()
    {
        if (OnSale is not { } product)
            return;
        if (PaymentServices.IsPaymentServicesActApplicable && Content is { } content)
            BuyMissingCurrencyDialog.Create(() => m_dialog.Buy(product), content, product, Row?.Duration == null ? null : "MT_PREMIUM", HasDoubleValue()).Show();
        else
            m_dialog.Buy(product);
    }
}
