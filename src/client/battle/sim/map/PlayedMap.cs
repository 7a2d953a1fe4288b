using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Battle.Sim;

/// <summary>Which map is played or about to be, by whom, and for which side. It outlives the map's scene and ends with the session.</summary>
public static class PlayedMap
{
    /// <summary>Whom a spectator follows.</summary>
    public readonly record struct PlayerToObserver(uint UserID, uint Team);

    private const uint FirstBot = 0xFFFF8000;

    private sealed class State
    {
        public LoadMap? CurrentMap;
        public MapRow? MapData;
        public bool PlayerIsObserver, IsCountdown;
        public bool IsFighting = true;
        public uint PlayerTeam, ObservedTeam, PreferredPlayerToObserve;
    }

    public static ZorthEvent OnObservedTeamChanged = new();

    private static State My => Account.Current.Get<State>();

    public static LoadMap? CurrentMap { get => My.CurrentMap; set => My.CurrentMap = value; }

    public static MapRow? MapData
    {
        get => My.MapData;
        set
        {
            My.MapData = value;
            Account.Current.Map = value?.Type;
            BeatPlayer.IsOff = value?.Type == MapType.Type.TUTORIAL;
        }
    }

    /// <summary>The own id is not among the players: a spectator.</summary>
    public static bool PlayerIsObserver { get => My.PlayerIsObserver; set => My.PlayerIsObserver = value; }

    /// <summary>The own team, or that of the player whom a spectator watches.</summary>
    public static uint PlayerTeam { get => My.PlayerTeam; set => My.PlayerTeam = value; }

    /// <summary>Whose battle it is for the eye: the own id, or that of the player whom a spectator follows.</summary>
    public static uint PreferredPlayerToObserve { get => My.PreferredPlayerToObserve; set => My.PreferredPlayerToObserve = value; }

    public static uint PlayerID => CurrentMap?.self_client_id ?? 0;

    public static ArenaInfo? ArenaInfo => CurrentMap?.arena_info;

    public static ArenaRules? ArenaRules => ArenaInfo?.arena_rules;

    public static uint EnemyTeam => PlayerTeam == 1 ? 2u : 1u;

    /// <summary>The side whose view is shown.</summary>
    public static uint ObservedTeam
    {
        get => My.ObservedTeam;
        set
        {
            if (My.ObservedTeam == value)
                return;
            My.ObservedTeam = value;
            // A spectator stands on the side of whoever is watched, and the whole screen with them.
            if (PlayerIsObserver)
                PlayerTeam = value;
            OnObservedTeamChanged.Invoke();
        }
    }

    /// <summary>Hits and deaths count: in a match's battle phases, and always where there is no match.</summary>
    public static bool IsFighting { get => My.IsFighting; set => My.IsFighting = value; }

    /// <summary>The countdown runs: no helm is answered yet, not even the co-pilot's.</summary>
    public static bool IsCountdown { get => My.IsCountdown; set => My.IsCountdown = value; }

    /// <summary>Whether somebody on that map is fighting.</summary>
    public static bool IsBattle(uint? mapID) => mapID is { } id && StaticData.Maps.Single(map => map.ID == id).Type == MapType.Type.ARENA;

    public static bool IsHub => MapData?.Type == MapType.Type.HUB;

    public static PlaneVector WaveSpeed => CurrentMap?.wave_velocity is { } v ? new PlaneVector(v.x, v.y) : PlaneVector.one;

    public static Vector2 WaveScale => CurrentMap?.wave_scale is { } v ? new Vector2(v.x, v.y) : Vector2.One;

    public static float WaveAmpShift => CurrentMap?.wave_amplitude_add ?? 0;

    public static float WaveAmpMult => CurrentMap?.wave_amplitude_mul ?? 1;

    public static bool IsHuman(uint userId) => userId < FirstBot;

    /// <summary>Takes a map as the current one. An id that no row has throws, after the map was replaced.</summary>
    public static void SetCurrentMap(LoadMap map)
    {
        var wish = Observing.Current;
        CurrentMap = map;
        MapData = StaticData.Maps.Data.Single(row => row.ID == map.map_id);
        if (map.arena_info != null)
        {
            PlayerIsObserver = !map.arena_info.teams.Any(team => team.players.Any(p => p.user_id == PlayerID));
            var shown = PlayerIsObserver
                ? FindPlayerToObserver(wish.ObservePlayerID, wish.ObservePlayerName, wish.ObservePlayerTag)
                : new PlayerToObserver(PlayerID, TeamIndex(PlayerID));
            PreferredPlayerToObserve = shown.UserID;
            PlayerTeam = shown.Team;
            ObservedTeam = PlayerTeam;
        }
        else
        {
            PlayerIsObserver = false;
            PreferredPlayerToObserve = PlayerID;
        }
        (wish.ObservePlayerID, wish.ObservePlayerName, wish.ObservePlayerTag) = (null, null, null);
    }

    /// <summary>The player asked for by id, name or tag, else the best human one, else the first.</summary>
    public static PlayerToObserver FindPlayerToObserver(uint? userId, string? userName, string? userTag)
    {
        var teams = ArenaInfo?.teams ?? [];
        PlayerToObserver? Find(Func<ArenaInfo.Player, bool> wanted)
        {
            for (var team = 0; team < teams.Count; team++)
            {
                if (teams[team].players.FirstOrDefault(wanted) is { } player)
                    return new PlayerToObserver(player.user_id, (uint)team);
            }
            return null;
        }
        var found = userId != null ? Find(p => p.user_id == userId) : null;
        if (found == null && userName != null)
            found = Find(p => p.name.ToLowerInvariant() == userName.ToLowerInvariant());
        if (found == null && userTag != null)
            found = Find(p => p.tagSpecified && p.tag.ToUpperInvariant() == userTag.ToUpperInvariant());
        if (found == null)
        {
            var best = teams.SelectMany(team => team.players).Where(p => IsHuman(p.user_id)).MaxBy(p => p.infamy);
            found = best != null ? Find(p => p == best) : null;
        }
        return found ?? new PlayerToObserver(teams.SelectMany(team => team.players).FirstOrDefault()?.user_id ?? 0, 1);
    }

    /// <summary>The team of an arena's player; 1 for somebody who is in none.</summary>
    public static uint TeamIndex(uint userId)
    {
        var index = ArenaInfo?.teams.FindIndex(team => team.players.Any(p => p.user_id == userId)) ?? -1;
        return index < 0 ? 1 : (uint)index;
    }

    public static ArenaInfo.Player? GetPlayer(uint userId) => FindInArena(p => p.user_id == userId);

    public static ArenaInfo.Player? GetPlayer(string name) => FindInArena(p => p.name == name);

    private static ArenaInfo.Player? FindInArena(Func<ArenaInfo.Player, bool> wanted) =>
        ArenaInfo?.teams.SelectMany(team => team.players).FirstOrDefault(wanted);

    /// <summary>Leaves the match.</summary>
    public static void Exit()
    {
        Observing.Current.ObserveMatch = null;
        RealtimeConnection.Send<LeaveMatch>(null);
        Doors.Open("loading");
    }
}
