/*
 * Draws the quest board anew from QuestsController whenever the quests or their selection change.
 * Prepare does all of this: it picks one of four states (loading, no board left, quests in play,
 * board ready to claim) and then fills the matching page. It keeps the board in m_board, which
 * ClaimBoard, ShowTopContributorsDialog and the debug action use later. m_requestedBoard remembers
 * for which board the contributors were last prepared, so that repeated calls don't start that
 * list over.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>The page with the guild's quest board. When all quests are claimed, it shows the board's own reward and the contributors.</summary>
public sealed class GuildQuestsView : ViewGuildTab
{
    /// <summary>From this board level on the text for the difficulty stays the same.</summary>
    private const uint HighestDifficulty = 5;

    [Bound] private SceneObject m_questListPage = null!;
    [Bound] private SceneObject m_boardClaimPage = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private SceneObject m_allDone = null!;
    [Bound] private List<GuildQuest> m_quests = [];
    [Bound] private SceneObject m_facts = null!;
    [Bound] private TextLocalizer m_objective = null!;
    [Bound] private TextLocalizer m_boardNumber = null!;
    [Bound] private PriceLabel m_boardReward = null!;
    [Bound] private List<CountdownTimer> m_timers = [];

    /// <summary>Shown with the time until the next board, or instead of it when that board waits already.</summary>
    [Bound] private List<SceneObject> m_nextIn = [];
    [Bound] private List<SceneObject> m_nextWaits = [];
    [Bound] private Pips m_boardProgress = null!;
    [Bound] private Label m_done = null!;
    [Bound] private TextLocalizer m_selectedCount = null!;
    [Bound] private SceneObject m_expiredGroup = null!;
    [Bound] private TextLocalizer m_boardClaimNumber = null!;
    [Bound] private PriceLabel m_boardClaimReward = null!;
    [Bound] private BoardContributorsList m_contributors = null!;
    private GuildQuestBoard? m_board;
    /// <summary>
    /// Level and epoch together identify a board. OnEnable sets this to null, so the contributors
    /// are prepared afresh each time the page opens.
    /// </summary>
    private (uint, ulong)? m_requestedBoard;

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(QuestsController.OnChanged, Prepare);
        this.Listen(QuestsController.OnSelectionChanged, Prepare);
        m_requestedBoard = null;
        Prepare();
        // m_board is read when the action is chosen, so it acts on the board shown at that time.
        // FindAll makes a separate list, which keeps the loop independent of changes to the
        // board's own list.
        DebugMenu.AddAction(this, "Complete board", () => m_board?.quests.FindAll(quest => quest.state is Quest.State.NEW or Quest.State.IN_PROGRESS).ForEach(QuestsController.DebugComplete));
        AtEnd(() => DebugMenu.Remove(this));
    }

    private void Prepare()
    {
        var board = m_board = QuestsController.ActiveGuildQuestBoard;
        // Without a board the comparison yields false. A board with no quests counts as claimed,
        // since TrueForAll holds for an empty list.
        var isClaimed = board?.quests.TrueForAll(quest => quest.state == Quest.State.CLAIMED) == true;
        // A missing state means that data is still to come; a state without an active board means
        // that there is nothing left to do. The two signs therefore exclude each other.
        m_loadingSpinner.Active = QuestsController.GuildQuestState == null;
        m_allDone.Active = board == null && QuestsController.GuildQuestState != null;
        m_questListPage.Active = m_facts.Active = board != null && !isClaimed;
        m_boardClaimPage.Active = isClaimed;
        foreach (var timer in m_timers)
            timer.TargetFrame = QuestsController.GuildQuestExpirationFrame;
        m_nextIn.ForEach(sign => sign.Active = !QuestsController.IsNextBoardWaiting);
        m_nextWaits.ForEach(sign => sign.Active = QuestsController.IsNextBoardWaiting);
        // Everything above also has to be right without a board, such as the timers and the signs
        // for the next one. Everything below reads the board.
        if (board == null)
            return;
        // Matches a list of exactly one reward whose resource amount is above zero. An empty list,
        // two rewards or an amount of 0 give null, and both labels are hidden.
        var reward = board.reward is [{ resource: { amount: > 0 } only }] ? only : null;
        foreach (var label in (PriceLabel[])[m_boardReward, m_boardClaimReward])
        {
            label.Object.Active = reward != null;
            if (reward != null)
                label.Prepare(reward.amount, reward.type, overrideColor: true, largeIcon: true);
        }
        if (isClaimed)
        {
            m_boardClaimNumber.SetArguments(board.level);
            // Prepare also runs on mere changes of the selection. Without this test the list would
            // be prepared again each time.
            if (m_requestedBoard != (board.level, board.epoch))
                m_contributors.Prepare(board);
            m_requestedBoard = (board.level, board.epoch);
            return;
        }
        // There may be fewer quests than places on the board.
        for (var i = 0; i < m_quests.Count; i++)
        {
            // Quests beyond the number of places get no entry, though the counts below include
            // them.
            m_quests[i].Object.Active = i < board.quests.Count;
            if (i < board.quests.Count)
                m_quests[i].Prepare(board.quests[i]);
        }
        var claimed = board.quests.Count(quest => quest.state == Quest.State.CLAIMED);
        m_boardNumber.SetArguments(board.level);
        // Level 3 gives MI_QUEST_DIFFICULTY_3, and level 8 gives MI_QUEST_DIFFICULTY_5. A higher
        // limit needs a text for each added level.
        m_objective.SetArguments(new LocalizedText("MI_QUEST_DIFFICULTY_" + Math.Min(board.level, HighestDifficulty).ToString(CultureInfo.InvariantCulture)));
        (m_boardProgress.Count, m_boardProgress.Filled) = (board.quests.Count, claimed);
        m_done.Text = string.Create(CultureInfo.InvariantCulture, $"{claimed} / {board.quests.Count}");
        m_expiredGroup.Active = board.quests.Exists(quest => quest.state == Quest.State.EXPIRED);
        ShowSelection(m_selectedCount);
    }

    /// <summary>Shows how many quests are selected, and how many can be.</summary>
    public static void ShowSelection(TextLocalizer label)
    {
        // GuildQuestDialog uses this too, so that page and dialog show the same numbers. The
        // colour is yellow from the first selected quest on.
        label.SetArguments(QuestsController.SelectedQuests.Count, QuestsController.QuestSelectionLimit);
        label.Text.Colour = QuestsController.SelectedQuests.Count > 0 ? ZorthColors.yellow : Colour.Parse("#FF7A66");
    }

    public void ClaimBoard()
    {
        // With a reward, the claim is handed to RewardClaim.Take as a callback, along with the
        // label's place on the screen. A board without one is claimed directly, as it would
        // otherwise stay on the claim page.
        if (m_board?.reward.FirstOrDefault() is { } reward)
            RewardClaim.Take(reward, QuestsController.ClaimActiveBoard, CanvasCameras.ToScreen(m_boardClaimReward.Transform.Position, null));
        else
            QuestsController.ClaimActiveBoard();
    }

    public void ShowTopContributorsDialog()
    {
        if (m_board != null)
            TopContributorsDialog.Create(m_board).Show();
    }
}
