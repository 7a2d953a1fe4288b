using Zorth.Engine;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Battle;

/// <summary>Whom one can watch, one after the other.</summary>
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

    /// <summary>Does nothing without another ship to watch.</summary>
    public static void Change(Direction direction, bool allowEnemies)
    {
        if (InstanceController.Instance == null || Candidates(allowEnemies) is not { Count: >= 2 } candidates || Neighbour(candidates, direction) is not { } boat)
            return;
        if (ObserverCameraController.Current is { } current)
        {
            current.StopAllRoutines();
            current.Enabled = false;
        }
        boat.Object.Active = true;
        if (PlayedMap.PlayerIsObserver)
            PlayedMap.PreferredPlayerToObserve = boat.Player.ID;
        boat.Get<ObserverCameraController>()?.Enabled = true;
        PlayedMap.ObservedTeam = boat.Player.Team;
    }
}
