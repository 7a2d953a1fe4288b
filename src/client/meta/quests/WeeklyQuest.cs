using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Quests;

/// <summary>Shows the quests of a week as one: they have the same objective with rising numbers, and a reward for each.</summary>
public sealed class WeeklyQuest : Behaviour
{
    [Bound] private SceneObject m_content = null!;
    [Bound] private SceneObject m_timerContent = null!;
    [Bound] private CountdownTimer m_countdown = null!;
    [Bound] private QuestPicture m_picture = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_stepDesc = null!;
    [Bound] private Gauge m_progress = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_claimGroup = null!;
    [Bound] private RewardLabel m_buttonReward = null!;
    [Bound] private SceneObject m_glow = null!;
    [Bound] private SceneObject m_newNotification = null!;
    [Bound] private CountdownTimer m_weeklyCountdown = null!;
    [Bound] private SceneObject m_rewards = null!;
    [Bound] private WeeklyReward m_rewardTemplate = null!;
    private List<Quest>? m_state;

    /// <param name="countdownFrame">When these quests end, or the next ones come if there are none.</param>
    public void Prepare(List<Quest> quests, uint? countdownFrame)
    {
        quests = OfOneWeek(quests);
        m_state = quests.Count == 0 ? null : quests;
        m_content.Active = m_state != null;
        m_timerContent.Active = m_state == null && countdownFrame != null;
        m_countdown.TargetFrame = countdownFrame ?? 0;
        if (m_state == null)
            return;
        Prepare(quests);
        m_weeklyCountdown.Object.Active = countdownFrame != null;
        m_weeklyCountdown.TargetFrame = countdownFrame ?? 0;
        ExpireIfOver();
    }

    /// <summary>Returns the quests of a single week. An earlier week with a reward to claim comes first.</summary>
    private static List<Quest> OfOneWeek(List<Quest> quests)
    {
        if (quests.Find(QuestsController.IsClaimable) is not { } done)
            return quests;
        var own = quests.FindAll(quest => QuestRules.RowOf(quest.quest_type_id).Name == QuestRules.RowOf(done.quest_type_id).Name);
        // The same quests return after some weeks, so they may be in the list twice.
        return own.DistinctBy(quest => quest.quest_type_id).Count() == own.Count ? own : own.FindAll(QuestsController.IsClaimable);
    }

    private static QuestObjective ObjectiveOf(QuestRow row) => QuestRules.ObjectivesOf(QuestRules.StepOf(row.Steps[^1]))[0];

    private void Prepare(List<Quest> quests)
    {
        var last = quests[^1];
        var row = QuestRules.RowOf(last.quest_type_id);
        var objective = ObjectiveOf(row);
        var claimable = quests.Find(QuestsController.IsClaimable);
        var have = Math.Min(last.progress.FirstOrDefault(), objective.Count);
        m_picture.Prepare(row);
        m_name.SetTextAndArguments(row.Name);
        m_stepDesc.SetObjective(objective);
        m_progress.Jump(have / (float)Math.Max(objective.Count, 1));
        m_count.Text = QuestTexts.Progress(have, objective.Count);

        m_rewards.DestroyChildren();
        // Quests with the same name that are no longer in the player's list have been claimed.
        foreach (var mark in StaticData.Quests.Where(other => other.Name == row.Name))
        {
            var marker = m_rewardTemplate.Object.Copy(m_rewards).Require<WeeklyReward>();
            marker.Object.Active = true;
            marker.Prepare(quests.Find(quest => quest.quest_type_id == mark.ID)?.reward.FirstOrDefault(), ObjectiveOf(mark).Count, objective.Count);
        }
        m_rewards.Active = claimable == null;
        m_claimGroup.Active = m_glow.Active = claimable != null;
        // Makes room for the button.
        var bar = m_progress.Object.Rect;
        bar.OffsetMax = bar.OffsetMax with { X = claimable != null ? -760 : -170 };
        m_buttonReward.Prepare(claimable?.reward.FirstOrDefault());
        m_newNotification.Active = claimable == null && quests.Exists(quest => quest.state == Quest.State.NEW);
    }

    public void ClaimReward()
    {
        if (m_state?.Find(QuestsController.IsClaimable) is { } quest)
            DailyQuest.ClaimReward(quest, m_buttonReward.Point);
    }

    protected override void OnUpdate() => ExpireIfOver();

    /// <summary>Removes the incomplete quests when the week is over.</summary>
    private void ExpireIfOver()
    {
        if (m_state != null && m_weeklyCountdown.Object.Active && m_weeklyCountdown.TimeRemaining() == 0)
            QuestsController.Expire(m_state.FindAll(quest => !QuestsController.IsClaimable(quest)));
    }
}
