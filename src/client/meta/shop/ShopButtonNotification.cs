using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows on the harbour's button to the shop when new goods arrive, and how much there is free or new.</summary>
public sealed class ShopButtonNotification : Behaviour
{
    [Bound] private CountBubble m_notificationIcon = null!;
    [Bound] private CountdownTimer m_timer = null!;
    private Routine? m_refresh;

    protected override void OnEnable()
    {
        this.Listen(ShopController.OnChanged, Refresh);
        this.Listen(ShopController.OnGachaChanged, Refresh);
        this.Listen(OfferController.OnOfferAdded, _ => Refresh());
        this.Listen(OfferController.OnOfferExpired, _ => Refresh());
        this.Listen(DialogManager.OnAllDialogsPopped, ForgetSeenOffers);
        Refresh();
    }

    /// <summary>Offers also open by themselves in the harbour, and are seen then.</summary>
    private void ForgetSeenOffers()
    {
        if (m_notificationIcon.Count > 0)
            m_notificationIcon.Count = ShopUI.CountNews();
    }

    public void Refresh()
    {
        m_refresh?.Stop();
        m_refresh = StartRoutine(Show());
    }

    private IEnumerator Show()
    {
        m_timer.Object.Active = false;
        yield return Wait.Until(() => Account.Current.IsMapShown);
        if (ShopController.Shop is { } shop)
        {
            m_timer.Object.Active = true;
            m_timer.TargetFrame = shop.expiration_time;
        }
        if (Account.Current.IsInTutorial)
        {
            m_notificationIcon.Count = 0;
            yield return Wait.Until(() => !Account.Current.IsInTutorial);
        }
        // In this frame an offer that expires is still listed.
        yield return null;
        m_notificationIcon.Count = ShopUI.CountNews();
    }
}
