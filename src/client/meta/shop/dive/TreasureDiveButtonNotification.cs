using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows the button to the treasure dive once it is unlocked, with a badge while a dive is free.</summary>
public sealed class TreasureDiveButtonNotification : Behaviour
{
    [Bound] private SceneObject m_door = null!;
    [Bound] private CountBubble m_notification = null!;
    private Routine? m_check;

    protected override void OnEnable()
    {
        this.Listen(TreasureDiveController.OnTOFState, _ => Refresh());
        m_door.Active = false;
        Refresh();
    }

    private void Refresh()
    {
        m_check?.Stop();
        m_check = StartRoutine(Check());
    }

    private IEnumerator Check()
    {
        yield return Wait.Until(() => TreasureDiveController.TOFState != null && Account.Current is { IsMapShown: true, IsInTutorial: false });
        m_door.Active = true;
        m_notification.Count = TreasureDiveController.TOFState!.next_available < 1 ? 1 : 0;
    }
}
