namespace Orvex;

/// <summary>Asks through the door "practice-purchase" whether a purchase shall go through.</summary>
public sealed record PurchaseQuestion(Billing.Product Product, Action<bool> Answer);
