using System.Collections;
using Zorth.Engine;

namespace Zorth.Meta;

/// <summary>On the harbour's door to the shop: something there is free.</summary>
public sealed class ShopButtonNotification : Behaviour
{
    [Bound] private SceneObject m_notificationIcon = null!;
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
        yield return Wait.Until(() => Account.Current.IsMapShown);
        m_notificationIcon.Active = !Account.Current.IsInLesson && ShopUI.ShowNotification();
    }
}
