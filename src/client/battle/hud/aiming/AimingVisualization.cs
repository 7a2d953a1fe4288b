using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows in the world where the selected weapon's shot will go, while the trigger is held.</summary>
public abstract class AimingVisualization : Behaviour, IAimingVisualization
{
    public PlayerBoat PlayerBoat { get; set; } = null!;

    public Skill Skill { get; set; } = null!;

    /// <summary>A release now wouldn't fire.</summary>
    private protected static bool IsCancelling => FireButton.Instance is { ShouldCancel: true };
}
