using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Leagues;

/// <summary>One board. It opens at the player's own row, which stays at the edge when it is scrolled away.</summary>
public class LeaderboardsDialogTab : DialogTab
{
    [Bound] private Leaderboard.Type m_type;
    [Bound] private RecyclingScroll m_scrollRect = null!;
    [Bound] private SceneObject m_ownEntry = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private Label? m_ownPlace;
    private int m_ownEntryIndex = -1;
    private bool m_requestPending;
    private bool m_isAtOwn;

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
        m_isAtOwn = false;
        // The own guild must be known, or its row can't be found.
        m_requestPending = m_type == Leaderboard.Type.GLOBAL_GUILD && GroupController.Instance is not { GuildStateInitialized: true };
        if (!m_requestPending)
            RequestLeaderboardData();
        m_loadingSpinner.Active = true;
        Refresh(m_type);
        // What is still known of the last look may have the own row elsewhere, or not at all.
        m_isAtOwn = false;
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
        var row = m_ownEntry.Require<ILeaderboardEntryBase>();
        m_ownEntryIndex = entries.FindIndex(row.IsOwn);
        m_scrollRect.Prepare(entries.Count, false);
        m_scrollRect.ForceUpdate(true);
        if (m_ownEntryIndex >= 0)
            PrepareEntry(row, entries[m_ownEntryIndex]);
        if (m_ownPlace != null)
            m_ownPlace.Text = m_ownEntryIndex >= 0 ? $"{entries[m_ownEntryIndex].rank}" : "-";
        Refreshed();
        m_loadingSpinner.Active = false;
        // Later pages leave the list where the player has scrolled it.
        if (!m_isAtOwn)
            m_scrollRect.ScrollTo(Math.Max(m_ownEntryIndex, 0));
        m_isAtOwn = true;
    }

    protected virtual void PrepareEntry(ILeaderboardEntryBase row, Leaderboard.Entry entry) => row.Prepare(entry, m_type, null);

    protected virtual void Refreshed() { }

    /// <summary>Keeps the own row at the edge behind which it lies.</summary>
    protected override void OnLateUpdate()
    {
        var (top, view) = (EntryHeight * m_ownEntryIndex - m_scrollRect.Content!.AnchoredPosition.Y, m_scrollRect.Viewport.Height);
        var (isAbove, isBelow) = (top < 0, top + EntryHeight > view + 1);
        m_ownEntry.Active = m_ownEntryIndex >= 0 && (isAbove || isBelow);
        if (m_ownEntry.Active)
            m_ownEntry.Rect.MoveToInset(isAbove ? RectEdge.Top : RectEdge.Bottom, 0);
    }
}
