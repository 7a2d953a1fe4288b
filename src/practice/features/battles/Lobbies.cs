using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Practice;

/// <summary>
/// Custom battles: the player's own room, and those of captains who ask the player along. When all who are to fight are ready, the battle
/// begins; free places are filled. Afterwards everybody is back in the same room. <see cref="LobbyCaptains"/> has what the captains do there.
/// </summary>
public sealed class Lobbies : Feature
{
    private const uint Capacity = 12;

    /// <summary>From the last one who is ready to the battle, in seconds.</summary>
    private const float StartsAfter = 1.5f;

    /// <summary>How long a room waits for a host who has gone.</summary>
    private static readonly TimeSpan s_hostsPatience = TimeSpan.FromMinutes(10);

    private static readonly TimeSpan s_invitationsLife = TimeSpan.FromMinutes(3);

    private readonly Dictionary<ulong, (WorldCaptain Host, bool IsRunning, DateTimeOffset Until)> m_invitations = [];
    private Lobby? m_room;
    private bool m_isRestored;
    private DateTimeOffset m_lookAt;
    private DateTimeOffset? m_startsAt;
    private ulong m_lastId;

    /// <summary>A battle without the player: it goes on, watched or not.</summary>
    private SpectatedCustomBattle? m_running;

    /// <summary>The last one that the player has fought in, which may go on when the player has come home.</summary>
    private BattleMap? m_left;

    private LobbyCaptains Captains => Get<LobbyCaptains>();

    private bool IsFighting => m_running is { IsOver: false } || m_left is { Match.IsOver: false };

    private uint Me => Account.Get<ProfileState>().UserId;

    private bool IsHost => m_room?.creator.id == Me;

    /// <summary>The player hosts a room to which nobody has come, or from which all have gone.</summary>
    private bool IsAlone => IsHost && m_room!.players.TrueForAll(member => member.info.id == Me || member.state == State.Offline);

    private LobbyMember? Self => Find(Me);

    private LobbyMember? Find(uint id) => m_room?.players.Find(member => member.info.id == id);

    private IEnumerable<LobbyMember> Fighters => m_room!.players.Where(member => member.team != 0 && member.state is State.Ready or State.NotReady);

    protected internal override void Start()
    {
        On<LobbyCreate>(_ => Create());
        On<LobbySendInvite>(Invite);
        On<LobbyAccept>(message => Accept(message.lobby_id));
        On<LobbyLeave>(message => Leave(message.lobby_id));
        On<LobbyDisband>(message =>
        {
            if (IsMine(message.lobby_id))
                Close(new LobbyDisband { lobby_id = message.lobby_id });
        });
        On<LobbyRemove>(message =>
        {
            if (IsMine(message.lobby_id) && message.user_id != Me)
                m_room!.players.RemoveAll(member => member.info.id == message.user_id);
        });
        On<LobbyReady>(message =>
        {
            if (m_room?.lobby_id != message.lobby_id || Self is not { } self)
                return;
            self.state = message.is_ready ? State.Ready : State.NotReady;
            Send(new LobbyReady { lobby_id = message.lobby_id, user_id = Me, is_ready = message.is_ready });
        });
        On<LobbySelectMap>(message =>
        {
            if (!IsMine(message.lobby_id))
                return;
            if (message.map_idSpecified && !Maps.Any(map => map.ID == message.map_id))
                Send(m_room!);
            else
                (m_room!.map_id, m_room.map_idSpecified) = (message.map_id, message.map_idSpecified);
        });
        On<LobbySetPlayerTeam>(SetTeams);
        On<LobbyGameMode>(ChangeRules);
        On<LobbyObserveOngoing>(message => Watch(message.lobby_id));
    }

    /// <summary>The maps that custom battles can be fought on.</summary>
    internal static IEnumerable<MapRow> Maps => StaticData.Maps.Where(map => map is { Type: MapType.Type.ARENA, LobbyOrder: not null });

    /// <summary>The player may change this room; whoever may not hears how it is.</summary>
    private bool IsMine(ulong id)
    {
        if (m_room?.lobby_id != id)
            return false;
        if (!IsHost)
            Send(m_room);
        return IsHost;
    }

    private MemberInfo MakeCard()
    {
        var me = Account.Get<ProfileState>();
        var card = new MemberInfo { id = me.UserId, name = me.Name, country = me.Country, badge = me.Badge, captain_level = CaptainCurve.CaptainLevel(me.Xp) };
        if (me.Infamy is { } infamy)
            card.infamy = infamy;
        if (World.Guilds.PlayersGuild is { } guild)
            (card.guild_id, card.guild_name, card.guild_tag) = (guild.Id, guild.Name, guild.Tag);
        return card;
    }

    private LobbyMember MakeSelf(uint team) => new() { info = MakeCard(), state = State.NotReady, team = team };

    private ulong NextId() => m_lastId = Math.Max(m_lastId + 1, (ulong)UtcNow.ToUnixTimeMilliseconds());

    private void Create()
    {
        m_room ??= new Lobby { lobby_id = NextId(), creator = MakeCard(), capacity = Capacity, rules = BattleRules.Custom, players = { MakeSelf(1) } };
        Send(m_room);
    }

    private void Close(object word)
    {
        (m_room, m_running, m_left, m_startsAt) = (null, null, null, null);
        Captains.Clear();
        Send(word);
    }

    private void Invite(LobbySendInvite message)
    {
        if (!IsMine(message.lobby_id))
            return;
        if (World.Find(message.user_id) is not { } captain || Find(captain.Id) != null || m_room!.players.Count >= Capacity || Get<Friends>().IsBlocked(captain.Id))
        {
            Send(m_room!);
            return;
        }
        var team = message.team <= 2 && m_room.players.Count(member => member.team == message.team) < MatchParticipants.TeamSize ? message.team : 0;
        var guest = new LobbyMember { info = captain.ToMember(), state = State.InvitePending, team = team };
        m_room.players.Add(guest);
        // Who is away lets it lie for a while.
        Captains.Delay(captain, captain.IsOnline ? 2 : 60, captain.IsOnline ? 4 : 0);
        Send(new LobbyInvite { lobby_id = m_room.lobby_id, sender = m_room.creator, invitee = guest, timestamp = UtcNow.ToUnixTimeSeconds(), team = team });
    }

    /// <summary>A captain asks the player along.</summary>
    /// <param name="isRunning">They are fighting already; the player can watch.</param>
    public ulong ReceiveInvitation(WorldCaptain host, bool isRunning = false)
    {
        var id = NextId();
        m_invitations[id] = (host, isRunning, UtcNow + s_invitationsLife);
        SendInvitation(id);
        return id;
    }

    private void SendInvitation(ulong id) => Send(new LobbyInvite
    {
        lobby_id = id,
        sender = m_invitations[id].Host.ToMember(),
        invitee = new LobbyMember { info = MakeCard() },
        timestamp = (m_invitations[id].Until - s_invitationsLife).ToUnixTimeSeconds(),
    });

    private void Accept(ulong id)
    {
        if (!m_invitations.Remove(id, out var invitation) || m_room != null)
        {
            Send(m_room as object ?? new LobbyLeave { lobby_id = id, user_id = Me });
            return;
        }
        var room = m_room = new Lobby { lobby_id = id, creator = invitation.Host.ToMember(), capacity = Capacity, rules = BattleRules.Custom };
        var random = World.RandomFor("custom battle", (long)id);
        var others = World.OnlineCaptains.Where(captain => captain != invitation.Host && !Get<Friends>().IsBlocked(captain.Id)).OrderBy(_ => random.Next()).Take(2 + random.Next(4));
        var count = 0;
        foreach (var captain in others.Prepend(invitation.Host))
        {
            room.players.Add(new LobbyMember { info = captain.ToMember(), state = State.NotReady, team = (uint)(count++ % 2) + 1 });
            Captains.Delay(captain, 2, 6);
        }
        Captains.ChooseMap(room);
        if (invitation.IsRunning)
        {
            room.players.Add(MakeSelf(0));
            m_running = Begin();
        }
        else
        {
            room.players.Add(MakeSelf((uint)(count % 2) + 1));
        }
        Send(room);
    }

    private void Leave(ulong id)
    {
        if (m_room?.lobby_id == id)
            Close(IsHost ? new LobbyDisband { lobby_id = id } : new LobbyLeave { lobby_id = id, user_id = Me });
        else
            m_invitations.Remove(id);
    }

    private void SetTeams(LobbySetPlayerTeam message)
    {
        if (!IsMine(message.lobby_id))
            return;
        var (first, second) = (Find(message.user_id), message.user_id_2Specified ? Find(message.user_id_2) : null);
        if (first == null || message.team > 2 || message.user_id_2Specified && (second == null || message.team_2 > 2))
        {
            Send(m_room!);
            return;
        }
        first.team = message.team;
        second?.team = message.team_2;
        if (m_room!.players.Count(member => member.team == first.team) > MatchParticipants.TeamSize)
        {
            first.team = 0;
            Send(m_room);
        }
    }

    /// <summary>Only what a host can set is taken over, and only as far as it goes.</summary>
    private void ChangeRules(LobbyGameMode message)
    {
        if (!IsMine(message.lobby_id))
            return;
        const uint second = Frames.PerSecond;
        var (own, wanted) = (m_room!.rules, message.rules);
        if (wanted == null || wanted.time_limit is < 10 * second or > 900 * second || wanted.respawns && (wanted.kill_limit is < 1 or > 500 || wanted.respawn_timer > 600 * second))
        {
            Send(new LobbyGameMode { lobby_id = message.lobby_id, rules = own });
            return;
        }
        (own.respawns, own.capture, own.break_capture, own.time_limit) = (wanted.respawns, wanted.capture, wanted.break_capture, wanted.time_limit);
        if (wanted.respawns)
            (own.kill_limit, own.respawn_timer) = (wanted.kill_limit, wanted.respawn_timer);
        own.effects.Clear();
        own.effects.AddRange(wanted.effects.DistinctBy(effect => effect.effect_id).Take(20));
    }

    private void Watch(ulong id)
    {
        if (m_room?.lobby_id == id && m_running is { IsOver: false } battle)
            Get<Replays>().Show(battle.Watch(Session));
        else if (m_room?.lobby_id == id && m_left is { Match.IsOver: false } left)
            Get<Replays>().Show(left.WatchRest());
        else if (m_room != null)
            Send(new LobbyOngoingStatus { lobby_id = m_room.lobby_id, is_game_ongoing = false });
    }

    protected internal override void EnterHub()
    {
        if (!m_isRestored)
            Restore();
        m_running?.AdvanceTo(Session.Frame);
        if (m_room is { is_game_ongoing: true })
        {
            if (IsFighting)
                ComeHomeEarly();
            else
                Gather();
        }
        else if (IsAlone)
        {
            // A look at it was all. The client opens what it hears of, and has forgotten this one.
            m_room = null;
        }
        if (m_room != null)
            Send(m_room);
        foreach (var id in m_invitations.Keys)
            SendInvitation(id);
    }

    /// <summary>The others fight on.</summary>
    private void ComeHomeEarly()
    {
        if (Self is { } self)
            self.state = State.NotReady;
        if (m_left is { Player.Bot: null, Match.IsOver: false } left)
            left.ContinueWithBot();
    }

    private void Restore()
    {
        m_isRestored = true;
        var own = Account.Get<LobbyState>();
        if (own.Lobby is { } room && UtcNow - own.LeftAt < s_hostsPatience && AccountPartReader.ReadMessage<Lobby>(room) is { } kept)
        {
            m_room = kept;
            m_room.players.RemoveAll(member => member.info.id != Me && World.Find(member.info.id) == null);
            Gather();
        }
        own.Lobby = null;
    }

    protected internal override void End()
    {
        if (!IsHost)
            return;
        var own = Account.Get<LobbyState>();
        (own.Lobby, own.LeftAt) = (Serializer.ToBytes(m_room!), UtcNow);
    }

    /// <summary>After a battle everybody is back in the room, and nobody ready but the player who has waited there.</summary>
    private void Gather(bool hasWaited = false)
    {
        (m_running, m_left, m_startsAt) = (null, null, null);
        if (m_room is not { } room)
            return;
        room.is_game_ongoing = false;
        foreach (var member in room.players.Where(member => member.state == State.Ready && !(hasWaited && member.info.id == Me)))
        {
            member.state = State.NotReady;
            if (hasWaited)
                Send(new LobbyReady { lobby_id = room.lobby_id, user_id = member.info.id, is_ready = false });
            if (World.Find(member.info.id) is { } captain)
                Captains.Delay(captain, 4, 6);
        }
        if (!IsHost)
            Captains.ChooseMap(room);
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour)
            return;
        m_running?.AdvanceTo(Session.Frame);
        if (m_room is { is_game_ongoing: true } && !IsFighting)
            EndBattle();
        if (m_startsAt <= UtcNow)
            StartBattle();
        if (UtcNow < m_lookAt)
            return;
        m_lookAt = UtcNow.AddSeconds(0.5);
        foreach (var (id, _) in m_invitations.Where(entry => entry.Value.Until <= UtcNow).ToArray())
        {
            m_invitations.Remove(id);
            Send(new LobbyLeave { lobby_id = id, user_id = Me });
        }
        // Who sits alone in a room is asked along too, and closes it to come.
        if ((m_room == null || IsAlone) && Captains.FindHost() is var (host, isRunning) && m_invitations.Count == 0)
            ReceiveInvitation(host, isRunning);
        if (m_room == null)
            return;
        if (!Captains.Act(m_room))
            Close(new LobbyDisband { lobby_id = m_room.lobby_id });
        if (m_room is not { is_game_ongoing: false })
            return;
        var isReady = Fighters.Any() && Fighters.All(member => member.state == State.Ready) && (!IsHost || Self?.state == State.Ready);
        m_startsAt = !isReady ? null : m_startsAt ?? UtcNow.AddSeconds(StartsAfter);
    }

    private void EndBattle()
    {
        Gather(true);
        Send(new LobbyOngoingStatus { lobby_id = m_room!.lobby_id, is_game_ongoing = false });
        if (IsHost)
            return;
        Send(new LobbySelectMap { lobby_id = m_room.lobby_id, map_id = m_room.map_id });
        // The next one is fought together.
        if (Self is { team: 0 } self)
        {
            self.team = m_room.players.Count(member => member.team == 1) > m_room.players.Count(member => member.team == 2) ? 2u : 1;
            Send(new LobbySetPlayerTeam { lobby_id = m_room.lobby_id, user_id = Me, team = self.team });
        }
    }

    private void StartBattle()
    {
        m_startsAt = null;
        if (m_room is not { is_game_ongoing: false } room)
            return;
        room.is_game_ongoing = true;
        Send(new LobbyOngoingStatus { lobby_id = room.lobby_id, is_game_ongoing = true });
        if (Self is not { team: 1 or 2 } self)
        {
            // The client asks to watch when it hears of it.
            m_running = Begin();
            return;
        }
        m_left = new BattleMap(Session, Map(), Rules(), sides: SidesOf(self.team));
        Session.MoveToMap(m_left);
        Server.Add(m_left);
    }

    private SpectatedCustomBattle Begin()
    {
        m_room!.is_game_ongoing = true;
        return new SpectatedCustomBattle(Session, Map(), Rules(), SidesOf(1));
    }

    private MatchParticipants.Sides SidesOf(uint own) => new(own, [.. Fighters.Where(member => member.info.id != Me).Select(member => (World.Find(member.info.id)!, member.team))]);

    private MapRow Map()
    {
        var maps = Maps.ToList();
        return maps.Find(map => m_room!.map_idSpecified && map.ID == m_room.map_id) ?? maps[Session.Random.Next(maps.Count)];
    }

    private ArenaRules Rules()
    {
        var rules = Serializer.Parse<ArenaRules>(Serializer.ToBytes(m_room!.rules));
        // Without ships that come back, the last side afloat wins.
        if (!rules.respawns)
            rules.kill_limitSpecified = false;
        BattleRules.LimitTime(rules, Server.Options.MaxBattleSeconds);
        return rules;
    }
}
