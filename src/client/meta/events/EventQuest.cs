/*
 * Shows a single event quest with its picture, reward, objective and progress. Prepare derives the
 * look from the quest's state and its only objective, and can be called again to show a change.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Trigger = Zorth.Data.QuestTrigger.Trigger;

namespace Zorth.Client.Meta.Events;

/// <summary>A row for an event's quest: in progress, complete, or locked until the player has claimed the rewards of others.</summary>
public sealed class EventQuest : Behaviour
{
    [Bound] private QuestPicture m_icon = null!;
    [Bound] private TextLocalizer m_objectiveDescription = null!;
    [Bound] private Gauge m_progress = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_lockIcon = null!;
    [Bound] private SceneObject m_completedText = null!;
    [Bound] private SceneObject m_activeBackground = null!;
    [Bound] private SceneObject m_claimedOverlay = null!;
    [Bound] private RewardLabel m_reward = null!;

    public Quest? Quest { get; private set; }

    public SceneObject RewardObject => m_reward.Object;

    public void Prepare(Quest quest)
    {
        Quest = quest;
        var row = QuestRules.RowOf(quest.quest_type_id);
        m_icon.Prepare(row);
        // Only the first reward is shown.
        m_reward.Prepare(quest.reward.FirstOrDefault());
        var objectives = QuestRules.ObjectivesOf(quest);
        // Without exactly one objective the row stops here: picture and reward are already set,
        // the rest stays as it was.
        if (objectives.Length != 1)
        {
            Log.Error($"Quest {quest.quest_type_id} has multiple objectives in step {quest.step_index} but events only support one!");
            return;
        }
        var (objective, isClaimed) = (objectives[0], quest.state == Quest.State.CLAIMED);
        // A quest that counts claimed rewards is locked until it can be claimed itself, so it
        // shows the lock instead of progress. Once claimed, it counts as complete.
        var isLocked = objective.Trigger == Trigger.CLAIM_QUEST_REWARD && !isClaimed && !QuestsController.IsClaimable(quest);
        m_lockIcon.Active = isLocked;
        m_icon.Object.Active = !isLocked;
        m_objectiveDescription.SetObjective(objective);
        m_progress.Object.Active = !isLocked && !isClaimed;
        // Missing progress counts as 0, and the lower limit of 1 prevents a division by zero.
        // Progress 3 of 4 gives 0.75.
        m_progress.Jump(quest.progress.FirstOrDefault() / (float)Math.Max(objective.Count, 1));
        m_count.SetText(() => quest.state == Quest.State.EXPIRED ? Localization.Instance.Get("MI_EVENT_OVER") : QuestTexts.Progress(quest.progress.FirstOrDefault(), objective.Count));
        m_completedText.Active = m_claimedOverlay.Active = isClaimed;
        // Marks quests still open to the player, including those ready to be claimed.
        m_activeBackground.Active = !isClaimed && !isLocked && quest.state != Quest.State.EXPIRED;
    }
}
