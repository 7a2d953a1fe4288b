using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Stores replays of the player's last battles, and lets the player watch these, shared ones and running battles.</summary>
[HubOrder(HubStep.Replays)]
public sealed class Replays : Feature
{
    private const int MaxReplays = 20;

    /// <summary>Recordings that aren't saved yet, by the battle's tag; the others are files beside the account.</summary>
    private readonly Dictionary<string, ReplayRecording> m_recordings = [];
    private readonly WriteErrorReporter m_errorReporter = new("A replay");

    /// <summary>True if the game was started with a link to a battle that can't be shown, and the client wasn't informed yet.</summary>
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

    /// <summary>Shows a recorded battle, found by its id or else its tag; returns false if there is none. Only battles in the player's log or shared in the guild are opened.</summary>
    private bool TryWatch(ulong? id, string? sentTag)
    {
        if ((Get<BattleLog>().FindTag(id, sentTag) ?? Account.Get<SharedBattleState>().Find(sentTag)) is not { } tag || Find(tag) is not { } replay)
            return false;
        Show(ReplayMap.Create(Server, replay));
        return true;
    }

    /// <summary>
    /// Shows the battle of the link with which the game was started. Returns false if there is no such link, or no such battle; in that case the
    /// player gets a message in the harbour.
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

    /// <summary>Adds the replay of a battle, which is saved when the player leaves the battle.</summary>
    public void Add(string tag, ReplayRecording replay) => m_recordings[tag] = replay;

    public void Delete(string tag)
    {
        m_recordings.Remove(tag);
        if (PathOf(tag) is { } path && File.Exists(path))
            File.Delete(path);
    }

    public bool Has(string tag) => m_recordings.ContainsKey(tag) || File.Exists(PathOf(tag));

    /// <summary>Returns the path of a replay's file; null if there is no folder, or the tag isn't valid. Only letters are, so that no tag leads out of the folder.</summary>
    private string? PathOf(string tag) => Folder is { } folder && tag.Length > 0 && tag.All(char.IsAsciiLetterUpper) ? Path.Combine(folder, tag) : null;

    /// <summary>Finds a replay by its tag; null if there is none that can be read.</summary>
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

    // Saved when the player leaves, since the end of the battle is recorded too.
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
        m_errorReporter.Try(() =>
        {
            Directory.CreateDirectory(folder);
            foreach (var (tag, replay) in m_recordings)
            {
                replay.RecordToEnd();
                AtomicFile.Write(PathOf(tag)!, replay.ToBytes());
            }
            m_recordings.Clear();
            // Deletes the oldest, by their place in the log, since file times depend on the clock. Battles that were lately shared in the guild are kept.
            var (loggedTags, shared) = (Get<BattleLog>().Tags.ToList(), Account.Get<SharedBattleState>());
            foreach (var old in new DirectoryInfo(folder).GetFiles().Where(file => shared.Find(file.Name) == null)
                .OrderBy(file => loggedTags.IndexOf(file.Name) is >= 0 and var index ? index : loggedTags.Count).Skip(MaxReplays))
                old.Delete();
        });
    }
}
