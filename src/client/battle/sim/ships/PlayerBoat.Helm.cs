using Zorth.Client.Platform;

namespace Zorth.Client.Battle.Sim;

// The assistant at the helm.
public sealed partial class PlayerBoat
{
    public AutoPilot? AutoPilot { get; private set; }

    private void StartAutoPilot()
    {
        AutoPilot = new AutoPilot(this);
        AutoPilot.SetMode(
            ZorthOptions.GetBool("controls.copilot") ? Sim.AutoPilot.Mode.CoPilot
            : ZorthOptions.GetBool("controls.autopilot") ? Sim.AutoPilot.Mode.AutoPilot
            : Sim.AutoPilot.Mode.Disabled);
    }

    private void EndAutoPilot() => AutoPilot = null;

    public void SetAutoPilotMode(AutoPilot.Mode mode) => AutoPilot?.SetMode(mode);

    public void SetAutoPilotSuppressed(bool suppress) => AutoPilot?.SetSuppressed(suppress);
}
