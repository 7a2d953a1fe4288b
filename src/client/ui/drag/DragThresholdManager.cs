using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Fits the distance after which a press becomes a drag to the screen's density.</summary>
public sealed class DragThresholdManager : Behaviour
{
    private const float UsualDensity = 96;

    /// <summary>How much farther than on a usual screen a pointer moves for the same gesture.</summary>
    public static float Multiplier { get; set; }

    protected override void OnStart()
    {
        Multiplier = Math.Max(Device.Density / UsualDensity, 1);
        Pointers.DragDistance = MathF.Floor(Multiplier * Pointers.DragDistance);
    }
}
