using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class AchievementRow : BaseRow
{
    public enum AchievementStatus
    {
        ENABLED = 0,
        DISABLED = 1,
    }

    /// <summary>Counts the best rating ever reached, which opens maps.</summary>
    public const uint BestInfamy = 42;

    public uint ID;
    public string IDText = "";
    public string Name = "";
    public string? Description;
    public string? Icon;
    public Achievement.Group Group;
    public uint Tier;
    public ulong Requirement;
    public string? Reward;
    public AchievementStatus Status;
    public uint Priority;
    public int? Highlight;
    public int? Family;
    public string? GameCenterID;
    public string? GooglePlayID;
    public uint Order;
}
