namespace Orvex;

/// <summary>The question whether to buy a product, for the door "practice-purchase".</summary>
/// <param name="Answer">To be called with the player's answer.</param>
public sealed record PurchaseQuestion(Billing.Product Product, Action<bool> Answer);
