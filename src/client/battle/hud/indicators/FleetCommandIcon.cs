using Zorth.Engine;
using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Battle;

public sealed class FleetCommandIcon : Behaviour
{
    [Bound] private Image m_icon = null!;

    public void Prepare(Emote.Action action) => m_icon.Sprite = SceneAssets.Get<Sprite>("fleet-commands/fleet_command_" + action.ToString().ToLowerInvariant());
}
