using Zorth.Data;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>The server's columns of a quest: who gets it, and what it pays.</summary>
public sealed partial class QuestLine : BaseRow
{
    public uint ID;
    public QuestCategory.Category Category;

    /// <summary>The weekly quests of one set come together.</summary>
    public uint? Set;
    public uint MinLevel;
    public string? RewardResource;
    public uint? RewardAmount;
    public string? RewardItem;
}
