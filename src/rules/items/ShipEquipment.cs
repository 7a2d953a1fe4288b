using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>What raises the figures of a ship and of each thing on it: all that is fitted to it, and what its crew members have learnt.</summary>
public sealed record ShipEquipment(IReadOnlyList<InventoryItem> Items, IReadOnlyList<CrewPerksRow> Crew);
