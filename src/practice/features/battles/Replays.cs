using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Keeps replays of the player's last battles, and shows them and those of others.</summary>
public sealed class Replays : Feature
{
    private const int MostReplays = 20;

    /// <summary>Recordings by tag that aren't saved yet; the others are files beside the account.</summary>
    private readonly Dictionary<string, ReplayRecording> m_recordings = [];
    private readonly WriteErrorReporter m_keeper = new("A replay");
    private bool m_isLinkBroken;

    private string? Folder => Server.Options.AccountFile is { } file ? AccountFile.ReplayFolderOf(file) : null;

    protected internal override void Start()
    {
        On<WatchReplay>(message =>
        {
            if (!Session.IsInHarbour || !TryWatch(message.battle_idSpecified ? message.battle_id : null, message.battle_tag))
                Send(new WatchReplayFailed());
        });
        On<ObserveMatch>(message => Show(SpectatedBattles.Start(Session, message.@params)));
    }

    /// <summary>Shows a recorded battle; false if there is none. Only tags from the battle log, and of battles that mates have shown, lead to a file.</summary>
    private bool TryWatch(ulong? id, string? name)
    {
        if ((Get<BattleLog>().FindTag(id, name) ?? Account.Get<SharedBattleState>().Find(name)) is not { } tag || Find(tag) is not { } replay)
            return false;
        Show(ReplayMap.Create(Server, replay));
        return true;
    }

    /// <summary>
    /// Shows the battle of the link with which the game was started. Returns false without such a link, or if nobody has that battle, which the
    /// player hears in the harbour.
    /// </summary>
    public bool TryWatchLink()
    {
        var tag = Server.RequestedReplay;
        Server.RequestedReplay = null;
        m_isLinkBroken = tag != null && !TryWatch(null, tag);
        return tag != null && !m_isLinkBroken;
    }

    protected internal override void EnterHub()
    {
        if (m_isLinkBroken)
            Send(new WatchReplayFailed());
        m_isLinkBroken = false;
    }

    /// <summary>Moves the player to a map that shows a battle.</summary>
    public void Show(ReplayMap map)
    {
        Session.MoveToMap(map);
        Server.Add(map);
    }

    public void Add(string tag, ReplayRecording replay) => m_recordings[tag] = replay;

    public void Delete(string tag)
    {
        m_recordings.Remove(tag);
        if (PathOf(tag) is { } path && File.Exists(path))
            File.Delete(path);
    }

    public bool Has(string tag) => m_recordings.ContainsKey(tag) || File.Exists(PathOf(tag));

    /// <summary>The file of a replay. Tags are letters and nothing else, so none leads out of the folder.</summary>
    private string? PathOf(string tag) => Folder is { } folder && tag.Length > 0 && tag.All(char.IsAsciiLetterUpper) ? Path.Combine(folder, tag) : null;

    private ReplayRecording? Find(string tag)
    {
        if (m_recordings.TryGetValue(tag, out var replay))
        {
            replay.RecordToEnd();
            return replay;
        }
        try
        {
            return PathOf(tag) is { } path && File.Exists(path) ? ReplayRecording.Read(File.ReadAllBytes(path)) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"A replay can't be read: {e.Message}");
            return null;
        }
    }

    // The end of a battle is recorded too, so it is written when the player has gone.
    protected internal override void LeaveMap(MapInstance map)
    {
        if (map is BattleMap)
            SaveRecordings();
    }

    protected internal override void End() => SaveRecordings();

    private void SaveRecordings()
    {
        if (Folder is not { } folder || m_recordings.Count == 0)
            return;
        m_keeper.Try(() =>
        {
            Directory.CreateDirectory(folder);
            foreach (var (tag, replay) in m_recordings)
            {
                replay.RecordToEnd();
                AtomicFile.Write(PathOf(tag)!, replay.ToBytes());
            }
            m_recordings.Clear();
            // By the log's numbers: the clock, and with it the files' times, may have been wrong. Those that mates have shown go when others come.
            var (own, shown) = (Get<BattleLog>().Tags.ToList(), Account.Get<SharedBattleState>());
            foreach (var old in new DirectoryInfo(folder).GetFiles().Where(file => shown.Find(file.Name) == null)
                .OrderBy(file => own.IndexOf(file.Name) is >= 0 and var place ? place : own.Count).Skip(MostReplays))
                old.Delete();
        });
    }
}
