using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Practice;

/// <summary>Decides what captains other than the player do in the lobbies of custom battles: they answer invitations, come and go, get ready, choose maps, and invite the player.</summary>
public sealed class LobbyCaptains : Feature
{
    /// <summary>The longest time for which a captain waits before acting again.</summary>
    private static readonly TimeSpan s_longestDelay = TimeSpan.FromMinutes(1);

    /// <summary>The earliest time at which each captain in the lobby acts again.</summary>
    private readonly Dictionary<uint, DateTimeOffset> m_nextActionAt = [];

    /// <summary>The last interval of time for which <see cref="FindHost"/> has drawn a host; 0 before the first.</summary>
    private long m_lastInterval;

    /// <summary>Forgets when captains act next. Called when the lobby is closed.</summary>
    public void Clear() => m_nextActionAt.Clear();

    /// <summary>Lets a captain wait before acting again.</summary>
    /// <param name="minSeconds">How long each captain waits.</param>
    /// <param name="extraSeconds">How much longer the most patient captain waits.</param>
    public void Delay(WorldCaptain captain, float minSeconds, float extraSeconds) =>
        m_nextActionAt[captain.Id] = UtcNow.AddSeconds(minSeconds + extraSeconds * captain.RandomValue("patience"));

    /// <summary>Chooses another map for the lobby's next battle, as a captain who hosts it does.</summary>
    public void ChooseMap(Lobby lobby)
    {
        var maps = Lobbies.Maps.Where(map => map.ID != lobby.map_id).ToList();
        lobby.map_id = maps[Session.Random.Next(maps.Count)].ID;
    }

    /// <summary>Lets each captain in the lobby act if it is time. Returns false if the host has gone offline, so that the lobby must be closed.</summary>
    public bool Act(Lobby lobby)
    {
        foreach (var member in lobby.players.ToArray())
        {
            if (World.Find(member.info.id) is not { } captain)
                continue;
            if (!captain.IsOnline && lobby.creator.id == captain.Id && member.state is not (State.InvitePending or State.Offline))
                return false;
            Act(lobby, member, captain);
        }
        return true;
    }

    /// <summary>Lets one captain answer an invitation, go offline or come back, or get ready.</summary>
    private void Act(Lobby lobby, LobbyMember member, WorldCaptain captain)
    {
        var isDue = HasCome(m_nextActionAt.GetValueOrDefault(captain.Id), s_longestDelay);
        if (member.state == State.InvitePending)
        {
            if (isDue)
                Answer(lobby, member, captain);
        }
        else if (captain.IsOnline == (member.state == State.Offline))
        {
            member.state = captain.IsOnline ? State.NotReady : State.Offline;
            Send(new LobbyOnline { lobby_id = lobby.lobby_id, user_id = captain.Id, is_online = captain.IsOnline });
        }
        else if (member.state == State.NotReady && member.team != 0 && isDue && !lobby.is_game_ongoing)
        {
            member.state = State.Ready;
            Send(new LobbyReady { lobby_id = lobby.lobby_id, user_id = captain.Id, is_ready = true });
        }
    }

    /// <summary>Accepts or declines the player's invitation. Friends nearly always accept, others mostly; captains who are offline decline.</summary>
    private void Answer(Lobby lobby, LobbyMember member, WorldCaptain captain)
    {
        if (captain.IsOnline && captain.RandomValue("company", GameDates.DayOf(UtcNow)) < (Get<Friends>().IsFriend(captain.Id) ? 0.95f : 0.8f))
        {
            member.state = State.NotReady;
            Delay(captain, 2, 5);
            Send(new LobbyAccept { lobby_id = lobby.lobby_id, player = member });
            return;
        }
        lobby.players.Remove(member);
        Send(new LobbyLeave { lobby_id = lobby.lobby_id, user_id = captain.Id });
    }

    /// <summary>Draws a friend or guild mate who invites the player now, and whether their battle has already begun. Mostly returns null.</summary>
    public (WorldCaptain Host, bool IsRunning)? FindHost()
    {
        const int secondsPerInterval = 20;
        var interval = UtcNow.ToUnixTimeSeconds() / secondsPerInterval;
        if (interval == m_lastInterval)
            return null;
        var isFirst = m_lastInterval == 0;
        m_lastInterval = interval;
        var random = World.RandomFor("asked along", interval);
        if (isFirst || random.Next(30) > 0
            || CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp) < (StaticData.GetUnlockLevel(CaptainRow.ClientUnlock.CUSTOM_BATTLE) ?? 0))
            return null;
        var candidates = World.OnlineCaptains.Where(captain => captain.Activity == CaptainActivity.Harbour && !Get<Friends>().IsBlocked(captain.Id)
            && (Get<Friends>().IsFriend(captain.Id) || World.Guilds.PlayersGuild is { } guild && captain.Guild?.Id == guild.Id)).ToList();
        return candidates.Count > 0 ? (candidates[random.Next(candidates.Count)], random.Next(4) == 0) : null;
    }
}
