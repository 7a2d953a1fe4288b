using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class AchievementRow : BaseRow
{
    public enum AchievementStatus
    {
        ENABLED = 0,
        DISABLED = 1,
    }

    /// <summary>The id of the achievement that counts the highest infamy ever reached, which unlocks maps.</summary>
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
