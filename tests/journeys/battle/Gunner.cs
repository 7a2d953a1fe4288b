using Zorth.Battle;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Journeys;

/// <summary>Plays the client's side of a battle: the co-pilot steers, and whatever is ready is fired at whom the aiming offers.</summary>
public sealed class Gunner
{
    private PlayerBoat? m_ship;

    public int Shots { get; private set; }

    public void Act()
    {
        if (InstanceController.Instance?.CurrentPlayerBoat is not { Dead: false } ship || Aiming.Instance is not { IsOn: true } aiming || CombatSkills.Instance is not { } bar)
            return;
        if (ship != m_ship)
            (m_ship = ship).SetAutoPilotMode(AutoPilot.Mode.CoPilot);
        if (aiming.GetTargeting().OfferedTarget is not { } target || !aiming.TrajectoryCanHit && aiming.GetSelectedSkill()?.Static.Aiming != SkillAiming.Type.HIGH_ARC)
        {
            if (ship.HP < ship.Player.HP / 2)
                bar.SelectInstant(0);
            return;
        }
        if (aiming.Fire())
            Shots++;
        else
            bar.SelectNextActivatable(1);
    }

    public override string ToString() => $"{Shots} shots";
}
