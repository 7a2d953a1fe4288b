using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>The resources that the player lacks to pay for something. The shop's door "shortage" opens a dialog that sells them.</summary>
/// <param name="GoOn">Called once the player has bought them, to go on with what they were needed for.</param>
/// <param name="Closed">Called when the dialog is closed.</param>
public sealed record Shortage(IReadOnlyList<Price> Missing, Action GoOn, Action? Closed);
