using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>The button that locks the best target, or unlocks the current one.</summary>
public sealed class LockTargetButton : SingletonBehaviour<LockTargetButton>
{
    [Bound] private SceneObject m_targetSelected = null!;
    [Bound] private SceneObject m_targetNotSelected = null!;
    [Bound] private NextTargetButton? m_nextTargetLeft;
    [Bound] private NextTargetButton? m_nextTargetRight;
    private readonly List<Boat> m_targets = [];
    private Targeting? m_targeting;
    private bool m_buttonState = true;

    /// <summary>Whether the target was locked by this button. Only then are the buttons for the next targets shown.</summary>
    private bool m_buttonPressed;

    private Targeting? Targeting => m_targeting.IsAlive() ? m_targeting : m_targeting = Aiming.Instance?.GetTargeting();

    protected override void OnCreate()
    {
        base.OnCreate();
        if (JoystickInput.IsPresent)
            Object.Active = false;
    }

    protected override void OnStart()
    {
        Get<Button>()?.Clicked.Add(() => ToggleTarget());
        this.Listen<Proto.ArenaState>(OnArenaState);
    }

    protected override void OnEnable()
    {
        Show(false);
        SetEnabled(true);
        m_nextTargetLeft?.SetEnabled(false);
        m_nextTargetRight?.SetEnabled(false);
    }

    private void OnArenaState(Proto.ArenaState message)
    {
        // The whole object, since the label with its key would remain otherwise.
        if (message.state is Proto.ArenaState.State.BATTLE_END or Proto.ArenaState.State.POST_BATTLE)
            Object.Active = false;
    }

    private void Show(bool selected)
    {
        m_targetSelected.Active = selected;
        m_targetNotSelected.Active = !selected;
        // They are also shown while the player aims with the mouse, since they name their keys.
        ShowNeighbours(selected && (m_buttonPressed || Aiming.Instance is { ManualAimingActive: true, IsByMouse: true }));
    }

    private void ShowNeighbours(bool shown)
    {
        m_nextTargetLeft?.Object.Active = shown;
        m_nextTargetRight?.Object.Active = shown;
    }

    public void ToggleTarget(Targeting.Direction direction = Combat.Targeting.Direction.Center)
    {
        if (Targeting is not { } targeting)
            return;
        m_buttonPressed = targeting.CurrentTarget == null;
        if (Aiming.Instance!.KeepTarget())
        {
            m_buttonPressed = true;
            Show(true);
        }
        else if (!m_buttonPressed)
            targeting.CurrentTarget = null;
        else if (targeting.FindClosestTarget(targeting.OfferedTarget, false) is { } best)
            targeting.CurrentTarget = best;
    }

    /// <summary>Updates the button. Called whenever a target is locked or unlocked.</summary>
    public void TargetState(bool targetSelected)
    {
        m_buttonPressed &= targetSelected;
        Show(targetSelected);
    }

    public void SetEnabled(bool state)
    {
        if (m_buttonState == state)
            return;
        m_buttonState = state;
        if (Get<ControlGroup>() is { } group)
            UIUtils.SetInteractable(group, state);
    }

    protected override void OnUpdate()
    {
        if (m_targeting is not { CurrentTarget: not null } targeting)
            return;
        var index = targeting.GetTargetCandidates(m_targets, onlySameTeam: true, visibleInScreen: false);
        m_nextTargetLeft?.SetEnabled(index > 0);
        m_nextTargetRight?.SetEnabled(index < m_targets.Count - 1);
    }
}
