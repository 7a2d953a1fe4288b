/*
 * Turns the arena's four flag events into lines under this object. Each event has a handler that
 * adds its own switch and action, and Show then looks up the player and creates the line.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Lists which players took, dropped, returned or captured a flag.</summary>
public sealed class FlagMessages : Behaviour
{
    [Bound] private SceneObject m_flagMessagePrefab = null!;
    /// <summary>
    /// The switches are read when an event arrives, not when listening starts, so a change applies
    /// from the next event on.
    /// </summary>
    [Bound] private bool m_showPlayerCapturedFlag = true;
    [Bound] private bool m_showPlayerReturnedFlag = true;
    [Bound] private bool m_showPlayerHasFlag = true;
    [Bound] private bool m_showPlayerDroppedFlag = true;

    /// <summary>
    /// Events raised before this runs leave no line.
    /// </summary>
    protected override void OnStart()
    {
        this.Listen(ArenaController.PlayerCapturedFlag, OnCaptured);
        this.Listen(ArenaController.PlayerReturnedFlag, OnReturned);
        this.Listen(ArenaController.PlayerHasFlag, OnPicked);
        this.Listen(ArenaController.PlayerDroppedFlag, OnDropped);
    }

    private void OnCaptured(uint player, uint team) => Show(m_showPlayerCapturedFlag, player, team, FlagMessage.Action.CAPTURED);

    private void OnReturned(uint player, uint team) => Show(m_showPlayerReturnedFlag, player, team, FlagMessage.Action.RETURNED);

    private void OnPicked(uint player, uint team) => Show(m_showPlayerHasFlag, player, team, FlagMessage.Action.PICKED);

    private void OnDropped(uint player, uint team) => Show(m_showPlayerDroppedFlag, player, team, FlagMessage.Action.DROPPED);

    /// <summary>
    /// An id that isn't among the players, or a missing controller, gives null, and no line is
    /// added. Init must follow Add, since the new line gets its text and colours there.
    /// </summary>
    private void Show(bool wanted, uint player, uint team, FlagMessage.Action action)
    {
        // There is no player if the flag returned by itself.
        if (wanted && InstanceController.Instance?.Players.GetValueOrDefault(player) is { } who)
            HUDMessage.Add<FlagMessage>(m_flagMessagePrefab, Object).Init(who, team, action);
    }
}
