/*
 * Shows one view of the guild rivalry at a time: a spinner, the wait for a group, the race or the
 * results. Prepare hides them all and picks one from the state of the controllers, and it runs
 * again on their events. ShowRace and ShowResults both go through Show, which fills the entries
 * and keeps the board's id in m_rivalryID. MarkRivalrySeen and ClaimRivalryReward refer to that
 * id, so they act on the board that was last shown.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>The page with the guilds' rivalry: first a countdown, then a boat for each guild that shows its standing, and at the end the results and the prize.</summary>
public sealed class GuildRivalryView : ViewGuildTab
{
    /// <summary>
    /// The preference that holds the id of the last rivalry whose start the player has
    /// acknowledged.
    /// </summary>
    private const string SeenId = "rivalries.seen_id";

    /// <summary>How far the leading boat is on its lane. It never reaches the finish before the end of the week.</summary>
    private const float LeaderPosition = 0.94f;

    [Bound] private SceneObject m_getReadyView = null!;
    [Bound] private SceneObject m_lanesView = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private List<RivalryEntry> m_entries = [];
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject m_timeGroup = null!;
    [Bound] private List<CountdownTimer> m_timers = [];
    [Bound] private SceneObject m_startGroup = null!;
    [Bound] private SceneObject m_resultsView = null!;
    [Bound] private List<RivalryEntry> m_resultsEntries = [];
    [Bound] private List<RivalryStep> m_resultsSteps = [];
    [Bound] private ControlGroup m_rewardGroup = null!;
    [Bound] private PriceLabel m_resultsReward = null!;
    [Bound] private TextLocalizer m_resultsClaimText = null!;
    [Bound] private List<SceneObject> m_cooldowns = [];
    private uint m_rivalryID;

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(RivalryController.OnRivalryLeaderboard, Prepare);
        this.Listen(GroupController.OnGroupChanged, _ => Prepare());
        this.Listen(GroupController.OnGroupJoined, _ => Prepare());
        this.Listen(QuestsController.OnChanged, () =>
        {
            // Quest news matters here while the page is waiting, since Prepare needs the quest
            // state before it can show a view.
            if (m_loadingSpinner.Active)
                Prepare();
        });
        Prepare();
    }

    /// <summary>
    /// The order of the cases is their priority. Unclaimed results of the old rivalry come before
    /// the current race, so the player sees them first. A guild that has a group but no leaderboard
    /// yet requests it and keeps the spinner; the answer's event calls this again. Without a group,
    /// the countdown is shown.
    /// </summary>
    private void Prepare()
    {
        m_getReadyView.Active = m_lanesView.Active = m_resultsView.Active = m_loadingSpinner.Active = false;
        foreach (var timer in m_timers)
            timer.TargetFrame = QuestsController.GuildQuestExpirationFrame;
        var controller = RivalryController.Instance;
        if (QuestsController.GuildQuestState == null || controller == null)
            m_loadingSpinner.Active = true;
        else if (controller.RivalryLeaderboard is { } board)
        {
            if (controller.OldGuildRivalryLeaderboard is { unclaimed_reward: not null } over)
                ShowResults(over);
            else
                ShowRace(board, ZorthPrefs.GetInt(SeenId) < board.rivalry_id);
        }
        else if (GroupController.Instance?.GuildInfo is { has_rivalry_group: true })
        {
            m_loadingSpinner.Active = true;
            RivalryController.RequestRivalryLeaderboard();
        }
        else
            m_getReadyView.Active = true;
    }

    /// <param name="positionOf">Returns how far a guild's boat is on its lane, from 0 to 1; null for none.</param>
    private void Show(GuildRivalryLeaderboard board, List<RivalryEntry> entries, Func<GuildRivalryEntry, float?> positionOf)
    {
        m_rivalryID = board.rivalry_id;
        m_cooldowns.ForEach(sign => sign.Active = board.reward_cooldown);
        // There may be fewer guilds than lanes, or more.
        for (var i = 0; i < entries.Count; i++)
        {
            // Surplus lanes are hidden, and guilds beyond the last lane are left out.
            entries[i].Object.Active = i < board.entries.Count;
            if (i < board.entries.Count)
                entries[i].Prepare(board.entries[i], positionOf(board.entries[i]));
        }
    }

    /// <summary>
    /// A new rivalry is one whose id is above the stored one. Its boats all wait at 0 and the start
    /// group replaces the time, until MarkRivalrySeen stores the id.
    /// </summary>
    private void ShowRace(GuildRivalryLeaderboard board, bool isNew)
    {
        m_lanesView.Active = true;
        // At least 1, so the division below works when no guild has finished a quest, and
        // DefaultIfEmpty covers a board without guilds. With 8, 4 and 0 quests the boats stand at
        // 0.94, 0.47 and 0.
        var maxQuests = Math.Max(board.entries.Select(entry => entry.quests_completed).DefaultIfEmpty().Max(), 1);
        Show(board, m_entries, entry => isNew ? 0 : entry.quests_completed / (float)maxQuests * LeaderPosition);
        m_text.TextID = isNew ? "MI_GUILD_REGATTA_STARTS" : "MI_GUILD_REGATTA";
        m_timeGroup.Active = !isNew;
        m_startGroup.Active = isNew;
    }

    private void ShowResults(GuildRivalryLeaderboard board)
    {
        m_resultsView.Active = true;
        // Results have no lanes, so the entries get no position.
        Show(board, m_resultsEntries, _ => null);
        // Steps follow the order of the board's entries. A step without a guild gets null and has
        // to cope with it.
        for (var i = 0; i < m_resultsSteps.Count; i++)
            m_resultsSteps[i].Prepare(board.entries.ElementAtOrDefault(i));
        m_rewardGroup.Opacity = board.reward_cooldown ? 0.5f : 1;
        // 0 if the player's guild isn't on the board. The icon is shown even then.
        m_resultsReward.Prepare(board.entries.FindLast(RivalryEntry.IsOwn)?.guild_token_reward ?? 0, ResourceType.Type.SC_GUILD, gain: true, overrideColor: true, showIconWhenZero: true);
        m_resultsClaimText.TextID = board.reward_cooldown ? "MB_NEXT" : "MB_CLAIM";
    }

    public void MarkRivalrySeen()
    {
        // The stored id now equals the board's, so Prepare no longer takes the rivalry for new and
        // shows the race.
        ZorthPrefs.SetInt(SeenId, (int)m_rivalryID);
        Prepare();
    }

    public void ClaimRivalryReward()
    {
        if (RivalryController.Instance is not { } controller)
            return;
        // Sound and effect need a prize above 0 and no cooldown. The amount is read from the label
        // that ShowResults filled. The comparison with false also rules out a missing leaderboard.
        if (m_resultsReward.Cost is { Value: > 0 } prize && controller.OldGuildRivalryLeaderboard?.reward_cooldown == false)
        {
            AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
            EffectController.Instance?.Spawn(prize.Type, CanvasCameras.ToScreen(m_resultsReward.Transform.Position, null), (uint)prize.Value);
        }
        // Sent with or without a prize or cooldown; the test above governs just the effects.
        controller.ClaimRivalryLeaderboard(m_rivalryID);
    }
}
