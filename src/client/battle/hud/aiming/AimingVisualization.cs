using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Base class of what shows the path of the selected weapon's shot in the world while the player aims.</summary>
public abstract class AimingVisualization : Behaviour, IAimingVisualization
{
    public PlayerBoat PlayerBoat { get; set; } = null!;

    public Skill Skill { get; set; } = null!;

    /// <summary>Whether releasing the fire button now would cancel the shot.</summary>
    private protected static bool IsCancelling => FireButton.Instance is { ShouldCancel: true };
}
