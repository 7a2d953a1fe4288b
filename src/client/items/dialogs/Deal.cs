using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>On what terms a dialog's thing can be had. Who sells it makes the deal, the dialog shows it and its button takes it.</summary>
/// <param name="Price">An amount of 0 is free.</param>
/// <param name="Take">Null while it can't be had.</param>
/// <param name="OpensAt">The server's frame at which it can be had again.</param>
/// <param name="Words">The id of a text about the deal, which a chest's dialog tells in the place of its description.</param>
public sealed record Deal(Price Price, Action? Take, uint? OpensAt = null, string? Words = null)
{
    /// <summary>The shop's chests have new terms: who shows some asks for them again.</summary>
    public static readonly ZorthEvent OnChanged = new();
}
