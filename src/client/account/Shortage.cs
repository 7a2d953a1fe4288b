using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>What the player lacks to pay for something: the shop's door "shortage" offers it.</summary>
/// <param name="GoOn">What it was needed for, once it is there.</param>
/// <param name="Closed">Called when the offer is closed.</param>
public sealed record Shortage(IReadOnlyList<Price> Missing, Action GoOn, Action? Closed);
