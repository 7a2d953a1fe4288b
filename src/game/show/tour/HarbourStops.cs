/*
 * Holds the tour's route as a tree of data: Tour.Walk takes the outer stops in order, each
 * starting from the harbour, and Tour.Visit presses a stop's button, visits the nested stops on
 * what has opened and then goes back. A plain string stands for a stop without further settings,
 * through the conversion in Stop. Tabs that a screen has but this tree doesn't name are visited
 * too, because Tour.FindSteps adds them.
 */
namespace Zorth.Game;

/// <summary>The buttons of the harbour that the tour presses. Goods, offers and events change from day to day, so their buttons are optional.</summary>
public static class HarbourStops
{
    /// <summary>
    /// Start of the paths to the doors behind SideButton/Open. Tour.IsCalled compares from the last
    /// name upwards, so each name must be that of the direct parent, with none skipped.
    /// </summary>
    private const string Door = "Doors/Viewport/Content/";

    /// <summary>
    /// A path must match the objects' names exactly: a button that isn't optional and can't be
    /// found becomes a fault, and TourMode then returns 3. Picture names join the stops' names with
    /// hyphens, so Buy under List/Ships in the shop gives ShopButton-Ships-Buy; Name replaces the
    /// last part of the path there. SideButton/Open is repeated for each door, since a door may
    /// close the menu that led to it.
    /// </summary>
    public static readonly Stop[] All =
    [
        new Stop("BottomMiddleButtons/ShipyardButton",
            new Stop("Slots/Slot (0)/Place/ItemIcon(Clone)") { Name = "gun" },
            new Stop("Inventory/ShowMaterials") { IsDeed = true },
            "CurrentShip/LevelUp", "CurrentShip/Paint", "Inventory/More"),
        new Stop("BottomMiddleButtons/CrewButton", "Officer/Quick"),
        new Stop("BottomMiddleButtons/ShopButton",
            new Stop("Place/BoxIcon(Clone)") { Name = "box", IsOptional = true },
            new Stop("Place/ItemIcon(Clone)") { Name = "item", IsOptional = true },
            new Stop("Place/PerkIcon(Clone)") { Name = "perk", IsOptional = true },
            new Stop("List/Chests", new Stop("Place/BoxIcon(Clone)") { Name = "chest" }),
            new Stop("List/Ships", new Stop("Content/SHIP_STRIKER") { IsDeed = true }, "Ships/Panel/Buy"),
            new Stop("List/Paints", "SKIN_STRIKER_S1/Buy", new Stop("SKIN_STRIKER_S1/Try") { IsDeed = true }),
            new Stop("List/Goods", "ItemShopEntry(Clone)/Item"),
            new Stop("List/Pearls", "Premium/Info", "Spans/Week", "Pack/Paper")),
        new Stop("BottomMiddleButtons/GuildButton",
            new Stop("Tabs/Guild", "Entry/Row", "Member/Options"),
            new Stop("Tabs/Quests", "Facts/Best", "Content/P1"),
            new Stop("Tabs/Raffle", "Round/See"),
            new Stop("Tabs/Rivals", new Stop("All/L1") { IsOptional = true })),
        "BottomMiddleButtons/CalendarButton",
        "TopRight/Settings",
        new Stop("TopBar/League", new Stop("Season/Table") { Name = "boards" }),
        new Stop("Harbour/OwnCard") { Name = "captain" },
        new Stop("Harbour/Journey") { Name = "levels" },
        new Stop("Quests/Body/Head") { Name = "quests" },
        new Stop("Quests/Body/Achievements"),
        new Stop("Harbour/ChatLine", new Stop("Private", "Head/Find", new Stop("Person/Ground") { Name = "talk", IsDeed = true })),
        new Stop("Todo/GachaTodoEntry(Clone)") { Name = "chest" },
        new Stop("Todo/OfferTodoEntry(Clone)") { Name = "offer", IsOptional = true },
        new Stop("Todo/EventTodoEntry(Clone)") { Name = "event", IsOptional = true },
        new Stop("SideButton/Open", Door + "Season"),
        new Stop("SideButton/Open", Door + "Paints"),
        new Stop("SideButton/Open", Door + "Dive"),
        new Stop("SideButton/Open", new Stop(Door + "Log", new Stop("Paper/More") { Name = "battle", IsOptional = true })),
        new Stop("SideButton/Open", Door + "Post"),
        new Stop("SideButton/Open", Door + "Raffle"),
        new Stop("SideButton/Open", Door + "Journey"),
        new Stop("BottomRight/BattleButton", new Stop("Modes/Ranked") { Name = "queue" }),
        new Stop("BottomRight/BattleButton", new Stop("Modes/Custom", "Board/Rules", "Bottom/Invite")),
    ];
}
