using Zorth.Client.Battle.Sim;

namespace Zorth.Client.Battle.Combat;

/// <summary>Shows the path of the next shot in the world. The templates in "battle/aiming" have one.</summary>
public interface IAimingVisualization
{
    PlayerBoat PlayerBoat { get; set; }

    Skill Skill { get; set; }
}
