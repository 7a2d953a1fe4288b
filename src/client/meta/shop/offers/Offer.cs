using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>One offer on its poster: what it brings, how long it stands and what it costs.</summary>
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

    /// <summary>A label for each price: all of them are paid.</summary>
    [Bound] private List<PriceLabel> m_resourcePrices = [];
    [Bound] private SceneObject m_buyButtonLoadingSpinner = null!;

    /// <summary>All that speaks of buying; in its place stands whose it is, once it was bought.</summary>
    [Bound] private SceneObject m_selling = null!;
    [Bound] private SceneObject m_owned = null!;
    [Bound] private List<OfferContentGroup> m_contentGroups = [];

    /// <summary>Where the law asks for it, the button opens the whole offer first.</summary>
    [Bound] private bool m_showConfirmationPopup = true;
    private TargetedOffer? m_offer;

    private bool IsSoldOut => OfferController.IsSoldOut(m_offer);

    protected override void OnEnable()
    {
        this.Listen(IAPController.OnStateChanged, _ => ShowMoney());
        this.Listen(IAPController.OnPurchaseStatusChanged, _ => ShowMoney());
        this.Listen(OfferController.OnOfferUpdated, OnOfferUpdated);
        ShowMoney();
    }

    private void OnOfferUpdated(TargetedOffer offer)
    {
        if (m_offer is { } shown && shown.placement == offer.placement && shown.expiration_timestamp == offer.expiration_timestamp)
            Prepare(offer);
    }

    private static void ShowText(TextLocalizer? label, string? text)
    {
        label?.Object.Active = !string.IsNullOrEmpty(text);
        label?.TextID = text;
    }

    public void Prepare(TargetedOffer offer)
    {
        m_offer = offer;
        var data = offer.client_data;
        // A strip tells of no contents at all.
        if (m_contentGroups.Count > 0 && data.content_groups.Count > m_contentGroups.Count)
        {
            Log.Error($"Too many content groups in offer at placement {offer.placement}");
            return;
        }
        ShowText(m_name, data.name);
        ShowText(m_tagLine, data.tag_line);
        ShowText(m_description, data.description);
        m_valueGroup?.Active = data.valueSpecified && !IsSoldOut;
        m_valueText?.SetText(() => "−" + (data.value / 100).ToString("0%", StringUtils.Culture));
        m_stockGroup?.Active = offer is { stockSpecified: true, stock: > 1 };
        m_stockText?.Text = "×" + offer.stock;
        m_expiration.TargetFrame = offer.expires_at;
        m_selling.Active = m_expiration.Object.Active = !IsSoldOut;
        m_owned.Active = IsSoldOut;
        // Only a picture that the game has: what the server says is no path.
        if (data.background_imageSpecified && SceneAssets.Get<Sprite>(data.background_image) is { } ground)
            m_background?.Sprite = ground;
        for (var i = 0; i < m_contentGroups.Count; i++)
        {
            m_contentGroups[i].Object.Active = i < data.content_groups.Count;
            if (i < data.content_groups.Count)
                m_contentGroups[i].Prepare(data.content_groups[i]);
        }
        var isForMoney = offer.price.iap_idSpecified;
        m_buyButtonLoadingSpinner.Active = false;
        m_realMoneyPrice.Object.Active = isForMoney;
        var prices = isForMoney ? [] : Prices;
        for (var i = 0; i < m_resourcePrices.Count; i++)
        {
            m_resourcePrices[i].Object.Active = i < prices.Length;
            if (i < prices.Length)
                m_resourcePrices[i].Prepare(prices[i], overrideColor: true, showZeroAsFree: true);
        }
        Allow(true);
        ShowMoney();
    }

    private void Allow(bool buying)
    {
        UIUtils.SetInteractable(m_buyButtonGroup, buying && !IsSoldOut);
        // What was bought isn't out of reach.
        if (IsSoldOut)
            m_buyButtonGroup.Opacity = 1;
    }

    /// <summary>What is charged; an offer without a price is free.</summary>
    private Price[] Prices => m_offer!.price.resource is { Count: > 0 } prices
        ? [.. prices.Select(price => new Price(price.resource, price.amount))]
        : [new Price(ResourceType.Type.HC, 0)];

    private void ShowMoney()
    {
        if (m_offer is not { price: { iap_idSpecified: true, iap_id: var id } })
            return;
        var isAllowed = IAPController.CanBuy;
        if (isAllowed)
        {
            if (IAPController.Instance!.GetProduct(id, out _) is not { } product)
            {
                Log.Error($"Product for IAP ID {id} not found!");
                return;
            }
            m_realMoneyPrice.SetText(() => product.GetPrice().LocalizedPrice);
        }
        Allow(isAllowed);
        m_realMoneyPrice.Object.Active = isAllowed;
        m_buyButtonLoadingSpinner.Active = !isAllowed;
    }

    /// <summary>Opens the offer's poster, on which it can be bought.</summary>
    public void ShowWhole()
    {
        if (m_offer is { } offer && !IsSoldOut)
            OfferDialogNew.Create(offer, "popup").Show();
    }

    public void BuyClicked()
    {
        if (m_offer is not { } offer || IsSoldOut)
            return;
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
            Spend(offer);
        });
        dialog.Show();
    }

    private void Spend(TargetedOffer offer) => ZorthResources.Spend(() =>
    {
        OfferController.Buy(offer);
        foreach (var group in m_contentGroups)
            group.SpawnGains();
        // It may take the poster, or its dialog, away.
        OfferController.Instance?.OfferBought(offer);
        // The poster itself has asked.
        if (PaymentServices.IsPaymentServicesActApplicable)
            DialogManager.Instance?.FindDialog(dialog => dialog is OfferDialogNew)?.Pop();
    }, null, Prices);
}
