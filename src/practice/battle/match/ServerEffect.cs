using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>One effect of a skill with the figures of the ship that carries it.</summary>
/// <param name="Duration">Seconds that it lasts; null if it has no end of its own.</param>
public sealed record ServerEffect(EffectRow Row, float Value, float? Duration, float Radius);
