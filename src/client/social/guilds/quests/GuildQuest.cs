/*
 * Turns a quest's state into the look of a paper on the board and starts the claiming of its
 * reward. Prepare does all the display work from the quest it is given and keeps that quest for
 * the click handlers. When a change event arrives for the same id, the newer quest goes through
 * Prepare again, so there is only one path that updates the view. Claiming goes through a static
 * method that takes the quest and a label, so it needs no instance of this class.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Quests;

namespace Zorth.Client.Social.Guilds;

/// <summary>Shows one of the guild's quests on the board: its progress, reward and whether it is selected, done or expired. Its dialog has the same in large.</summary>
public sealed class GuildQuest : Behaviour
{
    /// <summary>
    /// Prepare picks from these by index, in the order selected, claimable, claimed or expired, and
    /// plain. Reordering them means changing that choice as well.
    /// </summary>
    private static readonly string[] s_papers = ["people/paperOn", "people/paperDone", "people/paperOld", "people/paper"];

    [Bound] private Image m_paper = null!;
    [Bound] private Swaying m_swing = null!;
    [Bound] private Image m_pin = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private QuestPicture m_icon = null!;
    [Bound] private SceneObject m_fleetIcon = null!;
    [Bound] private Label m_playerCount = null!;
    [Bound] private PriceLabel m_reward = null!;
    [Bound] private SceneObject m_progress = null!;
    [Bound] private Gauge m_bar = null!;
    [Bound] private Label m_count = null!;
    /// <summary>
    /// This and m_objective may be absent from a layout, which is why they are used with null
    /// checks.
    /// </summary>
    [Bound] private SceneObject? m_claimButton;
    [Bound] private SceneObject m_claimedText = null!;
    [Bound] private SceneObject m_expiredText = null!;
    [Bound] private SceneObject m_chosen = null!;
    [Bound] private SceneObject m_exclamationMark = null!;
    [Bound] private ControlGroup m_dimmingGroup = null!;
    [Bound] private TextLocalizer? m_objective;
    /// <summary>
    /// Null until the first Prepare. Until then change events match no id, and the click handlers
    /// do nothing.
    /// </summary>
    private Quest? m_quest;

    protected override void OnEnable() => this.Listen(QuestsController.OnQuestChanged, quest =>
    {
        if (quest.quest_id == m_quest?.quest_id)
            Prepare(quest);
    });

    public void Prepare(Quest quest)
    {
        m_quest = quest;
        var row = QuestRules.RowOf(quest.quest_type_id);
        // Only the first objective is shown, and below only the first reward and progress value. A
        // quest must have at least one objective and one reward, or the indexing throws, while
        // missing progress counts as zero.
        var objective = QuestRules.ObjectivesOf(quest)[0];
        var canClaim = QuestsController.IsClaimable(quest);
        var (isClaimed, isExpired) = (quest.state == Quest.State.CLAIMED, quest.state == Quest.State.EXPIRED);
        m_icon.Prepare(row);
        m_name.SetTextAndArguments(row.Name);
        m_objective?.SetObjective(objective);
        m_fleetIcon.Active = objective.RequiresGuildFleet == true;
        m_playerCount.Text = quest.contributors.ToString(CultureInfo.InvariantCulture);
        m_reward.Prepare(quest.reward[0].resource.amount, quest.reward[0].resource.type, gain: true, overrideColor: true);
        // The order sets the priority: claimable beats claimed or expired, which beats selected. A
        // quest that was selected and then expired thus gets index 2, not 0.
        UIUtils.SetSprite(m_paper, s_papers[canClaim ? 1 : isClaimed || isExpired ? 2 : quest.selected ? 0 : 3]);
        UIUtils.SetSprite(m_pin, quest.selected ? "people/pinOn" : "people/pin");
        m_pin.Object.Active = !isClaimed;
        m_swing.Enabled = quest.selected && !canClaim;
        m_progress.Active = !canClaim && !isClaimed && !isExpired;
        var have = quest.progress.FirstOrDefault();
        // Progress 3 of 12 fills the bar to 0.25. The lower bound of 1 keeps a count of 0 from
        // dividing by zero, and the cast avoids integer division.
        m_bar.Jump(have / (float)Math.Max(objective.Count, 1));
        m_count.Text = QuestTexts.Progress(have, objective.Count);
        m_claimButton?.Active = canClaim;
        m_exclamationMark.Active = canClaim;
        m_claimedText.Active = isClaimed;
        m_expiredText.Active = isExpired;
        // Once the reward can be claimed, the exclamation mark takes the place of this one, and
        // the paper stops swaying under the same condition.
        m_chosen.Active = quest.selected && !canClaim;
        m_dimmingGroup.Opacity = isClaimed || isExpired ? 0.6f : 1;
    }

    public void ShowInfo()
    {
        if (m_quest != null)
            GuildQuestDialog.Create(m_quest).Show();
    }

    public void Claim()
    {
        if (m_quest != null)
            Claim(m_quest, m_reward);
    }

    /// <summary>Claims a quest's reward, which is shown flying from a label.</summary>
    public static void Claim(Quest quest, PriceLabel from) => RewardClaim.Take(quest.reward[0], () => QuestsController.Claim(quest), CanvasCameras.ToScreen(from.Transform.Position, null));
}
