/*
 * Constant paths for content that the tables refer to by name. All but the first end in a slash,
 * so a name can be appended directly; three are rooted at "Assets/" and the others start below it.
 */
namespace Zorth.Rules.Tables;

/// <summary>The content folders in which names from the tables are looked up.</summary>
public static class AssetPaths
{
    /// <summary>
    /// A complete name, not a prefix: it already contains the items folder, so nothing is appended
    /// to it.
    /// </summary>
    public const string NotFound = "items/item_undefined";
    public const string Images = "Assets/images/";
    public const string Environments = "Assets/Environment/";
    public const string Scenes = "Assets/scenes/";
    public const string Stats = "stats/";
    public const string Items = "items/";
    public const string ShipIconsSmall = "ship-icons/";
    public const string ShipIconsLarge = "ship-icons-large/";
    public const string FleetCommands = "fleet-commands/";
    public const string Borders = "borders/";
    public const string Leagues = "leagues/";
    public const string CaptainIcons = "captain-icons/";
    public const string Hub = "hub/";
    public const string Combat = "combat/";
    public const string Shared = "shared/";
    public const string Flags = "flags/";
    public const string Ships = "ships/";
    public const string Skins = "skins/";
}
