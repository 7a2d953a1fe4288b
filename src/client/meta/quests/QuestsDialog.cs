using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Quests;

/// <summary>The board with all quests. When it has opened by itself, on arrival in the harbour, it closes again after some seconds if there is nothing to claim.</summary>
public sealed class QuestsDialog : Dialog
{
    private const float SecondsOfPopup = 5;

    /// <summary>The places for daily and long quests. The last one is hidden if it is empty.</summary>
    [Bound] private List<DailyQuest> m_daily = [];
    [Bound] private WeeklyQuest m_weekly = null!;
    [Bound] private SceneObject m_locked = null!;
    [Bound] private TextLocalizer m_lockText = null!;
    private bool m_isPopup;

    [Door("quests")]
    private static void Open(bool isPopup)
    {
        // It doesn't open by itself above another dialog.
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
        // Long quests follow the daily ones. Each needs a place, or its reward could never be claimed.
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
        // Rewards of the last week are shown before.
        if (QuestsController.MetaQuests is { Count: > 0 } grand && !QuestsController.WeeklyQuests.Exists(QuestsController.IsClaimable))
            m_weekly.Prepare(grand, null);
        else
            m_weekly.Prepare(QuestsController.WeeklyQuests, QuestsController.NextWeeklyQuestFrame);
    }
}
