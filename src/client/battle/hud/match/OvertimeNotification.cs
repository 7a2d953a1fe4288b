using Zorth.Engine;
using Zorth.Net;

namespace Zorth.Battle;

public sealed class OvertimeNotification : Behaviour
{
    [Bound] private SceneObject m_root = null!;

    protected override void OnEnable() => RealtimeConnection.AddListener<Proto.ArenaState>(OnArenaState);

    protected override void OnDisable() => RealtimeConnection.RemoveListenersForTarget(this);

    private void OnArenaState(Proto.ArenaState message) => m_root.Active = message.state == Proto.ArenaState.State.OVERTIME;
}
