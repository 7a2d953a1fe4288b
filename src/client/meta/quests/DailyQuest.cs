/*
 * Fills one place on the quest board, which a caller sets up through Prepare for a quest, or
 * PrepareEmpty and then perhaps ShowCountdown for a free place. The place remembers its quest, and
 * the reroll and claim buttons act on that. Progress is drawn in one of two ways: a single
 * objective gets a description and a bar, several get a line each. The static ClaimReward takes
 * any quest, and QuestLine uses it as well.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Meta.Quests;

/// <summary>A place on the quest board: shows a quest, the time until the next one, or nothing.</summary>
public sealed class DailyQuest : Behaviour
{
    /// <summary>
    /// Width given to each step in the row of pips.
    /// </summary>
    private const float StepWidth = 36;

    [Bound] private SceneObject m_content = null!;
    [Bound] private SceneObject m_timerContent = null!;
    [Bound] private CountdownTimer m_countdown = null!;
    [Bound] private QuestPicture m_picture = null!;
    [Bound] private Pips m_steps = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_objectiveDesc = null!;
    [Bound] private Gauge m_progress = null!;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_objectives = null!;
    [Bound] private QuestObjectiveUI m_objectiveTemplate = null!;
    [Bound] private SceneObject m_questCompletedText = null!;
    [Bound] private RewardLabel m_reward = null!;
    [Bound] private RewardLabel m_buttonReward = null!;
    [Bound] private SceneObject m_claimButton = null!;
    [Bound] private SceneObject m_glow = null!;
    [Bound] private SceneObject m_newNotification = null!;
    [Bound] private SceneObject m_rerollButton = null!;
    /// <summary>
    /// The quest shown, or null when the place is empty; Reroll and ClaimReward then do nothing.
    /// </summary>
    private Quest? m_state;

    public void Prepare(Quest quest, bool rerollAvailable, bool isPopup)
    {
        m_state = quest;
        m_content.Active = true;
        m_timerContent.Active = false;
        var row = QuestRules.RowOf(quest.quest_type_id);
        var objectives = QuestRules.ObjectivesOf(quest);
        // Decides most of what follows: a claimable quest shows its claim button, glow and
        // completed text, and hides its bar, new mark, reroll button and plain reward.
        var claimable = QuestsController.IsClaimable(quest);
        m_picture.Prepare(row);
        // A quest with one step shows no pips. With 3 steps the row is 3 * 36 = 108 wide; at
        // step_index 1, one pip is filled, or two if the present step is complete and can be
        // claimed.
        m_steps.Object.Active = row.Steps.Count > 1;
        m_steps.Object.Rect.SetWidth(row.Steps.Count * StepWidth);
        (m_steps.Count, m_steps.Filled) = (row.Steps.Count, (int)quest.step_index + (claimable ? 1 : 0));
        m_name.SetTextAndArguments(row.Name);

        // Removes the lines of an earlier Prepare, as new ones are added below.
        m_objectives.DestroyChildren();
        var isSingle = objectives.Length == 1;
        m_objectiveDesc.Object.Active = isSingle;
        m_progress.Object.Active = isSingle && !claimable;
        m_objectives.Active = !isSingle;
        if (isSingle)
        {
            // A quest without progress values counts as 0.
            var (have, need) = (quest.progress.FirstOrDefault(), objectives[0].Count);
            m_objectiveDesc.SetObjective(objectives[0]);
            // Math.Max prevents a division by zero if the objective's count is 0. With 3 of 10 the
            // bar jumps to 0.3.
            m_progress.Jump(have / (float)Math.Max(need, 1));
            m_count.Text = QuestTexts.Progress(have, need);
        }
        // The condition on isSingle skips the loop for a single objective, which was handled
        // above.
        for (var i = 0; !isSingle && i < objectives.Length; i++)
        {
            var line = m_objectiveTemplate.Object.Copy(m_objectives).Require<QuestObjectiveUI>();
            // The copy is switched on explicitly, so the template itself can be inactive.
            line.Object.Active = true;
            // Progress values are matched to objectives by position, and a missing one counts as
            // 0.
            line.Prepare(quest.progress.ElementAtOrDefault(i) >= objectives[i].Count, objectives[i].Description ?? "", QuestTexts.GetConditionName(objectives[i].ConditionName));
        }

        m_claimButton.Active = m_glow.Active = m_questCompletedText.Active = claimable;
        m_newNotification.Active = !claimable && quest.state == Quest.State.NEW;
        // A popup never offers a reroll, even if one is available.
        m_rerollButton.Active = !claimable && rerollAvailable && !isPopup;
        m_reward.Object.Active = !claimable;
        m_reward.Prepare(quest.reward.FirstOrDefault());
        // Both labels get the first reward, but the plain one is hidden while the reward can be
        // claimed.
        m_buttonReward.Prepare(quest.reward.FirstOrDefault());
    }

    public void PrepareEmpty()
    {
        m_state = null;
        // Hides the timer too; a place that should count down needs ShowCountdown after this.
        m_content.Active = m_timerContent.Active = false;
    }

    /// <summary>
    /// Leaves the quest's content as it is, so call PrepareEmpty first on a place that showed a
    /// quest.
    /// </summary>
    public void ShowCountdown(uint frame)
    {
        m_timerContent.Active = true;
        m_countdown.TargetFrame = frame;
    }

    public void Reroll()
    {
        if (m_state != null)
            QuestsController.Reroll(m_state);
    }

    public void ClaimReward()
    {
        // The animation starts at the reward label on the claim button.
        if (m_state != null)
            ClaimReward(m_state, m_buttonReward.Point);
    }

    /// <summary>Claims a quest's reward, as soon as there is room for it.</summary>
    /// <param name="from">Where on the screen the reward's animation starts.</param>
    public static void ClaimReward(Quest quest, Vector2? from) => RewardClaim.Take(quest.reward[0], () => QuestsController.Claim(quest), from);
}
