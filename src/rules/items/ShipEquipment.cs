using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>Everything that gives bonuses to a ship and to the items on it: the fitted items, and the perks that the crew members have learnt.</summary>
public sealed record ShipEquipment(IReadOnlyList<InventoryItem> Items, IReadOnlyList<CrewPerksRow> Crew);
