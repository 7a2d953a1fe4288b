using Zorth.Data;

namespace Zorth.Tables;

public sealed partial class ProjectileRow : BaseRow
{
    private static Dictionary<string, ProjectileRow> RowMap = [];

    public string ProjectileID = "";
    public string? Visual;
    public ProjectileType.Type Type;
    public float? Radius;
    public bool? PredictShipCollisions;

    public static ProjectileRow Get(string id) => RowMap[id];

    public static void PostProcess(DataTable<ProjectileRow> table) => RowMap = Lookup.Map(table, row => row.ProjectileID);
}
