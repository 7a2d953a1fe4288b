using Zorth.Engine;
using Zorth.Net;

namespace Zorth.Battle;

public sealed class OvertimeNotification : Behaviour
{
    [Bound] private SceneObject m_root = null!;

    protected override void OnEnable() => this.Listen<Proto.ArenaState>(OnArenaState);

    private void OnArenaState(Proto.ArenaState message) => m_root.Active = message.state == Proto.ArenaState.State.OVERTIME;
}
