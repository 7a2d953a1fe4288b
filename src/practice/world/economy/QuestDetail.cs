using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The columns of a quest that only the server reads, such as its reward; from the same table as <see cref="QuestRow"/>.</summary>
public sealed partial class QuestDetail : BaseRow
{
    public uint ID;
    public string TextID = "";
    public List<string> Steps = [];
    public QuestCategory.Category Category;

    /// <summary>The number of the set that the quest belongs to: one week's quests, or one guild board's.</summary>
    public int? Set;
    public int? MinLevel;
    public int? MaxLevel;
    public ResourceType.Type? RewardResource;
    public int? RewardAmount;
    public string? RewardItem;
}
