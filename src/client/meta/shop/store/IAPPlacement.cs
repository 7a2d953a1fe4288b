using Orvex;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>A place of the shop that sells a product for money, and another one during a sale.</summary>
public abstract class IAPPlacement : Behaviour
{
    private IAPShopDialog m_dialog = null!;
    private Billing.Product? m_product;
    private Billing.Product? m_saleProduct;

    public IAPRow? Row { get; private set; }

    protected bool HasSaleProduct => m_saleProduct != null;

    /// <summary>What a click buys now.</summary>
    protected Billing.Product? OnSale => IAPSaleController.IAPSale != null && m_saleProduct != null ? m_saleProduct : m_product;

    protected void SetProducts(IAPRow? row, Billing.Product? product, Billing.Product? saleProduct, IAPShopDialog dialog) =>
        (Row, m_product, m_saleProduct, m_dialog) = (row, product, saleProduct, dialog);

    /// <summary>A label with what the buyer gets.</summary>
    protected abstract PriceLabel? Content { get; }

    /// <summary>The first purchase of it brings twice as much.</summary>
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
