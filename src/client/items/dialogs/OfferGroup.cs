using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Items;

/// <summary>The lower part of the dialog of a thing that the player doesn't own yet: it can be bought, traded for or claimed as a reward here.</summary>
public sealed class OfferGroup : Behaviour
{
    [Bound] private SceneObject m_buyButton = null!;
    [Bound] private TextLocalizer m_buyText = null!;
    [Bound] private PriceLabel m_price = null!;
    [Bound] private TransmuteLabel m_transmuteLabel = null!;
    [Bound] private TextLocalizer m_availability = null!;
    [Bound] private SceneObject m_claimButton = null!;
    private ItemInfoParams m_params = new();

    /// <param name="weekly">The special number of days that marks a weekly reward; null if the dialog never shows one.</param>
    public void Prepare(ItemInfoDialog.Mode mode, ItemInfoParams parameters, int? weekly = null)
    {
        m_params = parameters;
        var isTrade = mode == ItemInfoDialog.Mode.Transmute;
        Object.Active = mode is ItemInfoDialog.Mode.Buy or ItemInfoDialog.Mode.Transmute or ItemInfoDialog.Mode.Calendar;
        m_buyButton.Active = isTrade || mode == ItemInfoDialog.Mode.Buy;
        m_buyText.TextID = isTrade ? "MB_TRANSMUTE" : "MB_BUY";
        m_transmuteLabel.Object.Active = isTrade;
        m_price.Object.Active = !isTrade;
        if (isTrade)
            m_transmuteLabel.Prepare(parameters.TransmuteFrom!, true);
        else if (parameters.Deal?.Price is { } price)
            m_price.Prepare(price, overrideColor: true, showZeroAsFree: true);
        UIUtils.TogglePSANotice(Object, m_buyButton.Active ? parameters.Deal?.Price.Type ?? 0 : 0, isIAP: false);

        var days = parameters.DaysToAvailability;
        var canClaim = days <= 0 && days != weekly;
        m_claimButton.Active = mode == ItemInfoDialog.Mode.Calendar && canClaim && parameters.Claim != null;
        m_availability.Object.Active = mode == ItemInfoDialog.Mode.Calendar && !canClaim;
        m_availability.SetTextAndArguments(days == weekly ? "MI_INFO_DIALOG_WEEKLY_BOX_CLAIM" : days == 1 ? "MI_INFO_DIALOG_AVAILABLE_TOMORROW" : "MI_INFO_DIALOG_AVAILABLE_IN", days);
    }

    public void BuyClicked() => m_params.Deal?.Take?.Invoke();

    public void ClaimClicked() => m_params.Claim?.Invoke();
}
