/*
 * Draws an offer and takes the player through buying it. Prepare fills all parts and runs again
 * when OfferController reports a change to the same offer, while ShowMoneyPrice also runs alone,
 * because the state of the store changes independently of the offer. BuyClicked chooses between
 * the dialog with the whole offer, a payment in real money, spending at once, and Confirm, which
 * leads to Spend. The shown offer is kept in m_offer; events can arrive before Prepare has set it,
 * so the handlers test it for null.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows an offer: its contents, price and remaining time, with a button that buys it.</summary>
public sealed class Offer : Behaviour
{
    [Bound] private TextLocalizer? m_name;
    [Bound] private TextLocalizer? m_tagLine;
    [Bound] private TextLocalizer? m_description;
    [Bound] private SceneObject? m_valueGroup;
    [Bound] private Label? m_valueText;
    [Bound] private Image? m_background;
    [Bound] private SceneObject? m_stockGroup;
    [Bound] private Label? m_stockText;
    [Bound] private CountdownTimer m_expiration = null!;
    [Bound] private ControlGroup m_buyButtonGroup = null!;
    [Bound] private Label m_realMoneyPrice = null!;

    /// <summary>The labels for prices in resources. All of them have to be paid.</summary>
    [Bound] private List<PriceLabel> m_resourcePrices = [];
    [Bound] private SceneObject m_buyButtonLoadingSpinner = null!;

    /// <summary>The parts for buying. They are replaced by another text once the player has bought the offer.</summary>
    [Bound] private SceneObject m_selling = null!;
    [Bound] private SceneObject m_owned = null!;
    [Bound] private List<OfferContentGroup> m_contentGroups = [];

    /// <summary>Whether the button first opens a dialog with the whole offer, if the law on payment services applies.</summary>
    [Bound] private bool m_showConfirmationPopup = true;
    private TargetedOffer? m_offer;

    /// <summary>
    /// False without an offer and for an offer without a stock, which can't sell out.
    /// </summary>
    private bool IsSoldOut => OfferController.IsSoldOut(m_offer);

    protected override void OnEnable()
    {
        this.Listen(IAPController.OnStateChanged, _ => ShowMoneyPrice());
        this.Listen(IAPController.OnPurchaseStatusChanged, _ => ShowMoneyPrice());
        this.Listen(OfferController.OnOfferUpdated, OnOfferUpdated);
        // The store may have changed while this object was disabled and not listening, so the
        // price is brought up to date at once.
        ShowMoneyPrice();
    }

    private void OnOfferUpdated(TargetedOffer offer)
    {
        // The server sends a new object each time, so an offer is recognised by its placement and
        // expiration together. A successor at the same placement has another expiration and is
        // ignored here.
        if (m_offer is { } shown && shown.placement == offer.placement && shown.expiration_timestamp == offer.expiration_timestamp)
            Prepare(offer);
    }

    private static void ShowText(TextLocalizer? label, string? text)
    {
        // A form may lack the label, and an offer may lack the text; an empty text hides the label
        // instead of leaving a gap.
        label?.Object.Active = !string.IsNullOrEmpty(text);
        label?.TextID = text;
    }

    public void Prepare(TargetedOffer offer)
    {
        // Set first, because IsSoldOut and Prices below read this field and not the parameter.
        m_offer = offer;
        var data = offer.client_data;
        // Small forms of the offer don't show the contents.
        if (m_contentGroups.Count > 0 && data.content_groups.Count > m_contentGroups.Count)
        {
            // With two groups in the form, three in the data end here, whereas a form without
            // groups goes on and shows just the rest.
            Log.Error($"Too many content groups in offer at placement {offer.placement}");
            return;
        }
        ShowText(m_name, data.name);
        ShowText(m_tagLine, data.tag_line);
        ShowText(m_description, data.description);
        m_valueGroup?.Active = data.valueSpecified && !IsSoldOut;
        // The percent format multiplies by 100, so the value is divided by 100 first.
        m_valueText?.SetText(() => "−" + (data.value / 100).ToString("0%", StringUtils.Culture));
        // The number appears from a stock of 2 upwards; a last piece is shown without one.
        m_stockGroup?.Active = offer is { stockSpecified: true, stock: > 1 };
        m_stockText?.Text = "×" + offer.stock;
        m_expiration.TargetFrame = offer.expires_at;
        m_selling.Active = m_expiration.Object.Active = !IsSoldOut;
        m_owned.Active = IsSoldOut;
        // Only a picture of the game itself: the server's text isn't used as a path.
        if (data.background_imageSpecified && SceneAssets.Get<Sprite>(data.background_image) is { } ground)
            m_background?.Sprite = ground;
        // Groups that the data doesn't fill are hidden, as they may still show an earlier offer:
        // of three groups and two in the data, the third goes.
        for (var i = 0; i < m_contentGroups.Count; i++)
        {
            m_contentGroups[i].Object.Active = i < data.content_groups.Count;
            if (i < data.content_groups.Count)
                m_contentGroups[i].Prepare(data.content_groups[i]);
        }
        var isForMoney = offer.price.iap_idSpecified;
        // ShowMoneyPrice at the end turns it on again if the offer costs money and the store isn't
        // ready.
        m_buyButtonLoadingSpinner.Active = false;
        m_realMoneyPrice.Object.Active = isForMoney;
        // Prices falls back to a price of zero when no resources are listed, which would present
        // an offer for money as free.
        var prices = isForMoney ? [] : Prices;
        for (var i = 0; i < m_resourcePrices.Count; i++)
        {
            m_resourcePrices[i].Object.Active = i < prices.Length;
            if (i < prices.Length)
                m_resourcePrices[i].Prepare(prices[i], overrideColor: true, showZeroAsFree: true);
        }
        // The order matters: this enables the button for every kind of price, and ShowMoneyPrice
        // may then disable it for real money.
        EnableBuying(true);
        ShowMoneyPrice();
    }

    private void EnableBuying(bool buying)
    {
        // A sold-out offer stays disabled whatever the caller asks for.
        UIUtils.SetInteractable(m_buyButtonGroup, buying && !IsSoldOut);
        // But it doesn't fade once the offer was bought.
        if (IsSoldOut)
            m_buyButtonGroup.Opacity = 1;
    }

    /// <summary>All prices in resources; an offer without any is free.</summary>
    private Price[] Prices => m_offer!.price.resource is { Count: > 0 } prices
        ? [.. prices.Select(price => new Price(price.resource, price.amount))]
        : [new Price(ResourceType.Type.HC, 0)];

    private void ShowMoneyPrice()
    {
        // For an offer in resources, or before Prepare, nothing is touched, so a store event can't
        // change the button of such an offer.
        if (m_offer is not { price: { iap_idSpecified: true, iap_id: var id } })
            return;
        var isAllowed = IAPController.CanBuy;
        if (isAllowed)
        {
            // Relies on CanBuy being true only while there is an instance.
            if (IAPController.Instance!.GetProduct(id, out _) is not { } product)
            {
                Log.Error($"Product for IAP ID {id} not found!");
                return;
            }
            m_realMoneyPrice.SetText(() => product.GetPrice().LocalizedPrice);
        }
        // Until the store is ready, the spinner stands in place of the price and the button can't
        // be clicked.
        EnableBuying(isAllowed);
        m_realMoneyPrice.Object.Active = isAllowed;
        m_buyButtonLoadingSpinner.Active = !isAllowed;
    }

    /// <summary>Opens a dialog with the whole offer.</summary>
    public void ShowWhole()
    {
        if (m_offer is { } offer && !IsSoldOut)
            OfferDialogNew.Create(offer, "popup").Show();
    }

    public void BuyClicked()
    {
        if (m_offer is not { } offer || IsSoldOut)
            return;
        // Tested before the kind of price, so that it covers money and resources alike. A form
        // with m_showConfirmationPopup off passes on to the purchase itself, and for resources
        // skips Confirm where the act applies.
        if (PaymentServices.IsPaymentServicesActApplicable && m_showConfirmationPopup)
            ShowWhole();
        else if (offer.price.iap_idSpecified)
            IAPController.Instance?.BuyTargetedOffer(offer);
        else if (PaymentServices.IsPaymentServicesActApplicable)
            Spend(offer);
        else
            Confirm(offer);
    }

    private void Confirm(TargetedOffer offer)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MI_CONFIRM_OFFER_TITLE");
        dialog.SetButtonText("MB_BUY");
        dialog.SetButtonSound(ButtonSfx.PURCHASE);
        // A single price, including the zero of a free offer, goes into the dialog's price label.
        // Several are written into the text, joined by " + ".
        if (Prices is [var only])
        {
            dialog.SetText("MI_CONFIRM_OFFER");
            dialog.Price?.Prepare(only, showZeroAsFree: true);
            dialog.ShowPrice(true);
        }
        else
        {
            dialog.SetText("MI_CONFIRM_OFFER_FOR", new LocalizedText(() => string.Join(" + ", Prices.Select(price =>
                PriceLabel.FormatCurrency(price.Value, false) + " " + Localization.Instance.Get(StaticData.Resources.Single(row => row.ResourceID == price.Type).ResourceName)))));
        }
        dialog.SetOk(() =>
        {
            dialog.Close();
            // The offer can end or be replaced while the dialog is open, so it is looked up again
            // before anything is spent.
            if (OfferController.Instance?.IsRunning(offer) == true)
                Spend(offer);
            else
                Refusal.Tell("MI_NO_LONGER_SOLD", "MI_EXPIRED");
        });
        dialog.Show();
    }

    /// <summary>
    /// The purchase runs as a callback of ZorthResources.Spend, which gets the prices as they are
    /// at the time of the call.
    /// </summary>
    private void Spend(TargetedOffer offer) => ZorthResources.Spend(() =>
    {
        // The request goes out first. The gains have to fly before OfferBought, because they start
        // at the cells, which may be gone afterwards.
        OfferController.Buy(offer);
        foreach (var group in m_contentGroups)
            group.SpawnGains();
        // This may destroy this object or its dialog.
        OfferController.Instance?.OfferBought(offer);
        // In this case the dialog with the whole offer is open.
        if (PaymentServices.IsPaymentServicesActApplicable)
            DialogManager.Instance?.FindDialog(dialog => dialog is OfferDialogNew)?.Pop();
    }, null, Prices);
}
