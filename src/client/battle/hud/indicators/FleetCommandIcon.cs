/*
 * Finds the sprite by the action's name in lower case, so renaming an action also requires
 * renaming its asset.
 */
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Hud;

/// <summary>The icon of a command.</summary>
public sealed class FleetCommandIcon : Behaviour
{
    [Bound] private Image m_icon = null!;

    public void Prepare(Emote.Action action) => m_icon.Sprite = SceneAssets.Get<Sprite>("fleet-commands/fleet_command_" + action.ToString().ToLowerInvariant());
}
