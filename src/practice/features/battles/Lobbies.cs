using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Practice;

/// <summary>
/// Runs the lobby of a custom battle, which the player or another captain hosts. When all who are to fight are ready, the battle begins, with bots
/// in the free places. Afterwards all are back in the lobby. <see cref="LobbyCaptains"/> decides what the other captains do there.
/// </summary>
[HubOrder(HubStep.Lobbies)]
public sealed class Lobbies : Feature
{
    private const uint Capacity = 12;

    /// <summary>Seconds from the moment when all are ready until the battle starts.</summary>
    private static readonly TimeSpan s_startDelay = TimeSpan.FromSeconds(1.5);

    /// <summary>How long the player's lobby is kept after the player has left the game.</summary>
    private static readonly TimeSpan s_hostTimeout = TimeSpan.FromMinutes(10);

    private static readonly TimeSpan s_invitationLifetime = TimeSpan.FromMinutes(3);

    /// <summary>Invitations to the player, by the lobby's id. <c>IsRunning</c> means that the battle has already begun, and the player can watch it.</summary>
    private readonly Dictionary<ulong, (WorldCaptain Host, bool IsRunning, DateTimeOffset Until)> m_invitations = [];

    /// <summary>The lobby that the player is in.</summary>
    private Lobby? m_lobby;
    private bool m_isRestored;
    private DateTimeOffset m_nextUpdate;

    /// <summary>When the battle starts; null while somebody isn't ready.</summary>
    private DateTimeOffset? m_startsAt;
    private ulong m_lastId;

    /// <summary>The lobby's present battle if the player doesn't fight in it.</summary>
    private SpectatedCustomBattle? m_spectatedBattle;

    /// <summary>The lobby's battle in which the player has fought. It may go on after the player has left it.</summary>
    private BattleMap? m_playersBattle;

    private LobbyCaptains Captains => Get<LobbyCaptains>();

    private bool IsBattleRunning => m_spectatedBattle is { IsOver: false } || m_playersBattle is { Match.IsOver: false };

    private uint PlayerId => Account.Get<ProfileState>().UserId;

    private bool IsHost => m_lobby?.creator.id == PlayerId;

    /// <summary>True if the player hosts a lobby in which nobody else is online.</summary>
    private bool IsAlone => IsHost && m_lobby!.players.TrueForAll(member => member.info.id == PlayerId || member.state == State.Offline);

    private LobbyMember? Self => Find(PlayerId);

    /// <summary>Finds a member of the lobby by user id.</summary>
    private LobbyMember? Find(uint id) => m_lobby?.players.Find(member => member.info.id == id);

    /// <summary>The members who are on a side, and have accepted their invitation.</summary>
    private IEnumerable<LobbyMember> Fighters => m_lobby!.players.Where(member => member.team != 0 && member.state is State.Ready or State.NotReady);

    protected internal override void Start()
    {
        On<LobbyCreate>(_ => Create());
        On<LobbySendInvite>(Invite);
        On<LobbyAccept>(message => Accept(message.lobby_id));
        On<LobbyLeave>(message => Leave(message.lobby_id));
        On<LobbyDisband>(message =>
        {
            if (CheckIsHost(message.lobby_id))
                Close(new LobbyDisband { lobby_id = message.lobby_id });
        });
        On<LobbyRemove>(message =>
        {
            if (CheckIsHost(message.lobby_id) && message.user_id != PlayerId)
                m_lobby!.players.RemoveAll(member => member.info.id == message.user_id);
        });
        On<LobbyReady>(message =>
        {
            if (m_lobby?.lobby_id != message.lobby_id || Self is not { } self)
                return;
            self.state = message.is_ready ? State.Ready : State.NotReady;
            Send(new LobbyReady { lobby_id = message.lobby_id, user_id = PlayerId, is_ready = message.is_ready });
        });
        On<LobbySelectMap>(message =>
        {
            if (!CheckIsHost(message.lobby_id))
                return;
            if (message.map_idSpecified && !Maps.Any(map => map.ID == message.map_id))
                Send(m_lobby!);
            else
                (m_lobby!.map_id, m_lobby.map_idSpecified) = (message.map_id, message.map_idSpecified);
        });
        On<LobbySetPlayerTeam>(SetTeams);
        On<LobbyGameMode>(ChangeRules);
        On<LobbyObserveOngoing>(message => Watch(message.lobby_id));
    }

    /// <summary>The maps that custom battles can be fought on.</summary>
    internal static IEnumerable<MapRow> Maps => StaticData.Maps.Where(map => map is { Type: MapType.Type.ARENA, LobbyOrder: not null });

    /// <summary>Returns whether the player hosts this lobby, and so may change it. If the player is only a guest there, sends the client the unchanged lobby.</summary>
    private bool CheckIsHost(ulong id)
    {
        if (m_lobby?.lobby_id != id)
            return false;
        if (!IsHost)
            Send(m_lobby);
        return IsHost;
    }

    /// <summary>Makes the player's entry as other members see it.</summary>
    private MemberInfo MakePlayerInfo()
    {
        var me = Account.Get<ProfileState>();
        var info = new MemberInfo { id = me.UserId, name = me.Name, country = me.Country, badge = me.Badge, captain_level = CaptainCurve.CaptainLevel(me.Xp) };
        if (me.Infamy is { } infamy)
            info.infamy = infamy;
        if (World.Guilds.PlayersGuild is { } guild)
            (info.guild_id, info.guild_name, info.guild_tag) = (guild.Id, guild.Name, guild.Tag);
        return info;
    }

    private LobbyMember MakePlayer(uint team) => new() { info = MakePlayerInfo(), state = State.NotReady, team = team };

    private ulong NextId() => m_lastId = Math.Max(m_lastId + 1, (ulong)UtcNow.ToUnixTimeMilliseconds());

    private void Create()
    {
        m_lobby ??= new Lobby { lobby_id = NextId(), creator = MakePlayerInfo(), capacity = Capacity, rules = BattleRules.Custom, players = { MakePlayer(1) } };
        Send(m_lobby);
    }

    /// <summary>Leaves the lobby, or closes it if the player hosts it, and sends the client the message about that.</summary>
    private void Close(object message)
    {
        (m_lobby, m_spectatedBattle, m_playersBattle, m_startsAt) = (null, null, null, null);
        Captains.Clear();
        Send(message);
    }

    private void Invite(LobbySendInvite message)
    {
        if (!CheckIsHost(message.lobby_id))
            return;
        if (World.Find(message.user_id) is not { } captain || Find(captain.Id) != null || m_lobby!.players.Count >= Capacity || Get<Friends>().IsBlocked(captain.Id))
        {
            Send(m_lobby!);
            return;
        }
        var team = message.team <= 2 && m_lobby.players.Count(member => member.team == message.team) < MatchParticipants.TeamSize ? message.team : 0;
        var guest = new LobbyMember { info = captain.ToMember(), state = State.InvitePending, team = team };
        m_lobby.players.Add(guest);
        // A captain who is offline leaves the invitation unanswered for a while.
        Captains.Delay(captain, captain.IsOnline ? 2 : 60, captain.IsOnline ? 4 : 0);
        Send(new LobbyInvite { lobby_id = m_lobby.lobby_id, sender = m_lobby.creator, invitee = guest, timestamp = UtcNow.ToUnixTimeSeconds(), team = team });
    }

    /// <summary>Invites the player to a captain's lobby. Returns the lobby's id.</summary>
    /// <param name="isRunning">True if the battle there has already begun, so that the player can only watch it.</param>
    public ulong ReceiveInvitation(WorldCaptain host, bool isRunning = false)
    {
        var id = NextId();
        m_invitations[id] = (host, isRunning, UtcNow + s_invitationLifetime);
        SendInvitation(id);
        return id;
    }

    private void SendInvitation(ulong id) => Send(new LobbyInvite
    {
        lobby_id = id,
        sender = m_invitations[id].Host.ToMember(),
        invitee = new LobbyMember { info = MakePlayerInfo() },
        timestamp = (m_invitations[id].Until - s_invitationLifetime).ToUnixTimeSeconds(),
    });

    private void Accept(ulong id)
    {
        if (!m_invitations.Remove(id, out var invitation) || m_lobby != null)
        {
            Send(m_lobby as object ?? new LobbyLeave { lobby_id = id, user_id = PlayerId });
            return;
        }
        var lobby = m_lobby = new Lobby { lobby_id = id, creator = invitation.Host.ToMember(), capacity = Capacity, rules = BattleRules.Custom };
        var random = World.RandomFor("custom battle", (long)id);
        var others = World.OnlineCaptains.Where(captain => captain != invitation.Host && !Get<Friends>().IsBlocked(captain.Id)).OrderBy(_ => random.Next()).Take(2 + random.Next(4));
        var memberCount = 0;
        foreach (var captain in others.Prepend(invitation.Host))
        {
            lobby.players.Add(new LobbyMember { info = captain.ToMember(), state = State.NotReady, team = (uint)(memberCount++ % 2) + 1 });
            Captains.Delay(captain, 2, 6);
        }
        Captains.ChooseMap(lobby);
        if (invitation.IsRunning)
        {
            lobby.players.Add(MakePlayer(0));
            m_spectatedBattle = StartSpectatedBattle();
        }
        else
        {
            lobby.players.Add(MakePlayer((uint)(memberCount % 2) + 1));
        }
        Send(lobby);
    }

    private void Leave(ulong id)
    {
        if (m_lobby?.lobby_id == id)
            Close(IsHost ? new LobbyDisband { lobby_id = id } : new LobbyLeave { lobby_id = id, user_id = PlayerId });
        else
            m_invitations.Remove(id);
    }

    private void SetTeams(LobbySetPlayerTeam message)
    {
        if (!CheckIsHost(message.lobby_id))
            return;
        var (first, second) = (Find(message.user_id), message.user_id_2Specified ? Find(message.user_id_2) : null);
        if (first == null || message.team > 2 || message.user_id_2Specified && (second == null || message.team_2 > 2))
        {
            Send(m_lobby!);
            return;
        }
        first.team = message.team;
        second?.team = message.team_2;
        if (m_lobby!.players.Count(member => member.team == first.team) > MatchParticipants.TeamSize)
        {
            first.team = 0;
            Send(m_lobby);
        }
    }

    /// <summary>Takes over the settings that a host can change. Refuses invalid ones, and then sends the client the present rules.</summary>
    private void ChangeRules(LobbyGameMode message)
    {
        if (!CheckIsHost(message.lobby_id))
            return;
        const uint second = Frames.PerSecond;
        var (rules, newRules) = (m_lobby!.rules, message.rules);
        if (newRules == null || newRules.time_limit is < 10 * second or > 900 * second || newRules.respawns && (newRules.kill_limit is < 1 or > 500 || newRules.respawn_timer > 600 * second))
        {
            Send(new LobbyGameMode { lobby_id = message.lobby_id, rules = rules });
            return;
        }
        (rules.respawns, rules.capture, rules.break_capture, rules.time_limit) = (newRules.respawns, newRules.capture, newRules.break_capture, newRules.time_limit);
        if (newRules.respawns)
            (rules.kill_limit, rules.respawn_timer) = (newRules.kill_limit, newRules.respawn_timer);
        rules.effects.Clear();
        rules.effects.AddRange(newRules.effects.DistinctBy(effect => effect.effect_id).Take(20));
    }

    private void Watch(ulong id)
    {
        if (m_lobby?.lobby_id == id && m_spectatedBattle is { IsOver: false } battle)
            Get<Replays>().Show(battle.Watch(Session));
        else if (m_lobby?.lobby_id == id && m_playersBattle is { Match.IsOver: false } leftBattle)
            Get<Replays>().Show(leftBattle.WatchRest());
        else if (m_lobby != null)
            Send(new LobbyOngoingStatus { lobby_id = m_lobby.lobby_id, is_game_ongoing = false });
    }

    protected internal override void EnterHub()
    {
        if (!m_isRestored)
            Restore();
        m_spectatedBattle?.AdvanceTo(Session.Frame);
        if (m_lobby is { is_game_ongoing: true })
        {
            if (IsBattleRunning)
                OnBattleLeftEarly();
            else
                ReturnFromBattle();
        }
        else if (IsAlone)
        {
            // Nobody has joined the lobby, and the client has already closed it. It would open the lobby again if it were sent.
            m_lobby = null;
        }
        if (m_lobby != null)
            Send(m_lobby);
        foreach (var id in m_invitations.Keys)
            SendInvitation(id);
    }

    /// <summary>Handles the return of a player who has left a battle that goes on: a bot takes over the ship.</summary>
    private void OnBattleLeftEarly()
    {
        if (Self is { } self)
            self.state = State.NotReady;
        if (m_playersBattle is { Player.Bot: null, Match.IsOver: false } leftBattle)
            leftBattle.ContinueWithBot();
    }

    /// <summary>Opens the lobby again that the player hosted in the last session, if that isn't long ago.</summary>
    private void Restore()
    {
        m_isRestored = true;
        var state = Account.Get<LobbyState>();
        if (state.Lobby is { } bytes && UtcNow - state.LeftAt < s_hostTimeout && AccountPartReader.ReadMessage<Lobby>(bytes) is { } lobby)
        {
            m_lobby = lobby;
            m_lobby.players.RemoveAll(member => member.info.id != PlayerId && World.Find(member.info.id) == null);
            ReturnFromBattle();
        }
        state.Lobby = null;
    }

    protected internal override void End()
    {
        if (!IsHost)
            return;
        var state = Account.Get<LobbyState>();
        (state.Lobby, state.LeftAt) = (Serializer.ToBytes(m_lobby!), UtcNow);
    }

    /// <summary>Ends the lobby's battle: all members are back, and none is ready.</summary>
    /// <param name="hasWaited">True if the player was in the lobby meanwhile: the player then stays ready, and the client is informed about the others.</param>
    private void ReturnFromBattle(bool hasWaited = false)
    {
        (m_spectatedBattle, m_playersBattle, m_startsAt) = (null, null, null);
        if (m_lobby is not { } lobby)
            return;
        lobby.is_game_ongoing = false;
        foreach (var member in lobby.players.Where(member => member.state == State.Ready && !(hasWaited && member.info.id == PlayerId)))
        {
            member.state = State.NotReady;
            if (hasWaited)
                Send(new LobbyReady { lobby_id = lobby.lobby_id, user_id = member.info.id, is_ready = false });
            if (World.Find(member.info.id) is { } captain)
                Captains.Delay(captain, 4, 6);
        }
        if (!IsHost)
            Captains.ChooseMap(lobby);
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour)
            return;
        m_spectatedBattle?.AdvanceTo(Session.Frame);
        if (m_lobby is { is_game_ongoing: true } && !IsBattleRunning)
            EndBattle();
        if (m_startsAt is { } start && HasCome(start, s_startDelay))
            StartBattle();
        if (!IsDue(ref m_nextUpdate, TimeSpan.FromSeconds(0.5)))
            return;
        foreach (var (id, _) in m_invitations.Where(entry => HasCome(entry.Value.Until, s_invitationLifetime)).ToArray())
        {
            m_invitations.Remove(id);
            Send(new LobbyLeave { lobby_id = id, user_id = PlayerId });
        }
        // A player who is alone in a lobby gets invitations too, and can leave it to accept one.
        if ((m_lobby == null || IsAlone) && Captains.FindHost() is var (host, isRunning) && m_invitations.Count == 0)
            ReceiveInvitation(host, isRunning);
        if (m_lobby == null)
            return;
        if (!Captains.Act(m_lobby))
            Close(new LobbyDisband { lobby_id = m_lobby.lobby_id });
        if (m_lobby is not { is_game_ongoing: false })
            return;
        var isReady = Fighters.Any() && Fighters.All(member => member.state == State.Ready) && (!IsHost || Self?.state == State.Ready);
        m_startsAt = !isReady ? null : m_startsAt ?? UtcNow + s_startDelay;
    }

    private void EndBattle()
    {
        ReturnFromBattle(hasWaited: true);
        Send(new LobbyOngoingStatus { lobby_id = m_lobby!.lobby_id, is_game_ongoing = false });
        if (IsHost)
            return;
        Send(new LobbySelectMap { lobby_id = m_lobby.lobby_id, map_id = m_lobby.map_id });
        // A player who has only watched gets a place on a side for the next battle.
        if (Self is { team: 0 } self)
        {
            self.team = m_lobby.players.Count(member => member.team == 1) > m_lobby.players.Count(member => member.team == 2) ? 2u : 1;
            Send(new LobbySetPlayerTeam { lobby_id = m_lobby.lobby_id, user_id = PlayerId, team = self.team });
        }
    }

    private void StartBattle()
    {
        m_startsAt = null;
        if (m_lobby is not { is_game_ongoing: false } lobby)
            return;
        lobby.is_game_ongoing = true;
        Send(new LobbyOngoingStatus { lobby_id = lobby.lobby_id, is_game_ongoing = true });
        if (Self is not { team: 1 or 2 } self)
        {
            // The client asks to watch once it knows that the battle has begun.
            m_spectatedBattle = StartSpectatedBattle();
            return;
        }
        m_playersBattle = new BattleMap(Session, ChooseMap(), MakeRules(), sides: MakeSides(self.team));
        Session.MoveToMap(m_playersBattle);
        Server.Add(m_playersBattle);
    }

    private SpectatedCustomBattle StartSpectatedBattle()
    {
        m_lobby!.is_game_ongoing = true;
        return new SpectatedCustomBattle(Session, ChooseMap(), MakeRules(), MakeSides(1));
    }

    private MatchParticipants.Sides MakeSides(uint playersTeam) =>
        new(playersTeam, [.. Fighters.Where(member => member.info.id != PlayerId).Select(member => (World.Find(member.info.id)!, member.team))]);

    /// <summary>Returns the map that was selected, or a random one.</summary>
    private MapRow ChooseMap()
    {
        var maps = Maps.ToList();
        return maps.Find(map => m_lobby!.map_idSpecified && map.ID == m_lobby.map_id) ?? maps[Session.Random.Next(maps.Count)];
    }

    /// <summary>Returns a copy of the lobby's rules, as the battle needs them.</summary>
    private ArenaRules MakeRules()
    {
        var rules = Serializer.Parse<ArenaRules>(Serializer.ToBytes(m_lobby!.rules));
        // Without respawns the last side afloat wins, however many ships were sunk.
        if (!rules.respawns)
            rules.kill_limitSpecified = false;
        BattleRules.LimitTime(rules, Server.Options.MaxBattleSeconds);
        return rules;
    }
}
