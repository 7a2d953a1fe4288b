namespace Zorth.Rules.Tables;

public sealed partial class CatalogRow : BaseRow
{
    private static Dictionary<string, List<CatalogRow>> CatalogMap = [];

    public string ID = "";
    public string ItemID = "";

    public static List<CatalogRow>? GetCatalog(string? id) => id == null ? null : CatalogMap.GetValueOrDefault(id);

    public static void PostProcess(DataTable<CatalogRow> table) => CatalogMap = Lookup.Group(table, row => row.ID);
}
