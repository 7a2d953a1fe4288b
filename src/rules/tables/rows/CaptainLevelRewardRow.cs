namespace Zorth.Rules.Tables;

public sealed partial class CaptainLevelRewardRow : BaseRow
{
    public int LevelID;
    public int Order;
    public string? Icon;
    public string? Text;

    /// <summary>The name of the door to the unlocked screen: the row is shown only if that exists. Empty for rows that are always shown.</summary>
    public string? Door;
}
