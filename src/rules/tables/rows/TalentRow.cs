using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Rules.Tables;

public sealed partial class TalentRow : BaseRow
{
    private static Dictionary<string, TalentRow> RowMap = [];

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

    public static TalentRow Get(string id) => RowMap[id];

    public static void PostProcess(DataTable<TalentRow> table) => RowMap = Lookup.Map(table, row => row.TalentID);
}
