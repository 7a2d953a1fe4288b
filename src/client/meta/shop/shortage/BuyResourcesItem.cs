/*
 * Keeps one pack in the shop up to date and sells it. Prepare runs on enabling and on Resources
 * messages, and works out from the pack's row, the balance and the captain's level how much is
 * sold and for what price. The labels m_amount and m_cost hold that result, and OnClick and
 * Confirm read it back from them. OnClick opens BuyMissingResourcesDialog, whose button calls
 * Confirm once there are enough pearls.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Sells gold or sugar for pearls, as much as fills a share of the player's limit.</summary>
public sealed class BuyResourcesItem : Behaviour
{
    private const float FullOpacity = 0.75f;

    [Bound] private uint m_id;
    [Bound] private Label m_discount = null!;
    [Bound] private PriceLabel m_amount = null!;
    [Bound] private PriceLabel m_cost = null!;
    [Bound] private SceneObject m_notAvailable = null!;
    [Bound] private TextLocalizer m_fillPercentage = null!;
    [Bound] private SceneObject m_button = null!;
    [Bound] private ControlGroup m_canvasGroup = null!;

    protected override void OnEnable()
    {
        this.Listen<Resources>(_ => Prepare());
        Prepare();
    }

    /// <param name="forceDisabled">Whether to disable the button, until the server has sent the balances after a purchase.</param>
    public void Prepare(bool forceDisabled = false)
    {
        // An id without a row hides the item, and two rows with the same id make SingleOrDefault
        // throw.
        var pack = StaticData.CurrencyPacks.SingleOrDefault(row => row.ID == m_id);
        Object.Active = pack != null;
        if (pack == null)
            return;
        m_discount.Object.Parent!.Active = pack.Discount != 0;
        m_discount.SetText(() => "−" + pack.Discount.ToString("0%", StringUtils.Culture));
        // The cast drops what is left of a percent, so a fraction of 0.5 gives 50.
        m_fillPercentage.SetTextAndArguments("MI_FILLS_STORE", (int)(pack.FillFraction * 100));
        var (amount, fits) = StorePack.Of(pack, ZorthResources.Get(pack.Currency), (int)Captain.Level);
        m_amount.Prepare(new Price(pack.Currency, amount), gain: true, overrideColor: true, showIconWhenZero: true);
        m_cost.Prepare(StorePack.PriceOf(pack, amount), overrideColor: true, showIconWhenZero: true);
        m_notAvailable.Active = !fits;
        m_amount.Object.Active = m_cost.Object.Active = fits;
        m_button.Active = fits && !forceDisabled;
        UIUtils.SetInteractable(m_canvasGroup, fits);
        // Not too pale, so that the text with the reason can be read.
        m_canvasGroup.Opacity = fits ? 1 : FullOpacity;
    }

    public void OnClick()
    {
        if (m_amount.Cost is { } amount && StaticData.CurrencyPacks.SingleOrDefault(row => row.ID == m_id) is { } pack)
            BuyMissingResourcesDialog.Create(Confirm, false, pack.Discount, [amount]).Show();
    }

    private void Confirm()
    {
        if (m_cost.Cost is not { } cost || m_amount.Cost is not { } amount)
            return;
        ZorthResources.Spend(() =>
        {
            ZorthResources.Add(amount.Type, amount.Value, true, true);
            // Comes after Add, so that the labels count the new balance. The button stays off
            // until the next Resources message calls Prepare without the flag. The effect below
            // still gets the amount bought, which was read into a local before.
            Prepare(true);
            EffectController.Instance?.Spawn(amount.Type, CanvasCameras.ToScreen(Transform.Position, null), (uint)amount.Value);
            ShopController.BuyPack(m_id);
        }, null, cost);
    }
}
