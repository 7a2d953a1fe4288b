/*
 * Shows one of two objects for the co-pilot's state and passes the matching mode to the player's
 * ship. The state is taken from the player's option each time the button is enabled, and then
 * changes with clicks or when that option changes. All of these go through SetEnabled, while the
 * end of the battle only hides both objects.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>The button that switches the co-pilot, which steers the ship, on and off for this battle.</summary>
public sealed class CoPilotButton : SingletonBehaviour<CoPilotButton>
{
    public static readonly ZorthEvent OnActivate = new();

    [Bound] private SceneObject m_copilotEnabled = null!;
    [Bound] private SceneObject m_copilotDisabled = null!;
    private bool m_enabled, m_option;

    protected override void OnStart()
    {
        Get<Button>()?.Clicked.Add(Toggle);
        this.Listen<Proto.ArenaState>(OnArenaState);
    }

    protected override void OnEnable()
    {
        SetEnabled(m_enabled = m_option = AutoPilot.IsCoPilotEnabledInOptions);
        this.Listen(ZorthOptions.Changed, () =>
        {
            // Compares with the option as last seen, so that a notification which leaves it the
            // same doesn't undo the player's click.
            if (m_option != AutoPilot.IsCoPilotEnabledInOptions)
                SetEnabled(m_enabled = m_option = AutoPilot.IsCoPilotEnabledInOptions);
        });
    }

    /// <summary>Switches the co-pilot off if the player hides the button during a battle, since they couldn't do so any more.</summary>
    protected override void OnDisable()
    {
        if (m_copilotEnabled.Active && AutoPilot.IsCoPilotButtonHidden)
            SetEnabled(m_enabled = false);
    }

    public void Toggle()
    {
        m_enabled = !m_enabled;
        SetEnabled(m_enabled);
    }

    public void SetEnabled(bool enable)
    {
        m_copilotEnabled.Active = enable;
        m_copilotDisabled.Active = !enable;
        // Without the co-pilot, the ship falls back to the autopilot if that option is on.
        var mode = ZorthOptions.GetBool("controls.autopilot") ? AutoPilot.Mode.AutoPilot : AutoPilot.Mode.Disabled;
        if (enable)
        {
            OnActivate.Invoke();
            mode = AutoPilot.Mode.CoPilot;
        }
        InstanceController.Instance?.CurrentPlayerBoat?.SetAutoPilotMode(mode);
    }

    private void OnArenaState(Proto.ArenaState message)
    {
        // While m_copilotEnabled is hidden, OnDisable sets no mode either, since it checks that
        // object.
        if (message.state is Proto.ArenaState.State.BATTLE_END or Proto.ArenaState.State.POST_BATTLE)
            m_copilotEnabled.Active = m_copilotDisabled.Active = false;
    }
}
