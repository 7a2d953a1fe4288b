using Zorth.Engine;

namespace Zorth;

/// <summary>Who updates before whom within a frame; what isn't named here comes at 0. Negative ones update before pointer events.</summary>
public static class UpdateOrders
{
    public const int Connection = -1000;

    /// <summary>Along with fields that are typed into, which take their keys before anybody else.</summary>
    public const int Startup = UpdateOrderAttribute.Typing;

    public const int Account = -850;

    /// <summary>A list that goes at Escape, before the screen below hears of the key.</summary>
    public const int Passing = -850;

    public const int Session = -800;
    public const int KeyCursor = -700;

    // Who keeps what the server tells starts before the screens that show it.
    public const int Inventory = -60;
    public const int Offers = -50;

    /// <summary>Before the menu, which hears of Escape too.</summary>
    public const int BeforeMenu = -1;

    /// <summary>The sea first: ships and shells ask for its height at this frame's time.</summary>
    public const int Water = 5;

    public const int Sticks = 9;
    public const int Aiming = 10;

    /// <summary>After aiming, whose turn of the turret goes out in the same frame.</summary>
    public const int Ships = 20;

    public const int Targeting = 30;
    public const int ShipCameras = 40;
    public const int Camera = 50;

    /// <summary>What rides on the ships once they stand.</summary>
    public const int Followers = 60;

    public const int ShipFollowers = 61;
    public const int Pilots = 65;

    /// <summary>What hangs on followers: trails, wakes, smoke, and the lines of aim.</summary>
    public const int Trails = 70;

    /// <summary>Signs over ships, then what stands beside them, then who makes room among them.</summary>
    public const int Signs = 71;
    public const int SignParts = 72;
    public const int SignCrowd = 73;
    public const int TutorialSigns = 74;

    /// <summary>What is painted on the water.</summary>
    public const int Decals = 80;
}
