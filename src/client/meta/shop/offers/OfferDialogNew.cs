/*
 * Presents one targeted offer and closes itself when the offer expires or a purchase succeeds.
 * Create gets the dialog and passes it the offer and its source, and OnEnable then reports the
 * offer as seen and subscribes to the closing events. If the dialog is enabled without an offer,
 * OnEnable returns before it subscribes.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Shops;

/// <summary>A dialog with one offer.</summary>
public sealed class OfferDialogNew : Dialog
{
    [Bound] private Offer m_offer = null!;
    private TargetedOffer? m_targetedOffer;
    private string m_source = "";

    public override bool TakesEnter => false;

    public static OfferDialogNew Create(TargetedOffer offer, string source)
    {
        var dialog = GetInstance<OfferDialogNew>(DialogAssets.Require("OfferDialog"));
        dialog.Prepare(offer, source);
        return dialog;
    }

    private void Prepare(TargetedOffer offer, string source)
    {
        (m_targetedOffer, m_source) = (offer, source);
        m_offer.Prepare(offer);
        // Takes the first price with a paid part. If there is none, the notice gets 0 and
        // iap_idSpecified alone.
        var bought = offer.price.resource.Find(price => ZorthResources.HasPaidPart(price.resource));
        UIUtils.TogglePSANotice(Object, bought?.resource ?? 0, offer.price.iap_idSpecified);
    }

    protected override void OnEnable()
    {
        if (m_targetedOffer is not { } offer)
            return;
        OfferController.SetOfferSeen(offer, m_source);
        this.Listen(OfferController.OnOfferExpired, expired =>
        {
            // Compares values and not references, so another copy of the same offer closes the
            // dialog too.
            if (expired.placement == m_targetedOffer.placement && expired.expiration_timestamp == m_targetedOffer.expiration_timestamp)
                Close();
        });
        this.Listen(IAPController.OnTargetedOfferPurchaseSucceeded, _ => Close());
        // Catches an offer that had already expired before the listener was added.
        if (OfferController.Instance?.HasOfferExpired(offer) == true)
            StartRoutine(CloseSoon());
    }

    /// <summary>Closes the dialog in the next frame, since that isn't possible while it is being enabled.</summary>
    private IEnumerator CloseSoon()
    {
        yield return null;
        Close();
    }
}
