using Zorth.Engine;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Battle;

/// <summary>A button that goes on to the ship before or after the watched one.</summary>
public sealed class ChangeObserver : Behaviour
{
    public enum Direction
    {
        Previous,
        Next,
    }

    [Bound] private Direction m_direction;

    public static bool AllowsEnemies => InstanceController.ArenaRules.MatchType() == Match.FFA || InstanceController.PlayerIsObserver;

    private static List<Boat> Candidates(bool allowEnemies) =>
    [
        .. InstanceController.Instance!.Players.Values
            .Where(player => player.ActiveBoat != null && (allowEnemies || player.Team == InstanceController.PlayerTeam))
            .Select(player => player.ActiveBoat!)
            .Where(boat => boat == ObserverCameraController.Current?.Boat || InstanceController.ArenaRules.Respawns() || !boat.Dead),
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
        boat.Get<ObserverCameraController>()?.Enabled = true;
        InstanceController.ObservedTeam = boat.Player.Team;
    }

    public void Tapped()
    {
        Change(m_direction, AllowsEnemies);
        CombatHUD.Instance?.StopAllRoutines();
    }
}
