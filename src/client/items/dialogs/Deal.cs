using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The terms on which a thing can be bought or traded for. The feature that sells it creates the deal, and the thing's dialog shows it with a button.</summary>
/// <param name="Price">An amount of 0 means that it is free.</param>
/// <param name="Take">Buys the thing, or trades for it; null while that isn't possible.</param>
/// <param name="AvailableAtFrame">The server's frame at which the deal is available again.</param>
/// <param name="DescriptionId">The id of a text about the deal, which a chest's dialog shows instead of the chest's description.</param>
public sealed record Deal(Price Price, Action? Take, uint? AvailableAtFrame = null, string? DescriptionId = null)
{
    /// <summary>Raised when the terms of the shop's chests have changed, so that open dialogs ask for them again.</summary>
    public static readonly ZorthEvent OnChanged = new();
}
