using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Battle.Sim;

/// <summary>The current map, or the one that is being loaded, with its players and teams. It outlives the map's scene and ends with the session.</summary>
public static class PlayedMap
{
    /// <summary>The player whom a spectator follows, and their team.</summary>
    public readonly record struct PlayerToObserver(uint UserID, uint Team);

    private const uint FirstBot = 0xFFFF8000;

    private sealed class State
    {
        public LoadMap? CurrentMap;
        public MapRow? MapData;
        public bool PlayerIsObserver, IsCountdown;
        public bool IsFighting = true;
        public uint PlayerTeam, ObservedTeam, PreferredPlayerToObserve;
        public PlayerToObserver FirstShown;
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
            BeatPlayer.IgnoresBattleEvents = value?.Type == MapType.Type.TUTORIAL;
        }
    }

    /// <summary>Whether this client's player is a spectator and doesn't take part in the battle.</summary>
    public static bool PlayerIsObserver { get => My.PlayerIsObserver; set => My.PlayerIsObserver = value; }

    /// <summary>The player's team, or that of the player whom a spectator watches.</summary>
    public static uint PlayerTeam { get => My.PlayerTeam; set => My.PlayerTeam = value; }

    /// <summary>The id of the player whose battle is shown: this client's player, or the one whom a spectator follows.</summary>
    public static uint PreferredPlayerToObserve { get => My.PreferredPlayerToObserve; set => My.PreferredPlayerToObserve = value; }

    public static uint PlayerID => CurrentMap?.self_client_id ?? 0;

    public static ArenaInfo? ArenaInfo => CurrentMap?.arena_info;

    public static ArenaRules? ArenaRules => ArenaInfo?.arena_rules;

    public static uint EnemyTeam => PlayerTeam == 1 ? 2u : 1u;

    /// <summary>The team of the ship that is watched.</summary>
    public static uint ObservedTeam
    {
        get => My.ObservedTeam;
        set
        {
            if (My.ObservedTeam == value)
                return;
            My.ObservedTeam = value;
            // For a spectator the whole screen takes the side of the watched player.
            if (PlayerIsObserver)
                PlayerTeam = value;
            OnObservedTeamChanged.Invoke();
        }
    }

    /// <summary>Whether hits and deaths count: in the battle phases of a match, and always if there is no match.</summary>
    public static bool IsFighting { get => My.IsFighting; set => My.IsFighting = value; }

    /// <summary>Whether the countdown to the battle is running. Ships can't be steered then, not even by the co-pilot.</summary>
    public static bool IsCountdown { get => My.IsCountdown; set => My.IsCountdown = value; }

    /// <summary>Whether a map is an arena, so that a player there is in a battle.</summary>
    public static bool IsBattle(uint? mapID) => mapID is { } id && StaticData.Maps.Single(map => map.ID == id).Type == MapType.Type.ARENA;

    public static bool IsHub => MapData?.Type == MapType.Type.HUB;

    public static PlaneVector WaveSpeed => CurrentMap?.wave_velocity is { } v ? new PlaneVector(v.x, v.y) : PlaneVector.one;

    public static Vector2 WaveScale => CurrentMap?.wave_scale is { } v ? new Vector2(v.x, v.y) : Vector2.One;

    public static float WaveAmpShift => CurrentMap?.wave_amplitude_add ?? 0;

    public static float WaveAmpMult => CurrentMap?.wave_amplitude_mul ?? 1;

    public static bool IsHuman(uint userId) => userId < FirstBot;

    /// <summary>Sets the current map and finds out which player and team are shown. Throws if the tables don't have the map.</summary>
    public static void SetCurrentMap(LoadMap map)
    {
        var request = Observing.Current;
        CurrentMap = map;
        MapData = StaticData.Maps.Data.Single(row => row.ID == map.map_id);
        if (map.arena_info != null)
        {
            PlayerIsObserver = !map.arena_info.teams.Any(team => team.players.Any(p => p.user_id == PlayerID));
            var shown = PlayerIsObserver
                ? FindPlayerToObserver(request.ObservePlayerID, request.ObservePlayerName, request.ObservePlayerTag)
                : new PlayerToObserver(PlayerID, TeamIndex(PlayerID));
            My.FirstShown = shown;
            PreferredPlayerToObserve = shown.UserID;
            PlayerTeam = shown.Team;
            ObservedTeam = PlayerTeam;
        }
        else
        {
            PlayerIsObserver = false;
            PreferredPlayerToObserve = PlayerID;
        }
        (request.ObservePlayerID, request.ObservePlayerName, request.ObservePlayerTag) = (null, null, null);
    }

    /// <summary>Takes a spectator's screen back to the side of the player for whom they came, whoever was watched last: the results are told for that player.</summary>
    public static void ReturnToFirstShown() => (PreferredPlayerToObserve, ObservedTeam) = (My.FirstShown.UserID, My.FirstShown.Team);

    /// <summary>Finds the player whom a spectator follows: the one with the id, name or tag, otherwise the best human player, otherwise the first one.</summary>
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

    /// <summary>The team of a player in an arena; 1 if the player isn't in any.</summary>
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
