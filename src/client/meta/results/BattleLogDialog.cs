/*
 * Shows the entries of BattleLogController in a recycling scroll. OnEnable takes the controller,
 * listens for its changes and asks for a first batch if it has no entries; each change makes
 * Refresh size the scroll anew, and OnPopulate then fills a row by its index in Entries. OnUpdate
 * handles loading near the end, the spinner and the notice for an empty list.
 */
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Results;

/// <summary>Lists the player's past battles, the newest first. More are loaded as the list is scrolled.</summary>
public sealed class BattleLogDialog : Dialog
{
    private const float EndOfList = 0.01f;

    [Bound] private RecyclingScroll m_scrollRect = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private SceneObject m_empty = null!;
    private BattleLogController? m_log;

    public static BattleLogDialog Create() => GetInstance<BattleLogDialog>(DialogAssets.Require(nameof(BattleLogDialog)));

    [Door("log")]
    private static void Open() => Create().Show();

    /// <summary>
    /// Relies on OnEnable having set m_log; while it is null, Refresh gives the scroll a count of
    /// 0.
    /// </summary>
    protected override void OnCreate() => m_scrollRect.OnPopulate += (row, index) => row.Require<BattleLogEntry>().Prepare(m_log!.Entries[index]);

    protected override void OnEnable()
    {
        m_log = BattleLogController.Instance;
        this.Listen(BattleLogController.OnChanged, Refresh);
        if (m_log is { Entries.Count: 0 })
            m_log.AskForMore();
        Refresh();
    }

    private void Refresh()
    {
        m_scrollRect.Prepare(m_log?.Entries.Count ?? 0, false);
        m_scrollRect.ForceUpdate(true);
    }

    protected override void OnUpdate()
    {
        if (m_log is not { } log)
            return;
        // Runs on every update spent near the end, so AskForMore gets called repeatedly there, not
        // once per arrival.
        if (m_scrollRect.VerticalPosition < EndOfList)
            log.AskForMore();
        m_loadingSpinner.Active = log.IsWaiting;
        m_empty.Active = log is { IsWaiting: false, Entries.Count: 0 };
    }
}
