namespace Zorth.Rules.Tables;

public sealed partial class XPCurveRow : BaseRow
{
    public string CurveID = "";

    /// <summary>The total experience that each level needs. The file has the amount from level to level, which is summed up when it is loaded.</summary>
    public List<int> Values = [];

    public static void PostProcess(DataTable<XPCurveRow> table)
    {
        foreach (var row in table)
        {
            var total = 0;
            row.Values[0] = 0;
            for (var i = 1; i < row.Values.Count; i++)
                row.Values[i] = total += row.Values[i];
        }
    }
}
