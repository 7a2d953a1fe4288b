using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>
/// Adapts the distance after which a press becomes a drag to the screen's pixel density. It is meant for a distance that somebody has set in pixels:
/// the usual one already grows with the screen.
/// </summary>
public sealed class DragThresholdManager : Behaviour
{
    private const float UsualDensity = 96;

    /// <summary>The screen's pixel density relative to a usual screen, at least 1: a pointer moves as many times more pixels for the same gesture.</summary>
    public static float Multiplier { get; set; }

    protected override void OnStart()
    {
        Multiplier = Math.Max(Device.Density / UsualDensity, 1);
        Pointers.DragDistance = MathF.Floor(Multiplier * Pointers.DragDistance);
    }
}
