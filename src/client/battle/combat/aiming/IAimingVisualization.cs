using Zorth.Client.Battle.Sim;

namespace Zorth.Client.Battle.Combat;

/// <summary>Shows the way of the next shot in the world; the templates below "battle/aiming" carry one.</summary>
public interface IAimingVisualization
{
    PlayerBoat PlayerBoat { get; set; }

    Skill Skill { get; set; }
}
