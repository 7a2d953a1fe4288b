/*
 * Each arena state message sets the visibility, and overtime also starts a routine that hides the
 * root again.
 */
using System.Collections;
using Zorth.Client.Net;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows for some seconds that overtime has begun.</summary>
public sealed class OvertimeNotification : Behaviour
{
    private const float ShownSeconds = 3;

    [Bound] private SceneObject m_root = null!;

    protected override void OnEnable() => this.Listen<Proto.ArenaState>(OnArenaState);

    private void OnArenaState(Proto.ArenaState message)
    {
        // Ends a routine still waiting from an earlier message, which would otherwise hide a newly
        // shown notice too soon.
        StopAllRoutines();
        m_root.Active = message.state == Proto.ArenaState.State.OVERTIME;
        if (m_root.Active)
            StartRoutine(Hide());
    }

    private IEnumerator Hide()
    {
        yield return Wait.Seconds(ShownSeconds);
        m_root.Active = false;
    }
}
