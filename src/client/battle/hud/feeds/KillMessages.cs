using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Battle;

/// <summary>Who sank whom.</summary>
public sealed class KillMessages : Behaviour
{
    [Bound] private SceneObject m_killMessagePrefab = null!;
    private bool m_showKillMessages;

    protected override void OnStart()
    {
        m_showKillMessages = ZorthOptions.GetBool("controls.show_kill_messages");
        InstanceController.OnPlayerDeath.AddListener(OnPlayerDeath);
    }

    protected override void OnDestroy() => InstanceController.OnPlayerDeath.RemoveListener(OnPlayerDeath);

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player killed, InstanceController.Player? killer, uint? weapon)
    {
        if (m_showKillMessages && reason == InstanceController.DeathReason.KILLED && killer != null)
            HUDMessage.Add<KillMessage>(m_killMessagePrefab, Object).Init(killed, killer, weapon);
    }
}
