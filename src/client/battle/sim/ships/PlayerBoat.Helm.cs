using Zorth.Tables;

namespace Zorth.Battle;

// The assistant at the helm.
public sealed partial class PlayerBoat
{
    public AutoPilot? AutoPilot { get; private set; }

    private void StartAutoPilot()
    {
        AutoPilot = new AutoPilot(this);
        AutoPilot.SetMode(
            ZorthOptions.GetBool("controls.copilot") ? Battle.AutoPilot.Mode.CoPilot
            : ZorthOptions.GetBool("controls.autopilot") ? Battle.AutoPilot.Mode.AutoPilot
            : Battle.AutoPilot.Mode.Disabled);
    }

    private void EndAutoPilot() => AutoPilot = null;

    public void SetAutoPilotMode(AutoPilot.Mode mode) => AutoPilot?.SetMode(mode);

    public void SetAutoPilotSuppressed(bool suppress) => AutoPilot?.SetSuppressed(suppress);
}
