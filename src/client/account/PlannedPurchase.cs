using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>Something that is bought only after a second look: the shop's door "purchase" shows the goods beside their price.</summary>
/// <param name="Title">A text's id.</param>
/// <param name="Buy">Called once the player agrees.</param>
public sealed record PlannedPurchase(string Title, Price Goods, Price Cost, Action Buy);
