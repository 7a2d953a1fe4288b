/*
 * Groups catalog rows by ID, so that one id leads to all its items. PostProcess builds the map
 * that GetCatalog reads.
 */
namespace Zorth.Rules.Tables;

public sealed partial class CatalogRow : BaseRow
{
    private static Dictionary<string, List<CatalogRow>> s_catalogMap = [];

    public string ID = "";
    public string ItemID = "";

    /// <summary>
    /// Null for a null or unknown id.
    /// </summary>
    public static List<CatalogRow>? GetCatalog(string? id) => id == null ? null : s_catalogMap.GetValueOrDefault(id);

    public static void PostProcess(DataTable<CatalogRow> table) => s_catalogMap = Lookup.Group(table, row => row.ID);
}
