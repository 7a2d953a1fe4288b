using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>What a player has, as far as the world's rules ask about it.</summary>
/// <param name="Level">The captain's.</param>
/// <param name="Fitted">All that is aboard the ships.</param>
/// <param name="Stored">Items in the hold.</param>
/// <param name="CrewLevels">Their levels by number.</param>
public sealed record PlayerProgress(
    int Level, IReadOnlyList<ShipRow> Ships, IReadOnlyList<ItemRow> Fitted, IReadOnlyList<ItemRow> Stored, IReadOnlyDictionary<uint, int> CrewLevels, Func<ResourceType.Type, int> Balance)
{
    /// <summary>The best rarity in use, which decides what materials are still wanted.</summary>
    public int BestRarity => Fitted.Select(item => item.Rarity).DefaultIfEmpty(1).Max();

    public bool CanCarry(ItemRow item) => item.SlotCategory is { } category && Ships.Any(ship => ShipSlotPointsRow.GetSlotPointsForShip(ship.IDText, category) >= Math.Max(item.SlotCost, 1));

    /// <summary>Officers who can still learn at this captain level.</summary>
    public bool HasTrainableCrew => StaticData.CrewLevels.Any(row => StaticData.Crew.FirstOrDefault(officer => officer.IDText == row.IDText && !officer.Obsolete) is { } officer
        && row.Level == CrewLevels.GetValueOrDefault(officer.ID) + 1 && row.CaptainRequirement <= Level);

    public bool IsCrewTrained => StaticData.Crew.Where(officer => !officer.Obsolete).All(officer =>
        StaticData.CrewLevels.Where(row => row.IDText == officer.IDText).All(row => row.Level <= CrewLevels.GetValueOrDefault(officer.ID)));
}
