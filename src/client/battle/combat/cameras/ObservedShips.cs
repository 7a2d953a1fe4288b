using Zorth.Client.Battle.Sim;
using Zorth.Rules.Match;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Battle.Combat;

/// <summary>Chooses the ship that a spectator or a sunk player watches, and switches to the next one.</summary>
public static class ObservedShips
{
    public enum Direction
    {
        Previous,
        Next,
    }

    public static bool AllowsEnemies => PlayedMap.ArenaRules.MatchType() == Match.FFA || PlayedMap.PlayerIsObserver;

    private static List<Boat> Candidates(bool allowEnemies) =>
    [
        .. InstanceController.Instance!.Players.Values
            .Where(player => player.ActiveBoat != null && (allowEnemies || player.Team == PlayedMap.PlayerTeam))
            .Select(player => player.ActiveBoat!)
            .Where(boat => boat == ObserverCameraController.Current?.Boat || PlayedMap.ArenaRules.Respawns() || !boat.Dead),
    ];

    private static Boat? Neighbour(List<Boat> candidates, Direction direction)
    {
        var current = ObserverCameraController.Current?.Boat is { } boat ? candidates.IndexOf(boat) : -1;
        return current < 0 ? null : candidates[Maths.WrapIndex(current + (direction == Direction.Next ? 1 : -1), candidates.Count)];
    }

    public static Boat? GetNextBoat(Direction direction, bool allowEnemies) =>
        InstanceController.Instance == null ? null : Neighbour(Candidates(allowEnemies), direction);

    /// <summary>Watches the next or previous ship. Does nothing if there is no other one.</summary>
    public static void Change(Direction direction, bool allowEnemies)
    {
        if (InstanceController.Instance == null || Candidates(allowEnemies) is not { Count: >= 2 } candidates || Neighbour(candidates, direction) is not { } boat)
            return;
        Watch(boat);
    }

    /// <summary>Starts to watch the preferred player's ship. If that is sunk or missing once all players are known, it takes another one that is afloat.</summary>
    public static void Begin()
    {
        if (InstanceController.Instance is not { } instance)
            return;
        var wanted = instance.Players.GetValueOrDefault(PlayedMap.PreferredPlayerToObserve)?.ActiveBoat;
        if (wanted is not { Dead: false } && instance.ShowMapReceived)
            wanted = Candidates(true).OrderBy(boat => boat.Dead).ThenBy(boat => boat.Player.Team != PlayedMap.PlayerTeam).FirstOrDefault() ?? wanted;
        else if (wanted is { Dead: true })
            return;
        if (wanted != null)
            Watch(wanted);
    }

    private static void Watch(Boat boat)
    {
        if (ObserverCameraController.Current is { } current)
        {
            current.StopAllRoutines();
            current.Enabled = false;
        }
        // The result is told for the player for whom the spectator came.
        var isResultTold = PlayedMap.PlayerIsObserver && ArenaController.Instance?.ArenaResult != null;
        // Before the camera, whose listeners ask who is followed.
        if (PlayedMap.PlayerIsObserver && !isResultTold)
            PlayedMap.PreferredPlayerToObserve = boat.Player.ID;
        boat.Object.Active = true;
        boat.Get<ObserverCameraController>()?.Enabled = true;
        if (!isResultTold)
            PlayedMap.ObservedTeam = boat.Player.Team;
    }
}
