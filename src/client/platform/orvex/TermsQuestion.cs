namespace Orvex;

/// <summary>Asks through the door "terms" whether the player accepts the terms of service.</summary>
public sealed record TermsQuestion(string Locale, Action<bool> Answer);
