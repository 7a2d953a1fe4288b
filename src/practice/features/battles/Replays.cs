using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Keeps replays of the player's last battles, and shows them and those of others.</summary>
public sealed class Replays : Feature
{
    private const int Kept = 20;

    /// <summary>Films of this session; older ones lie beside the account.</summary>
    private readonly Dictionary<string, ReplayRecording> m_films = [];
    private readonly FileKeeper m_keeper = new("A replay");
    private bool m_isLinkDead;

    private string? Folder => Server.Options.AccountFile is { } file ? AccountFile.ReplayFolderOf(file) : null;

    protected internal override void Start()
    {
        On<WatchReplay>(message =>
        {
            if (!Session.IsInHarbour || !Watch(message.battle_idSpecified ? message.battle_id : null, message.battle_tag))
                Send(new WatchReplayFailed());
        });
        On<ObserveMatch>(message => Show(SpectatedBattle.Of(Session, message.@params)));
    }

    /// <summary>Only tags of the log book, and of battles that mates have shown, lead to a file.</summary>
    private bool Watch(ulong? id, string? name)
    {
        if ((Get<BattleLog>().FindTag(id, name) ?? Account.Get<SharedBattleState>().Find(name)) is not { } tag || Find(tag) is not { } replay)
            return false;
        Show(ReplayMap.Of(Server, replay));
        return true;
    }

    /// <summary>Who started the game with a link comes to that battle first, or hears in the harbour that nobody has it.</summary>
    public bool FollowLink()
    {
        var tag = Server.RequestedReplay;
        Server.RequestedReplay = null;
        m_isLinkDead = tag != null && !Watch(null, tag);
        return tag != null && !m_isLinkDead;
    }

    protected internal override void EnterHub()
    {
        if (m_isLinkDead)
            Send(new WatchReplayFailed());
        m_isLinkDead = false;
    }

    public void Show(ReplayMap map)
    {
        Session.SendToMap(map);
        Server.Add(map);
    }

    public void Keep(string tag, ReplayRecording replay) => m_films[tag] = replay;

    public void Forget(string tag)
    {
        m_films.Remove(tag);
        if (PathOf(tag) is { } path && File.Exists(path))
            File.Delete(path);
    }

    public bool Has(string tag) => m_films.ContainsKey(tag) || File.Exists(PathOf(tag));

    /// <summary>Tags are letters and nothing else, so they lead out of no folder.</summary>
    private string? PathOf(string tag) => Folder is { } folder && tag.Length > 0 && tag.All(char.IsAsciiLetterUpper) ? Path.Combine(folder, tag) : null;

    private ReplayRecording? Find(string tag)
    {
        if (m_films.TryGetValue(tag, out var replay))
        {
            replay.Finish();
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

    // The end of a battle is filmed too, so it is written when the player has gone.
    protected internal override void LeaveMap(MapInstance map)
    {
        if (map is BattleMap)
            Write();
    }

    protected internal override void End() => Write();

    private void Write()
    {
        if (Folder is not { } folder || m_films.Count == 0)
            return;
        m_keeper.Try(() =>
        {
            Directory.CreateDirectory(folder);
            foreach (var (tag, replay) in m_films)
            {
                replay.Finish();
                Preferences.WriteWhole(PathOf(tag)!, replay.ToBytes());
            }
            m_films.Clear();
            // By the log's numbers: the clock, and with it the files' times, may have been wrong. Those that mates have shown go when others come.
            var (own, shown) = (Get<BattleLog>().Tags.ToList(), Account.Get<SharedBattleState>());
            foreach (var old in new DirectoryInfo(folder).GetFiles().Where(file => shown.Find(file.Name) == null)
                .OrderBy(file => own.IndexOf(file.Name) is >= 0 and var place ? place : own.Count).Skip(Kept))
                old.Delete();
        });
    }
}
