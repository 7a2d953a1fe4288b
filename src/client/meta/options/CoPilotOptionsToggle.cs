using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>The option for the co-pilot. It is disabled if the player has removed the co-pilot's button from the battle screen.</summary>
public sealed class CoPilotOptionsToggle : OptionsToggle
{
    public override void Refresh()
    {
        base.Refresh();
        if (!TryGet<ControlGroup>(out var group))
            return;
        var enabled = !AutoPilot.IsCoPilotButtonHidden;
        UIUtils.SetInteractable(group, enabled);
        UpdateCheckMarkStatus(group, enabled);
    }
}
