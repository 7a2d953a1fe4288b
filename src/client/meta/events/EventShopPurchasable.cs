/*
 * Shows one pack and sells it in one of two ways, depending on whether it has an iap_id. A pack
 * with one is bought through the store, and its gain is animated when StoreFront.OnBought names
 * the product. A pack without one costs a game resource: Buy spends the price, reports the
 * purchase to EventController and adds the amount itself. ShowMoney keeps price, spinner and
 * button in step with the store and the player's resources, and Prepare has to run before a click
 * can be handled.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Events;

/// <summary>A pack of tickets or keys in an event's shop, with its price.</summary>
public sealed class EventShopPurchasable : Behaviour
{
    private const string Title = "MT_BUY_BATTLE_COINS";

    [Bound] private SceneObject m_iconRoot = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Image m_glow = null!;
    [Bound] private Label m_count = null!;
    [Bound] private PriceLabel m_price = null!;
    [Bound] private Label m_realMoneyPrice = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private Button m_buyButton = null!;
    private TimedEvent m_event = null!;
    private EventClientData.Purchasable? m_purchasable;
    private ResourceType.Type m_good;
    private bool m_closesDialog;

    public uint Amount { get; private set; }

    /// <summary>
    /// Valid only after Prepare, since it reads m_purchasable without a null check.
    /// </summary>
    private Rules.Tables.Price Price => new(m_purchasable!.cost_currency, (int)m_purchasable.cost);

    public void Prepare(TimedEvent timedEvent, EventClientData.Purchasable purchasable, ResourceType.Type good, bool closesDialog)
    {
        (m_event, m_purchasable, m_good, m_closesDialog) = (timedEvent, purchasable, good, closesDialog);
        UIUtils.SetSprite(m_icon, purchasable.icon);
        var glow = purchasable.glow_colour;
        // The colour is packed into 32 bits with the first component in the highest byte:
        // 0xFF8000FF gives 1, about 0.5, 0 and 1.
        m_glow.Colour = new Colour((glow >> 24) / 255f, (glow >> 16 & 255) / 255f, (glow >> 8 & 255) / 255f, (glow & 255) / 255f);
        m_iconRoot.Transform.LocalScale = new System.Numerics.Vector3(purchasable.icon_scaleSpecified ? purchasable.icon_scale : 1);
        // For a store product the amount comes from its bundle in the static data, and is 0 if the
        // product, its bundle or a resource in it isn't found.
        Amount = purchasable.iap_idSpecified ? AmountOf(purchasable.iap_id) : purchasable.ticket_amount;
        m_count.Text = StringUtils.ToStringWithThousandSeparators((ulong)Amount);
        m_price.Prepare(Price, overrideColor: true);
        ShowMoney();
    }

    public void ShowAsBest() => Require<Image>().Sprite = SceneAssets.Get<Sprite>("progress/shopBest");

    protected override void OnEnable()
    {
        this.Listen(StoreFront.OnChanged, ShowMoney);
        this.Listen(ZorthResources.OnChanged, type =>
        {
            // A change of the sold resource can make it full or not full, which decides whether
            // the button works.
            if (type == m_good && m_purchasable != null)
                ShowMoney();
        });
        this.Listen(StoreFront.OnBought, Bought);
    }

    /// <summary>The amount of the first resource that a product contains.</summary>
    private static uint AmountOf(uint product) => StaticData.IAPs.FirstOrDefault(row => row.ID == product) is { } row
        && StaticData.Bundles.FirstOrDefault(bundle => bundle.BundleID == row.BundleID) is { Resources: [var first, ..] } ? (uint)first.Value : 0;

    private void ShowMoney()
    {
        // The store can report a change before Prepare has set a pack, hence the null check.
        var isForMoney = m_purchasable?.iap_idSpecified == true;
        var money = isForMoney ? StoreFront.PriceOf(m_purchasable!.iap_id) : null;
        m_price.Object.Active = !isForMoney;
        m_realMoneyPrice.Object.Active = money != null;
        m_realMoneyPrice.SetText(() => isForMoney ? StoreFront.PriceOf(m_purchasable!.iap_id) : "");
        m_loadingSpinner.Active = isForMoney && money == null;
        // A store pack can't be bought until its price is known, and meanwhile the spinner shows.
        // A pack for a game resource is blocked while the player's stock of the good is full.
        m_buyButton.Interactable = isForMoney ? money != null : !ZorthResources.IsFull(m_good);
    }

    private void Bought(uint product)
    {
        // Each pack hears of every store purchase, so it has to compare the product with its own.
        if (m_purchasable is { iap_idSpecified: true } own && own.iap_id == product)
            AnimateGain();
    }

    /// <summary>Shows the bought pack flying to its balance.</summary>
    private void AnimateGain()
    {
        EffectController.Instance?.Spawn(m_good, CanvasCameras.ToScreen(m_icon.Object.Transform.Position, null), Amount);
        if (m_closesDialog)
            GetInParents<Dialog>()?.Pop();
    }

    public void BuyClicked()
    {
        if (m_purchasable!.iap_idSpecified)
        {
            // Nothing is animated yet, because the outcome arrives later through Bought.
            Doors.Open("store-purchase", (m_purchasable.iap_id, Title));
            return;
        }
        // If the law on payment services applies, a dialog shows the price first.
        if (PaymentServices.IsPaymentServicesActApplicable)
            Doors.Open("purchase", new PlannedPurchase(Title, new Rules.Tables.Price(m_good, (int)Amount), Price, Buy));
        else
            Buy();
    }

    /// <summary>
    /// The purchase, the new balance and the animation all sit in the callback given to Spend along
    /// with the price. Only this path calls ZorthResources.Add; for store products, Bought just
    /// animates.
    /// </summary>
    private void Buy() => ZorthResources.Spend(() =>
    {
        EventController.BuyTickets(m_event.EventID, m_purchasable!.bundle_index);
        ZorthResources.Add(m_good, (int)Amount, true, true);
        AnimateGain();
    }, null, Price);
}
