namespace Orvex;

/// <summary>Asks through the door "practice-purchase" whether a purchase shall go through.</summary>
public sealed record PurchaseQuestion(string Product, string Price, Action<bool> Answer);
