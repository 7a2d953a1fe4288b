namespace Orvex;

/// <summary>The question whether the player accepts the terms of service, for the door "terms".</summary>
/// <param name="Answer">To be called with the player's answer.</param>
public sealed record TermsQuestion(string Locale, Action<bool> Answer);
