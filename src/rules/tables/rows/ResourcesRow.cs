/*
 * Describes a resource as plain data: its texts, class, conversion ratio and the places that offer
 * it.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class ResourcesRow : BaseRow
{
    public enum ResourceClass
    {
        UNSPECIFIED = 0,
        CURRENCY = 1,
        SPECIAL = 2,
        UPGRADE_MATERIAL = 3,
        EVOLVE_MATERIAL = 4,
    }

    /// <summary>
    /// The numbers are set by hand, so an entry can move within the list without changing its
    /// value.
    /// </summary>
    public enum Availability
    {
        BATTLE = 0,
        SHOP = 1,
        SCRAP = 2,
        RAFFLE = 3,
        BATTLE_BOX = 4,
        COMMON_BOX = 5,
        UNCOMMON_BOX = 6,
        RARE_BOX = 7,
        EPIC_BOX = 8,
        CARE_PACKAGE = 9,
        QUESTS = 10,
        GUILD_QUESTS = 11,
        ACHIEVEMENTS = 12,
    }

    public ResourceType.Type ResourceID;
    public string? Icon;
    public string ResourceName = "";
    public string? Description;
    public string? Fluff;
    public string? TypeDescription;
    public string? OverflowText;
    public int? Rarity;
    public float ConversionRatio;
    public ResourceClass Class;
    /// <summary>
    /// Null is distinct from 0, so code that reads it must treat a missing cap as its own case.
    /// </summary>
    public int? Cap;
    public List<Availability> AvailableFrom = [];
    public string? ShipID;
    public List<int> IAPs = [];
}
