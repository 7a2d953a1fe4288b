/*
 * Runs a dialog around one quest, which Create stores in m_quest. OnEnable subscribes to the
 * controller's events, draws the quest through Prepare and puts the contributors' part into its
 * loading state. OnQuestContributors ends that state, either at once with an answer already known
 * or later through the event. Prepare decides which buttons are visible, while ShowLoading and
 * OnQuestContributors decide whether the claim button reacts. Rows are filled from m_contributors
 * by index, so that list and the scroll's count have to change together.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>Shows one of the guild's quests, who has contributed to it and the player's reward. Lets the player select the quest or claim the reward.</summary>
public sealed class GuildQuestDialog : MembersDialog
{
    [Bound] private GuildQuest m_paper = null!;
    [Bound] private SceneObject m_selectButton = null!;
    [Bound] private SceneObject m_deselectButton = null!;
    [Bound] private ControlGroup m_claimButton = null!;
    [Bound] private TextLocalizer m_selectedCount = null!;
    [Bound] private RecyclingScroll m_contributorsScroll = null!;
    [Bound] private PinnedRow m_ownEntry = null!;
    [Bound] private SceneObject m_noContributors = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private SceneObject m_totalRewardsGroup = null!;
    [Bound] private PriceLabel m_totalReward = null!;
    [Bound] private Label m_totalTrophies = null!;
    private Quest m_quest = new();
    private List<QuestContribution> m_contributors = [];

    public static GuildQuestDialog Create(Quest quest)
    {
        var dialog = GetInstance<GuildQuestDialog>(DialogAssets.Require(nameof(GuildQuestDialog)));
        dialog.m_quest = quest;
        return dialog;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // The handler reads both fields when a row is filled and not when it is registered, so one
        // registration also serves lists and quests that arrive later.
        m_contributorsScroll.OnPopulate += (row, index) => row.Require<QuestContributorEntry>().Prepare(m_contributors[index], m_quest);
    }

    protected override void OnEnable()
    {
        this.Listen(QuestsController.OnQuestChanged, quest =>
        {
            // The event also reports other quests. Ids are compared, as the message may carry a
            // new object for the same quest.
            if (quest.quest_id == m_quest.quest_id)
                Prepare(quest);
        });
        this.Listen(QuestsController.OnChanged, TakeNewQuest);
        this.Listen(QuestsController.OnSelectionChanged, () => GuildQuestsView.ShowSelection(m_selectedCount));
        this.Listen(QuestsController.OnContributors, OnQuestContributors);
        DebugMenu.AddAction(this, "Complete this quest", () =>
        {
            QuestsController.DebugComplete(m_quest);
            QuestsController.RequestContributors(m_quest);
        });
        AtEnd(() => DebugMenu.Remove(this));
        Prepare(m_quest);
        // Comes before the look at known contributors: the other way round it would empty the list
        // again and leave the claim button inert.
        ShowLoading();
        if (QuestsController.GetContributors(m_quest) is { } known)
            OnQuestContributors(known);
    }

    /// <summary>Each day the server sends all quests anew. Who claimed the old one here would find its reward on the board once more.</summary>
    private void TakeNewQuest()
    {
        var quest = QuestsController.FindQuest(m_quest.quest_id);
        // The same object means that nothing was replaced. Null goes on from here, because a quest
        // that has left the board still needs its final state.
        if (quest == m_quest)
            return;
        // Its board is over. What was done there and not fetched has been paid.
        if (quest == null && m_quest.state != Quest.State.CLAIMED)
            m_quest.state = QuestsController.IsClaimable(m_quest) ? Quest.State.CLAIMED : Quest.State.EXPIRED;
        // Without a successor the old quest is drawn again. As CLAIMED or EXPIRED it is no longer
        // open, so the buttons for selecting and deselecting disappear.
        Prepare(quest ?? m_quest);
    }

    private void Prepare(Quest quest)
    {
        m_quest = quest;
        m_paper.Prepare(quest);
        var canClaim = QuestsController.IsClaimable(quest);
        // The "or" belongs to the pattern after "is", so !canClaim applies to both states. A
        // claimable quest is thus never open, and the claim button excludes the other two.
        var isOpen = !canClaim && quest.state is Quest.State.NEW or Quest.State.IN_PROGRESS;
        m_claimButton.Object.Active = canClaim;
        m_selectButton.Active = isOpen && !quest.selected;
        m_deselectButton.Active = isOpen && quest.selected;
        GuildQuestsView.ShowSelection(m_selectedCount);
    }

    /// <summary>Shows a spinner until the contributors are known. The player's reward depends on them, so it can't be claimed before.</summary>
    private void ShowLoading()
    {
        m_contributors = [];
        m_contributorsScroll.Prepare(0);
        m_ownEntry.Index = -1;
        m_loadingSpinner.Active = true;
        m_noContributors.Active = m_totalRewardsGroup.Active = false;
        UIUtils.SetInteractable(m_claimButton, false);
    }

    /// <summary>
    /// Also called directly from OnEnable, so it must work for a first answer as well as for a
    /// repeated one.
    /// </summary>
    private void OnQuestContributors(QuestContributors answer)
    {
        if (answer.quest_id != m_quest.quest_id)
            return;
        // Members without progress are left out, so a player who has done nothing gets no entry of
        // their own below, and neither bonus nor trophies.
        m_contributors = [.. answer.contribs.Where(line => line.progress > 0).OrderBy(line => line.rank)];
        m_loadingSpinner.Active = false;
        m_noContributors.Active = m_contributors.Count == 0;
        UIUtils.SetInteractable(m_claimButton, true);
        m_contributorsScroll.Prepare(m_contributors.Count);
        m_contributorsScroll.ForceUpdate(true);
        // FindIndex gives -1 when the player isn't listed, the same value with which ShowLoading
        // clears the pinned row.
        m_ownEntry.Index = m_contributors.FindIndex(line => line.user_id == PlayedMap.PlayerID);
        var own = m_ownEntry.Index >= 0 ? m_contributors[m_ownEntry.Index] : null;
        if (own != null)
            m_ownEntry.Row<QuestContributorEntry>().Prepare(own, m_quest);
        // Needs a quest with at least one reward, the first of which is a resource.
        var reward = m_quest.reward[0].resource;
        m_totalRewardsGroup.Active = true;
        // A bonus is added if its type is that of the quest's reward: 100 with a bonus of 20 of
        // the same type shows 120, while a bonus of another type leaves 100.
        m_totalReward.Prepare(reward.amount + (own?.bonus_resources.Find(bonus => bonus.type == reward.type)?.amount ?? 0), reward.type, overrideColor: true);
        m_totalTrophies.Text = $"{own?.trophies ?? 0}";
    }

    private static ConfirmationDialog ShowMessage(string title, string text, string button)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle(title);
        dialog.SetText(text);
        dialog.SetButtonText(button);
        dialog.SetOkToClose();
        dialog.Show();
        return dialog;
    }

    /// <summary>
    /// With none or one selected, anyone may add a quest. With two, the third place needs premium
    /// and others get the offer. With three, nobody can add more. These bounds are literals,
    /// whereas ShowSelection displays QuestSelectionLimit, so keep them in step.
    /// </summary>
    public void SelectQuest()
    {
        var chosen = QuestsController.SelectedQuests.Count;
        if (chosen >= 3)
        {
            ShowMessage("MT_CANT_SELECT", "MI_GUILD_QUESTS_THREE", "MB_OK");
        }
        else if (chosen < 2 || Account.Current.IsPremium())
        {
            Pop();
            QuestsController.SelectQuest(m_quest);
        }
        else
        {
            ShowMessage("MT_VIP_REQUIRED", "MI_VIP_GUILD_QUESTS", "MB_GET_VIP_NOW").SetOk(() =>
            {
                PopAll();
                Doors.Open("premium", "GuildQuestVIPUpsell");
            });
        }
    }

    public void Deselect() => QuestsController.DeselectQuest(m_quest);

    /// <summary>
    /// Tests nothing itself: Prepare shows the claim button for claimable quests, and it reacts
    /// once OnQuestContributors has filled m_totalReward, which is passed on here.
    /// </summary>
    public void ClaimQuest()
    {
        Pop();
        GuildQuest.Claim(m_quest, m_totalReward);
    }
}
