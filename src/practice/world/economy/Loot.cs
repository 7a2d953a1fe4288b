using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The items and resources from an opened chest.</summary>
public sealed record Loot(List<uint> ItemIds, List<Price> Resources);
