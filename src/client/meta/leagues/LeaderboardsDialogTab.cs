using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A page with one leaderboard. It opens at the player's own row, which stays at the edge when the list is scrolled away from it.</summary>
public class LeaderboardsDialogTab : DialogTab
{
    [Bound] private Leaderboard.Type m_type;
    [Bound] private RecyclingScroll m_scrollRect = null!;
    [Bound] private PinnedRow m_ownEntry = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private Label? m_ownPlace;
    private bool m_requestPending;
    private bool m_hasScrolledToOwn;

    protected RecyclingScroll Scroll => m_scrollRect;

    protected float EntryHeight { get; private set; }

    protected IReadOnlyList<Leaderboard.Entry> Entries { get; private set; } = [];

    protected override void OnCreate()
    {
        EntryHeight = m_scrollRect.EntryTemplate.Rect.Height;
        m_scrollRect.OnPopulate += (row, index) => PrepareEntry(row.Require<ILeaderboardEntryBase>(), Entries[index]);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(LeaderboardsController.OnLeaderboardData, Refresh);
        m_hasScrolledToOwn = false;
        // Waits until the player's guild is known. Otherwise its row can't be found.
        m_requestPending = m_type == Leaderboard.Type.GLOBAL_GUILD && GroupController.Instance is not { GuildStateInitialized: true };
        if (!m_requestPending)
            RequestLeaderboardData();
        m_loadingSpinner.Active = true;
        Refresh(m_type);
        // So far the list shows old data. It scrolls to the player's row again when the new data comes.
        m_hasScrolledToOwn = false;
    }

    protected virtual void RequestLeaderboardData() => LeaderboardsController.Ask(m_type);

    protected override void OnUpdate()
    {
        if (m_requestPending && GroupController.Instance is { GuildStateInitialized: true })
        {
            m_requestPending = false;
            RequestLeaderboardData();
        }
    }

    private void Refresh(Leaderboard.Type type)
    {
        if (type != m_type || LeaderboardsController.Instance?.Leaderboards.GetValueOrDefault(type) is not { } entries)
            return;
        Entries = entries;
        var row = m_ownEntry.Row<ILeaderboardEntryBase>();
        var own = m_ownEntry.Index = entries.FindIndex(row.IsOwn);
        m_scrollRect.Prepare(entries.Count, false);
        m_scrollRect.ForceUpdate(true);
        if (own >= 0)
            PrepareEntry(row, entries[own]);
        if (m_ownPlace != null)
            m_ownPlace.Text = own >= 0 ? $"{entries[own].rank}." : "-";
        Refreshed();
        m_loadingSpinner.Active = false;
        // Only once, so that updates don't move the list.
        if (!m_hasScrolledToOwn)
            m_scrollRect.ScrollTo(Math.Max(own, 0));
        m_hasScrolledToOwn = true;
    }

    protected virtual void PrepareEntry(ILeaderboardEntryBase row, Leaderboard.Entry entry) => row.Prepare(entry, m_type, null);

    /// <summary>Called after the list was updated.</summary>
    protected virtual void Refreshed() { }
}
