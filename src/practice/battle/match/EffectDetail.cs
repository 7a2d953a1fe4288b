using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>What only the server knows of an effect; from the same table as <see cref="EffectRow"/>.</summary>
public sealed partial class EffectDetail : BaseRow
{
    public uint ID;

    /// <summary>The skill whose effect it is; none for the match's own.</summary>
    public string? Skill;

    /// <summary>The share of the item's value that it works with. Without a duration, a buff lasts that many seconds.</summary>
    public float? Value;
    public float? Radius;
}
