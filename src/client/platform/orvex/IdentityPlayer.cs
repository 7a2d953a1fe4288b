namespace Orvex;

/// <summary>Who the identity service says is playing. On a desktop no other network is linked.</summary>
public sealed record IdentityPlayer(string PlayerId, IReadOnlyList<string> Networks);
