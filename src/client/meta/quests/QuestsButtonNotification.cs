using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Quests;

/// <summary>Shows on the button to the quest board how many quests are new or can be claimed.</summary>
public sealed class QuestsButtonNotification : Behaviour
{
    [Bound] private CountBubble m_notification = null!;
    private Routine? m_refresh;

    protected override void OnEnable()
    {
        this.Listen(QuestsController.OnChanged, Refresh);
        this.Listen(QuestsController.OnQuestChanged, _ => Refresh());
        // Closing the board marks new quests as seen.
        this.Listen(DialogManager.OnAllDialogsPopped, Refresh);
        Refresh();
    }

    private void Refresh()
    {
        m_refresh?.Stop();
        m_refresh = StartRoutine(Show());
    }

    private IEnumerator Show()
    {
        yield return Wait.Until(() => Account.Current is { IsMapShown: true, IsInTutorial: false });
        m_notification.Count = StaticData.IsUnlocked(Unlock.Bit.DAILY_QUESTS, (int)Captain.Level) ? QuestsController.CountNewOrClaimable() : 0;
    }
}
