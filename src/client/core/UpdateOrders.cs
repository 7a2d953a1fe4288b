using Zorth.Engine;

namespace Zorth;

/// <summary>The order in which behaviours update within a frame, the lowest first; without one they have 0. Negative ones update before pointer events.</summary>
public static class UpdateOrders
{
    public const int Connection = -1000;

    /// <summary>The same as text fields, which take their keys before anybody else.</summary>
    public const int Startup = UpdateOrderAttribute.Typing;

    public const int Account = -850;

    /// <summary>Tooltips and context menus, which close at Escape before the screen below gets the key.</summary>
    public const int DismissOnRelease = -850;

    public const int Session = -800;
    public const int KeyCursor = -700;

    // Controllers that keep the server's data start before the screens that show it.
    public const int Inventory = -60;
    public const int Offers = -50;

    /// <summary>What Escape closes before it opens the menu.</summary>
    public const int BeforeMenu = -1;

    /// <summary>The sea first: ships and shells ask for its height at this frame's time.</summary>
    public const int Water = 5;

    public const int Sticks = 9;
    public const int Aiming = 10;

    /// <summary>After aiming, so that a turret's new direction is sent in the same frame.</summary>
    public const int Ships = 20;

    public const int Targeting = 30;
    public const int ShipCameras = 40;
    public const int Camera = 50;

    /// <summary>What follows the ships, once these have their place in this frame.</summary>
    public const int Followers = 60;

    public const int ShipFollowers = 61;
    public const int Pilots = 65;

    /// <summary>What follows the followers: trails, wakes, smoke, and the lines of aim.</summary>
    public const int Trails = 70;

    /// <summary>The signs over ships, then what is placed beside them, then what moves overlapping ones apart.</summary>
    public const int Signs = 71;
    public const int SignParts = 72;
    public const int SignCrowd = 73;
    public const int TutorialSigns = 74;

    /// <summary>Pictures that lie on the water.</summary>
    public const int Decals = 80;
}
