namespace Zorth.Tables;

public sealed partial class CaptainLevelRewardRow : BaseRow
{
    public int LevelID;
    public int Order;
    public string? Icon;
    public string? Text;
}
