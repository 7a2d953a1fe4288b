using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows on the harbour's button to the shop when new goods arrive, and a badge if something is free.</summary>
public sealed class ShopButtonNotification : Behaviour
{
    [Bound] private SceneObject m_notificationIcon = null!;
    [Bound] private CountdownTimer m_timer = null!;
    private Routine? m_refresh;

    protected override void OnEnable()
    {
        this.Listen(ShopController.OnChanged, Refresh);
        this.Listen(ShopController.OnGachaChanged, Refresh);
        this.Listen(OfferController.OnOfferAdded, _ => Refresh());
        Refresh();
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
            m_notificationIcon.Active = false;
            yield return Wait.Until(() => !Account.Current.IsInTutorial);
        }
        m_notificationIcon.Active = ShopUI.ShowNotification();
    }
}
