using Zorth.Data;
using Zorth.Engine;
using Zorth.Meta;
using Zorth.Platform;
using Zorth.Proto;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Social;

/// <summary>The guilds' regatta: a countdown before it, the start, the boats on their lanes, and the prize at its end.</summary>
public sealed class GuildRivalryView : ViewGuildTab
{
    private const string SeenId = "rivalries.seen_id";

    [Bound] private SceneObject m_getReadyView = null!;
    [Bound] private SceneObject m_lanesView = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private List<RivalryEntry> m_entries = [];
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject m_timeGroup = null!;
    [Bound] private List<CountdownTimer> m_timers = [];
    [Bound] private SceneObject m_startGroup = null!;
    [Bound] private SceneObject m_resultsGroup = null!;
    [Bound] private ControlGroup m_rewardGroup = null!;
    [Bound] private PriceLabel m_resultsReward = null!;
    [Bound] private TextLocalizer m_resultsClaimText = null!;
    [Bound] private SceneObject m_cooldown = null!;
    private uint m_rivalryID;

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(RivalryController.OnRivalryLeaderboard, Prepare);
        this.Listen(QuestsController.OnChanged, () =>
        {
            if (m_loadingSpinner.Active)
                Prepare();
        });
        Prepare();
    }

    private void Prepare()
    {
        m_getReadyView.Active = m_lanesView.Active = m_loadingSpinner.Active = false;
        foreach (var timer in m_timers)
            timer.TargetFrame = QuestsController.GuildQuestExpirationFrame;
        var controller = RivalryController.Instance;
        if (QuestsController.GuildQuestState == null || controller == null)
            m_loadingSpinner.Active = true;
        else if (controller.RivalryLeaderboard is { } board)
        {
            if (controller.OldGuildRivalryLeaderboard is { unclaimed_reward: not null } over)
                Show(over, true, false);
            else
                Show(board, false, ZorthPrefs.GetInt(SeenId) < board.rivalry_id);
        }
        else if (GroupController.Instance?.GuildInfo is { has_rivalry_group: true })
        {
            m_loadingSpinner.Active = true;
            RivalryController.RequestRivalryLeaderboard();
        }
        else
            m_getReadyView.Active = true;
    }

    private void Show(GuildRivalryLeaderboard board, bool isOver, bool isNew)
    {
        m_rivalryID = board.rivalry_id;
        m_lanesView.Active = true;
        var most = Math.Max(board.entries.Select(entry => entry.quests_completed).DefaultIfEmpty().Max(), 1);
        // As many as there are, and no more than there are lanes.
        for (var i = 0; i < m_entries.Count; i++)
        {
            m_entries[i].Object.Active = i < board.entries.Count;
            if (i < board.entries.Count)
                m_entries[i].Prepare(board.entries[i], isNew ? 0 : board.entries[i].quests_completed / (float)most * (isOver ? 1 : 0.94f));
        }
        m_title.TextID = isOver ? "MI_GUILD_RIVALRY_OVER" : "MT_GUILD_REGATTA";
        m_text.TextID = isNew ? "MI_GUILD_REGATTA_STARTS" : "MI_GUILD_REGATTA";
        m_text.Object.Active = !isOver;
        m_timeGroup.Active = !isOver && !isNew;
        m_startGroup.Active = isNew;
        m_resultsGroup.Active = isOver;
        m_cooldown.Active = board.reward_cooldown;
        m_rewardGroup.Opacity = board.reward_cooldown ? 0.5f : 1;
        m_resultsReward.Prepare(board.entries.FindLast(RivalryEntry.IsOwn)?.guild_token_reward ?? 0, ResourceType.Type.SC_GUILD, gain: true, overrideColor: true, showIconWhenZero: true);
        m_resultsClaimText.TextID = board.reward_cooldown ? "MB_NEXT" : "MB_CLAIM";
    }

    public void MarkRivalrySeen()
    {
        ZorthPrefs.SetInt(SeenId, (int)m_rivalryID);
        Prepare();
    }

    public void ClaimRivalryReward() => RivalryController.Instance?.ClaimRivalryLeaderboard(m_rivalryID);
}
