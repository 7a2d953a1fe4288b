namespace Zorth.Rules.Tables;

/// <summary>One line in the list of a box's possible contents.</summary>
public sealed partial class BoxUIDescriptionRow : BaseRow
{
    private static Dictionary<string, List<BoxUIDescriptionRow>> s_descriptionMap = [];

    public string IDText = "";
    public string? Icon;
    public int? Rarity;
    public string? Count;
    public string? PreDescription;
    public string? Description;
    public string? GachaDescription;
    public float? Probability_R1;
    public float? Probability_R2;
    public float? Probability_R3;
    public float? Probability_R4;
    public float? Probability_R5;

    /// <summary>What the line gives. "ITEM" stands for any item, whose rarity is drawn by the probabilities.</summary>
    public string? Grant;

    public static List<BoxUIDescriptionRow>? GetDescriptions(string? id) => id == null ? null : s_descriptionMap.GetValueOrDefault(id);

    public static void PostProcess(DataTable<BoxUIDescriptionRow> table) => s_descriptionMap = Lookup.Group(table, row => row.IDText);

    /// <summary>Replaces the descriptions of the boxes that the rows name. The table itself stays as loaded.</summary>
    public static void UpdateDynamicRows(DataTable<BoxUIDescriptionRow> table, IReadOnlyList<BoxUIDescriptionRow> rows)
    {
        foreach (var row in rows)
        {
            if (s_descriptionMap.TryGetValue(row.IDText, out var old))
                old.Clear();
        }
        foreach (var row in rows)
            Lookup.Append(s_descriptionMap, row.IDText, row);
    }
}
