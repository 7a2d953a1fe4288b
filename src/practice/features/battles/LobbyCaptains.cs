using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Practice;

/// <summary>What the computer's captains do about custom battles: they answer invitations, come and go, get ready, choose maps, and ask the player along.</summary>
public sealed class LobbyCaptains : Feature
{
    /// <summary>When each captain in the room does the next thing.</summary>
    private readonly Dictionary<uint, DateTimeOffset> m_next = [];
    private long m_lastAsked;

    /// <summary>Forgets what captains were about to do, as their room is closed.</summary>
    public void Clear() => m_next.Clear();

    /// <summary>Lets a captain do the next thing after some seconds: at least so many, and up to so many more if they are patient.</summary>
    public void Delay(WorldCaptain captain, float least, float more) => m_next[captain.Id] = UtcNow.AddSeconds(least + more * captain.RandomValue("patience"));

    /// <summary>Chooses another map for the next battle, in a room that a captain hosts.</summary>
    public void ChooseMap(Lobby room)
    {
        var maps = Lobbies.Maps.Where(map => map.ID != room.map_id).ToList();
        room.map_id = maps[Session.Random.Next(maps.Count)].ID;
    }

    /// <summary>Has each captain in the room do what is due. False if the host has gone, which ends the room.</summary>
    public bool Act(Lobby room)
    {
        foreach (var member in room.players.ToArray())
        {
            if (World.Find(member.info.id) is not { } captain)
                continue;
            if (!captain.IsOnline && room.creator.id == captain.Id && member.state is not (State.InvitePending or State.Offline))
                return false;
            Act(room, member, captain);
        }
        return true;
    }

    /// <summary>A captain in the room comes and goes, answers, and gets ready.</summary>
    private void Act(Lobby room, LobbyMember member, WorldCaptain captain)
    {
        var isDue = m_next.GetValueOrDefault(captain.Id) <= UtcNow;
        if (member.state == State.InvitePending)
        {
            if (isDue)
                Answer(room, member, captain);
        }
        else if (captain.IsOnline == (member.state == State.Offline))
        {
            member.state = captain.IsOnline ? State.NotReady : State.Offline;
            Send(new LobbyOnline { lobby_id = room.lobby_id, user_id = captain.Id, is_online = captain.IsOnline });
        }
        else if (member.state == State.NotReady && member.team != 0 && isDue && !room.is_game_ongoing)
        {
            member.state = State.Ready;
            Send(new LobbyReady { lobby_id = room.lobby_id, user_id = captain.Id, is_ready = true });
        }
    }

    /// <summary>Accepts or declines the player's invitation: friends nearly always come, others mostly.</summary>
    private void Answer(Lobby room, LobbyMember member, WorldCaptain captain)
    {
        if (captain.IsOnline && captain.RandomValue("company", GameDates.DayOf(UtcNow)) < (Get<Friends>().IsFriend(captain.Id) ? 0.95f : 0.8f))
        {
            member.state = State.NotReady;
            Delay(captain, 2, 5);
            Send(new LobbyAccept { lobby_id = room.lobby_id, player = member });
            return;
        }
        room.players.Remove(member);
        Send(new LobbyLeave { lobby_id = room.lobby_id, user_id = captain.Id });
    }

    /// <summary>The friend or guild mate who asks the player along at this moment, and whether their battle is running already. Mostly nobody does.</summary>
    public (WorldCaptain Host, bool IsRunning)? FindHost()
    {
        const int seconds = 20;
        var moment = UtcNow.ToUnixTimeSeconds() / seconds;
        if (moment == m_lastAsked)
            return null;
        var isFirst = m_lastAsked == 0;
        m_lastAsked = moment;
        var random = World.RandomFor("asked along", moment);
        if (isFirst || random.Next(30) > 0
            || CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp) < (StaticData.GetUnlockLevel(CaptainRow.ClientUnlock.CUSTOM_BATTLE) ?? 0))
            return null;
        var mates = World.OnlineCaptains.Where(captain => captain.Activity == CaptainActivity.Harbour && !Get<Friends>().IsBlocked(captain.Id)
            && (Get<Friends>().IsFriend(captain.Id) || World.Guilds.PlayersGuild is { } guild && captain.Guild == guild)).ToList();
        return mates.Count > 0 ? (mates[random.Next(mates.Count)], random.Next(4) == 0) : null;
    }
}
