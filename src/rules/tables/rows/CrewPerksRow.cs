/*
 * Holds perks of crew members and decides how their values are shown. PostProcess fills in
 * formats, shifts the ids and builds the map by text id that the lookups read. Reflection perks
 * get their format and scale from their operation, others from the table.
 */
using Zorth.Data;
using static Zorth.Data.PerksAttributeOperation;

namespace Zorth.Rules.Tables;

public sealed partial class CrewPerksRow : BasePerkRow
{
    private const string Plain = "CREW_PERK_ATTRIBUTE";
    private const string Percentage = "CREW_PERK_ATTRIBUTE_PERCENTAGE";

    private static Dictionary<string, CrewPerksRow> s_rowMap = [];

    public string IDText = "";
    public bool? ShowValueAsPercentage;
    public string? Description;

    /// <summary>The text id of the format that shows the value.</summary>
    public string? AttributeValueFormat;

    public static CrewPerksRow Get(string id) => s_rowMap[id];

    public static CrewPerksRow? GetOrDefault(string? id) => id == null ? null : s_rowMap.GetValueOrDefault(id);

    public static bool IsReflectionAttribute(PerksAttribute.Attribute? attribute) => attribute == PerksAttribute.Attribute.REFLECTION;

    /// <summary>
    /// The "or" patterns all belong to the "is", so the attribute check covers all three
    /// operations.
    /// </summary>
    public bool IsAtrributeAdditive() => IsReflectionAttribute(Attribute)
        && AttributeOperation is Operation.ADDITIVE or Operation.ADDITIVE_BASE or Operation.ADDITIVE_BASE_BUFFED;

    public bool IsAttributeMultiplicative() => IsReflectionAttribute(Attribute)
        && AttributeOperation is Operation.MULTIPLICATIVE or Operation.MULTIPLICATIVE_BASE or Operation.MULTIPLICATIVE_BASE_BUFFED;

    /// <summary>
    /// An additive reflection value of 0.05 becomes 5, to suit the plain format; a missing value
    /// counts as 0.
    /// </summary>
    public float GetDisplayValue() => (AttributeValue ?? 0) * (IsAtrributeAdditive() ? 100 : 1);

    public string? GetDisplayFormat() => IsAtrributeAdditive() ? Plain : IsAttributeMultiplicative() ? Percentage : AttributeValueFormat;

    public static void PostProcess(DataTable<CrewPerksRow> table)
    {
        foreach (var row in table)
        {
            // A null ShowValueAsPercentage counts as false and leads to the plain format.
            if (string.IsNullOrEmpty(row.AttributeValueFormat))
                row.AttributeValueFormat = !row.IsAtrributeAdditive() && row.ShowValueAsPercentage == true ? Percentage : Plain;
            // Must run once per loaded row, as a second run would shift the id again.
            row.ID += 200000;
        }
        s_rowMap = Lookup.Map(table, row => row.IDText);
    }
}
