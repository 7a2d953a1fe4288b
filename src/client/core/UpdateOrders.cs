namespace Zorth;

/// <summary>Who updates before whom within a frame; what isn't named here comes at 0. Negative ones update before pointer events.</summary>
public static class UpdateOrders
{
    public const int Connection = -1000;
    public const int Session = -800;

    /// <summary>The sea first: ships and shells ask for its height at this frame's time.</summary>
    public const int Water = 5;

    public const int Aiming = 10;

    /// <summary>After aiming, whose turn of the turret goes out in the same frame.</summary>
    public const int Ships = 20;

    public const int Targeting = 30;
    public const int ShipCameras = 40;
    public const int Camera = 50;

    /// <summary>What rides on the ships once they stand.</summary>
    public const int Followers = 60;
}
