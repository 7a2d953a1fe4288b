using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Quests;

namespace Zorth.Client.Meta.Quests;

/// <summary>A quest in the harbour's panel, with its reward and progress. A click claims the reward, or opens the quest board if the quest isn't complete.</summary>
public sealed class QuestLine : Behaviour
{
    [Bound] private Image m_done = null!;
    [Bound] private RewardLabel m_reward = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private SceneObject m_collect = null!;
    [Bound] private SceneObject m_progress = null!;
    [Bound] private Gauge m_bar = null!;
    [Bound] private Label m_count = null!;
    private Quest m_quest = null!;

    public void Prepare(Quest quest)
    {
        m_quest = quest;
        var objectives = QuestRules.ObjectivesOf(quest);
        var isDone = QuestsController.IsClaimable(quest);
        m_done.Object.Active = m_collect.Active = isDone;
        m_progress.Active = !isDone;
        m_reward.Prepare(quest.reward.FirstOrDefault());
        m_name.SetTextAndArguments(QuestRules.RowOf(quest.quest_type_id).Name);
        // With several objectives, the progress is the number of complete ones.
        var (have, need) = objectives.Length == 1 ? (quest.progress.FirstOrDefault(), objectives[0].Count)
            : ((uint)quest.progress.Where((count, i) => count >= objectives[i].Count).Count(), (uint)objectives.Length);
        m_bar.Jump(need == 0 ? 0 : have / (float)need);
        m_count.Text = QuestTexts.Progress(have, need);
    }

    public void Clicked()
    {
        if (QuestsController.IsClaimable(m_quest))
            DailyQuest.ClaimReward(m_quest, m_reward.Point);
        else
            Object.GetInParents<QuestPanel>()?.OpenBoard();
    }
}
