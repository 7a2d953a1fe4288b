using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class ProjectileRow : BaseRow
{
    private static Dictionary<string, ProjectileRow> s_rowMap = [];

    public string ProjectileID = "";
    public string? Visual;
    public ProjectileType.Type Type;
    public float? Radius;
    public bool? PredictShipCollisions;

    /// <summary>Whether it moves on the water's surface. It follows the waves, and its hits are tested in two dimensions.</summary>
    public bool RunsOnWater => Type is ProjectileType.Type.TORPEDO or ProjectileType.Type.MINE or ProjectileType.Type.FLOATING or ProjectileType.Type.WATER_SURFACE;

    public static ProjectileRow Get(string id) => s_rowMap[id];

    public static void PostProcess(DataTable<ProjectileRow> table) => s_rowMap = Lookup.Map(table, row => row.ProjectileID);
}
