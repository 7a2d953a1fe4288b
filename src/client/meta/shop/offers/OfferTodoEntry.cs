/*
 * Fills a list entry with an offer's banner, name and countdown, and opens the offer on a click.
 * Create copies the loaded template and calls Prepare with the offer, which stores it and runs the
 * Prepare without parameters to redraw the entry from client_data. The offer must be stored before
 * that method or OnClick runs, since both read it unchecked.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>An offer in the harbour's list.</summary>
public sealed class OfferTodoEntry : TodoEntry
{
    [Bound] private Image m_icon = null!;
    [Bound] private Image m_bannerGraphic = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private CountdownTimer m_timer = null!;
    private TargetedOffer m_offer = null!;

    public static OfferTodoEntry Create(TargetedOffer offer)
    {
        var entry = Content.Load<SceneObject>(nameof(OfferTodoEntry))!.CopyDetached().Require<OfferTodoEntry>();
        entry.Prepare(offer);
        return entry;
    }

    /// <summary>Sets the offer, also when the server has sent it again.</summary>
    public void Prepare(TargetedOffer offer)
    {
        (m_offer, Priority) = (offer, 0);
        Prepare();
    }

    public override void Prepare()
    {
        var data = m_offer.client_data;
        // Prepare can run again for the same entry, so an item icon from the last run has to go
        // first.
        m_icon.Object.DestroyChildren();
        m_icon.Sprite = data.banner_iconSpecified ? SceneAssets.Get<Sprite>(data.banner_icon) : null;
        m_icon.Enabled = m_icon.Sprite != null;
        // The banner_icon text can name a sprite or an item. If no sprite is found, it is looked
        // up as an item, whose icon then fills the place of the disabled image.
        if (!m_icon.Enabled && data.banner_iconSpecified && BaseItemRow.GetRow<BaseItemRow>(data.banner_icon) is { } row && BaseItemIcon.Create(row.ID) is { } icon)
        {
            icon.DisableDragging();
            icon.SetClickAction(OnClick);
            icon.ShowPictureOnly();
            icon.FillInto(m_icon.Object);
        }
        if (data.banner_background_imageSpecified && SceneAssets.Get<Sprite>(data.banner_background_image) is { } ground)
            m_bannerGraphic.Sprite = ground;
        m_name.TextID = data.name;
        m_timer.TargetFrame = m_offer.expires_at;
    }

    public override IEnumerator AnimateProgress()
    {
        yield break;
    }

    public void OnClick()
    {
        if (!Account.Current.IsMapShown)
            return;
        // With a popup_mode the offer gets its own dialog, and "side_bar" is the source reported
        // when it is seen.
        if (m_offer.client_data.popup_modeSpecified)
            OfferDialogNew.Create(m_offer, "side_bar").ShowAlone();
        else
            Doors.Open("offers");
    }
}
