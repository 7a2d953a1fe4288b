using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Makes the default fitting of each ship type, for bots and new ships, and the perks that crew levels give.</summary>
public static class Fittings
{
    /// <summary>Makes the default fitting of a ship.</summary>
    /// <param name="level">From 1 to 30, for the ship and its items alike.</param>
    public static Fitting MakeDefault(ShipRow ship, int level, int rarity = 1, IReadOnlyList<CrewPerksRow>? crew = null)
    {
        level = Math.Clamp(level, 1, 30);
        var stage = (level - 1) / 10 + 1;
        // Every fourth level adds a passive item.
        var passives = new[] { "PLATES", "BULKHEADS", "BOILER", "RUDDER" }.Take(Math.Min(level / 4, ShipSlotsRow.GetSlotsForShip(ship.IDText).Count(slot => slot.Types.Contains("PASSIVE"))));
        var items = ship.Skills.Concat(passives)
            .Select(name => BaseItemRow.GetRow<ItemRow>($"{name}_R{rarity}_E{stage}"))
            .OfType<ItemRow>()
            .Select((row, slot) => InventoryItem.AtLevel(row, (level - 1) % 10 + 1, slot));
        return new Fitting(ship, level, [.. items], crew);
    }

    /// <summary>Lists the talents that crew members have learnt, one for each level.</summary>
    /// <param name="levels">Levels by the crew members' ids.</param>
    public static IEnumerable<TalentRow> TalentsOf(IReadOnlyDictionary<uint, int> levels) =>
        from member in StaticData.Crew
        where !member.Obsolete && levels.ContainsKey(member.ID)
        from row in StaticData.CrewLevels
        where row.IDText == member.IDText && row.Level <= levels[member.ID] && row.Talents.Count > 0
        select TalentRow.Get(row.Talents[0]);

    /// <summary>Lists the perks that crew members of these levels give.</summary>
    public static List<CrewPerksRow> CrewPerksOf(IReadOnlyDictionary<uint, int> levels) =>
        [.. TalentsOf(levels).SelectMany(talent => talent.PerkID).Select(CrewPerksRow.GetOrDefault).OfType<CrewPerksRow>()];

    /// <summary>Lists the perks that the whole crew gives at one level.</summary>
    public static List<CrewPerksRow> CrewPerksAtLevel(int level) => level == 0 ? [] : CrewPerksOf(StaticData.Crew.Where(member => !member.Obsolete).ToDictionary(member => member.ID, _ => level));
}
