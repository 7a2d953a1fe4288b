using Zorth.Client.Platform;

namespace Zorth.Client.Battle.Sim;

// The ship's automatic steering.
public sealed partial class PlayerBoat
{
    public AutoPilot? AutoPilot { get; private set; }

    private AutoPilot.Mode m_optedMode;

    private void StartAutoPilot()
    {
        AutoPilot = new AutoPilot(this);
        AutoPilot.SetMode(m_optedMode = Sim.AutoPilot.ModeFromOptions);
        this.Listen(ZorthOptions.Changed, ReadOptions);
    }

    private void ReadOptions()
    {
        var (before, now) = (m_optedMode, m_optedMode = Sim.AutoPilot.ModeFromOptions);
        // A co-pilot that was switched on by its button for this battle stays on until its own option changes.
        var isOnByButton = AutoPilot?.CurrentMode == Sim.AutoPilot.Mode.CoPilot && before != Sim.AutoPilot.Mode.CoPilot;
        if (now != before && (!isOnByButton || now == Sim.AutoPilot.Mode.CoPilot))
            SetAutoPilotMode(now);
    }

    private void EndAutoPilot() => AutoPilot = null;

    public void SetAutoPilotMode(AutoPilot.Mode mode) => AutoPilot?.SetMode(mode);

    public void SetAutoPilotSuppressed(bool suppress) => AutoPilot?.SetSuppressed(suppress);
}
