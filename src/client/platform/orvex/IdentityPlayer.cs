namespace Orvex;

/// <summary>The player as the identity service knows them.</summary>
/// <param name="Networks">The linked networks; none on a desktop.</param>
public sealed record IdentityPlayer(string PlayerId, IReadOnlyList<string> Networks);
