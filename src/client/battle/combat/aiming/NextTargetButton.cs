/*
 * Moves the target lock sideways on a click. The move itself is static and works on the current
 * aiming's targeting, so it needs no button instance, and without targeting it does nothing.
 */
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>A button that locks the ship to the left or right of the locked one instead.</summary>
public sealed class NextTargetButton : Behaviour
{
    [Bound] private Targeting.Direction m_direction = Targeting.Direction.Left;
    private bool m_buttonState = true;

    protected override void OnStart() => Get<Button>()?.Clicked.Add(() => MoveToNext(m_direction));

    public static void MoveToNext(Targeting.Direction direction)
    {
        if (Aiming.Instance?.GetTargeting() is not { } targeting)
            return;
        var current = targeting.CurrentTarget;
        // With nothing locked there is no ship to count left or right from, so the search uses the
        // center.
        var next = targeting.FindTarget(current == null ? Targeting.Direction.Center : direction, current, onlySameTeam: true, visibleInScreen: false);
        if (next != current)
            targeting.CurrentTarget = next;
    }

    public void SetEnabled(bool state)
    {
        // The state starts as true, so a first call with true changes nothing.
        if (m_buttonState == state)
            return;
        m_buttonState = state;
        if (Get<ControlGroup>() is { } group)
            UIUtils.SetInteractable(group, state);
    }
}
