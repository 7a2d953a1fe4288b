using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>What only the server knows of a quest; from the same table as <see cref="QuestRow"/>.</summary>
public sealed partial class QuestDetail : BaseRow
{
    public uint ID;
    public string TextID = "";
    public List<string> Steps = [];
    public QuestCategory.Category Category;

    /// <summary>Quests that come together: those of one week, or of one guild board.</summary>
    public int? Set;
    public int? MinLevel;
    public int? MaxLevel;
    public ResourceType.Type? RewardResource;
    public int? RewardAmount;
    public string? RewardItem;
}
