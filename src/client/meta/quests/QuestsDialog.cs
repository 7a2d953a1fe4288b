using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Quests;

/// <summary>The board with all quests. It also opens by itself when the player comes home, and then goes again if there is nothing to collect.</summary>
public sealed class QuestsDialog : Dialog
{
    private const float SecondsOfPopup = 5;

    /// <summary>The last place is there only while there is a quest for it.</summary>
    [Bound] private List<DailyQuest> m_daily = [];
    [Bound] private WeeklyQuest m_weekly = null!;
    [Bound] private SceneObject m_locked = null!;
    [Bound] private TextLocalizer m_lockText = null!;
    private bool m_isPopup;

    [Door("quests")]
    private static void Open(bool isPopup)
    {
        // It comes by itself only where nothing else is to be seen.
        if (!isPopup || DialogManager.Instance?.IsShowingDialog() != true)
            Create(isPopup).Show();
    }

    public static QuestsDialog Create(bool isPopup = false)
    {
        var dialog = GetInstance<QuestsDialog>(DialogAssets.Require(nameof(QuestsDialog)));
        dialog.m_isPopup = isPopup;
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(QuestsController.OnChanged, Prepare);
        this.Listen(QuestsController.OnQuestChanged, _ => Prepare());
        Prepare();
        if (m_isPopup && !QuestsController.HasClaimableQuests())
            StartRoutine(CloseSoon());
    }

    private IEnumerator CloseSoon()
    {
        yield return Wait.Seconds(SecondsOfPopup);
        Close();
    }

    public override void Popped() => QuestsController.MarkQuestsSeen();

    public void LockClicked() => FeatureLockedDialog.Create().PrepareDailyQuests().Show();

    private void Prepare()
    {
        m_locked.Active = !StaticData.IsUnlocked(Unlock.Bit.DAILY_QUESTS, (int)Captain.Level);
        m_lockText.SetArguments(StaticData.GetUnlockLevel(Unlock.Bit.DAILY_QUESTS));
        // Long quests follow the daily ones. Each has its place, or one that is done could never be collected.
        var dailies = QuestsController.Dailies;
        var shown = dailies.Concat(QuestsController.Quests).Take(m_daily.Count).ToList();
        var places = shown.Count + (dailies.Count < m_daily.Count - 1 && QuestsController.NextDailyQuestFrame != null ? 1 : 0);
        for (var i = 0; i < m_daily.Count; i++)
        {
            m_daily[i].Object.Active = i < Math.Max(places, m_daily.Count - 1);
            if (i < shown.Count)
            {
                m_daily[i].Prepare(shown[i], i < dailies.Count && QuestsController.FreeRerollAvailable, m_isPopup);
                continue;
            }
            m_daily[i].PrepareEmpty();
            if (i == shown.Count && QuestsController.NextDailyQuestFrame is { } next)
                m_daily[i].ShowCountdown(next);
        }
        // A prize of the week before is fetched first.
        if (QuestsController.MetaQuests is { Count: > 0 } grand && !QuestsController.WeeklyQuests.Exists(QuestsController.IsClaimable))
            m_weekly.Prepare(grand, null);
        else
            m_weekly.Prepare(QuestsController.WeeklyQuests, QuestsController.NextWeeklyQuestFrame);
    }
}
