using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>The co-pilot's option: it doesn't work while its button is taken off the battle screen.</summary>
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
