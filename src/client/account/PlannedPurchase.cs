using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>A purchase that the player has to confirm. The shop's door "purchase" opens a dialog for it.</summary>
/// <param name="Title">The id of the dialog's title.</param>
/// <param name="Buy">Called when the player confirms.</param>
public sealed record PlannedPurchase(string Title, Price Goods, Price Cost, Action Buy);
