using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>One effect of a skill, with the values that it has on the ship that carries the skill.</summary>
/// <param name="Value">The effect's strength as a factor on the skill's value.</param>
/// <param name="Duration">Seconds that it lasts; null if something else ends it.</param>
public sealed record ServerEffect(EffectRow Row, float Value, float? Duration, float Radius);
