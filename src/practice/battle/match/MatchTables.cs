using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Looks up the effects of a skill, with the columns that only the server reads.</summary>
public sealed class MatchTables(string? effects)
{
    private readonly ILookup<string, EffectDetail> m_bySkill = new DataTable<EffectDetail>(effects).ToLookup(row => row.Skill ?? "");

    /// <summary>A skill's effects in their order; those of the match itself for an empty id.</summary>
    public IEnumerable<(EffectRow Row, EffectDetail Detail)> EffectsOf(string skill) => m_bySkill[skill].Select(detail => (EffectRow.Get(detail.ID), detail));
}
