using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The columns of the table of effects that only the server reads; <see cref="EffectRow"/> has the others.</summary>
public sealed partial class EffectDetail : BaseRow
{
    public uint ID;

    /// <summary>The skill that has the effect; null for effects of the match itself.</summary>
    public string? Skill;

    /// <summary>The share of the item's value that is the effect's strength or, for a buff without a duration, its length in seconds.</summary>
    public float? Value;

    /// <summary>Distance at which an effect on an area still acts.</summary>
    public float? Radius;
}
