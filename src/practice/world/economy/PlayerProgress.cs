using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Describes what a player owns, for drawing rewards, offers and quests that suit them.</summary>
/// <param name="Level">The captain's level.</param>
/// <param name="Fitted">The items fitted to the ships.</param>
/// <param name="Stored">The items that aren't fitted.</param>
/// <param name="CrewLevels">The crew members' levels by id.</param>
/// <param name="UpgradesLeft">How many times the fitted items can be upgraded before they are all at their highest level.</param>
/// <param name="GetBalance">Returns how much the player has of a resource.</param>
public sealed record PlayerProgress(
    int Level, IReadOnlyList<ShipRow> Ships, IReadOnlyList<ItemRow> Fitted, IReadOnlyList<ItemRow> Stored, IReadOnlyDictionary<uint, int> CrewLevels, int UpgradesLeft,
    Func<ResourceType.Type, int> GetBalance)
{
    /// <summary>The highest rarity of the fitted items, which decides what materials the player needs.</summary>
    public int HighestFittedRarity => Fitted.Select(item => item.Rarity).DefaultIfEmpty(1).Max();

    /// <summary>Whether one of the player's ships has room for such an item.</summary>
    public bool CanFit(ItemRow item) => item.SlotCategory is { } category && Ships.Any(ship => ShipSlotPointsRow.GetSlotPointsForShip(ship.IDText, category) >= Math.Max(item.SlotCost, 1));

    /// <summary>Whether any crew member can be trained further at this captain level.</summary>
    public bool HasTrainableCrew => StaticData.CrewLevels.Any(row => StaticData.Crew.FirstOrDefault(member => member.IDText == row.IDText && !member.Obsolete) is { } member
        && row.Level == CrewLevels.GetValueOrDefault(member.ID) + 1 && row.CaptainRequirement <= Level);

    public bool IsCrewFullyTrained => StaticData.Crew.Where(member => !member.Obsolete).All(member =>
        StaticData.CrewLevels.Where(row => row.IDText == member.IDText).All(row => row.Level <= CrewLevels.GetValueOrDefault(member.ID)));
}
