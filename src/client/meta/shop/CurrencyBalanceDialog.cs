/*
 * Builds a dialog that shows the free, paid and total amount of one currency. Create names the
 * currency in four texts and reads the three amounts from ZorthResources at that moment; nothing
 * here updates them later, so a new balance needs another Create.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows how much of a currency was earned and how much was bought, which the law on payment services requires.</summary>
public sealed class CurrencyBalanceDialog : Dialog
{
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_freeText = null!;
    [Bound] private TextLocalizer m_paidText = null!;
    [Bound] private TextLocalizer m_totalText = null!;
    [Bound] private PriceLabel m_free = null!;
    [Bound] private PriceLabel m_paid = null!;
    [Bound] private PriceLabel m_total = null!;

    /// <summary>
    /// HC gets its own name and any other type is called MI_SHIP_PIECES, so a caller with a
    /// different currency must use Create with a fitting text.
    /// </summary>
    [Door("currency-balance")]
    private static void Open(ResourceType.Type type) => Create(type == ResourceType.Type.HC ? "MT_IAP_PEARLS" : "MI_SHIP_PIECES", type).Show();

    /// <param name="titleTextID">The text that names the currency.</param>
    public static CurrencyBalanceDialog Create(string titleTextID, ResourceType.Type type)
    {
        var dialog = GetInstance<CurrencyBalanceDialog>(DialogAssets.Require(nameof(CurrencyBalanceDialog)));
        var name = new LocalizedText(titleTextID);
        dialog.m_title.SetTextAndArguments("MT_CURRENCY_BALANCE", name);
        dialog.m_freeText.SetTextAndArguments("MT_FREE_CURRENCY", name);
        dialog.m_paidText.SetTextAndArguments("MT_PAID_CURRENCY", name);
        dialog.m_totalText.SetTextAndArguments("MT_TOTAL_CURRENCY", name);
        dialog.m_free.Prepare(ZorthResources.GetFreeAmount(type), type);
        dialog.m_paid.Prepare(ZorthResources.GetPaidAmount(type), type);
        // The total is asked for on its own, not added up from the two labels above.
        dialog.m_total.Prepare(ZorthResources.Get(type), type);
        return dialog;
    }
}
