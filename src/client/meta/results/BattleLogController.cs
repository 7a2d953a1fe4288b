using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Proto;

namespace Zorth.Client.Meta.Results;

/// <summary>Requests the player's past battles from the server, page by page, and the details of single ones.</summary>
public sealed class BattleLogController : SingletonBehaviour<BattleLogController>
{
    public static readonly ZorthEvent OnChanged = new();
    /// <summary>Raised with the details of a battle.</summary>
    public static readonly ZorthEvent<BattleInfo> OnInfo = new();
    public static readonly ZorthEvent OnReplayFailed = new();

    private readonly List<BattleHistory.Entry> m_entries = [];
    private uint m_nextPage;
    private uint? m_awaitedPage;
    private bool m_isComplete;

    /// <summary>The battles that have been loaded so far, the newest first.</summary>
    public IReadOnlyList<BattleHistory.Entry> Entries => m_entries;

    public bool IsWaiting => m_awaitedPage != null;

    protected override void OnStart()
    {
        this.Listen<BattleHistory>(OnHistory);
        this.Listen<ReloadBattleHistory>(OnReload);
        this.Listen<BattleInfo>(OnInfo.Invoke);
        this.Listen<WatchReplayFailed>(_ =>
        {
            Observing.Current.ObservePlayerName = null;
            OnReplayFailed.Invoke();
            Refusal.Tell("MI_REPLAY_FAILED");
        });
    }

    /// <summary>Requests the next page, unless one is being loaded or there are no more.</summary>
    public void AskForMore()
    {
        if (m_awaitedPage != null || m_isComplete)
            return;
        m_awaitedPage = m_nextPage;
        RealtimeConnection.Send(new GetBattleHistory { page = m_nextPage });
    }

    /// <summary>Adds a page to the list. Pages that other classes have requested are ignored.</summary>
    private void OnHistory(BattleHistory message)
    {
        if (message.page != m_awaitedPage)
            return;
        m_awaitedPage = null;
        m_nextPage++;
        m_isComplete = message.entries.Count == 0;
        m_entries.AddRange(message.entries.OrderByDescending(entry => entry.timestamp));
        OnChanged.Invoke();
    }

    private void OnReload(ReloadBattleHistory message)
    {
        m_entries.Clear();
        (m_nextPage, m_awaitedPage, m_isComplete) = (0, null, false);
        AskForMore();
        OnChanged.Invoke();
    }

    public static void AskForInfo(ulong battle) => RealtimeConnection.Send(new GetBattleInfo { battle_id = battle });

    /// <summary>Asks the server to play the recording of a battle. The camera will follow the player's own ship.</summary>
    public static void WatchReplay(ulong battle)
    {
        Observing.Current.ObservePlayerName = PlayerName.Name;
        RealtimeConnection.Send(new WatchReplay { battle_id = battle });
    }

    /// <summary>Shares a battle with the guild.</summary>
    internal static void Share(ulong guild, string tag, string text) => RealtimeConnection.Send(new BattleShare { group_id = guild, battle_tag = tag, text = text });
}
