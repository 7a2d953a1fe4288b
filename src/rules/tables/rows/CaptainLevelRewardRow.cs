namespace Zorth.Rules.Tables;

public sealed partial class CaptainLevelRewardRow : BaseRow
{
    public int LevelID;
    public int Order;
    public string? Icon;
    public string? Text;

    /// <summary>The door that must exist for it; none for what always does.</summary>
    public string? Door;
}
