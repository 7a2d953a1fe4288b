using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Looks up effects by skill, with the columns that only the server reads.</summary>
/// <param name="effects">The text of the table of effects.</param>
public sealed class MatchTables(string? effects)
{
    private readonly ILookup<string, EffectDetail> m_bySkill = new DataTable<EffectDetail>(effects).ToLookup(row => row.Skill ?? "");

    /// <summary>Returns a skill's effects, in the table's order.</summary>
    public IEnumerable<(EffectRow Row, EffectDetail Detail)> EffectsOf(string skill) => m_bySkill[skill].Select(detail => (EffectRow.Get(detail.ID), detail));

    /// <summary>The effects that belong to no skill but to the match, as those on a captain who takes a flag or comes back.</summary>
    public IEnumerable<(EffectRow Row, EffectDetail Detail)> MatchEffects => EffectsOf("");
}
