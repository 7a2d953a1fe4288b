/*
 * Describes a talent and its perks, and finds it by TalentID, not by the number in ID. PostProcess
 * has to fill the map before Get is used.
 */
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Rules.Tables;

public sealed partial class TalentRow : BaseRow
{
    private static Dictionary<string, TalentRow> s_rowMap = [];

    public int ID;
    public string TalentID = "";
    public TalentType.Type Type;
    public List<string> PerkID = [];
    public string? Image;
    public string? Icon;
    public string? IconDescription;
    public float? SCCrewBonus;
    public float? SCItemBonus;
    public Colour? Color;
    public string? TalentDescription;

    /// <summary>
    /// Throws for an unknown ID; there is no null result to check.
    /// </summary>
    public static TalentRow Get(string id) => s_rowMap[id];

    public static void PostProcess(DataTable<TalentRow> table) => s_rowMap = Lookup.Map(table, row => row.TalentID);
}
