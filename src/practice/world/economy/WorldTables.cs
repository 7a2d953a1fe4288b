using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Loads the table columns that only the server reads.</summary>
/// <param name="readTable">Returns the text of a table by its name, or null.</param>
public sealed class WorldTables(Func<string, string?> readTable)
{
    public DataTable<QuestDetail> Quests { get; } = new(readTable("quests"));

    public DataTable<GachaDetail> Gachas { get; } = new(readTable("gacha_box_ui_descriptions"));

    public ILookup<string, BoxContentDetail> Boxes { get; } = new DataTable<BoxContentDetail>(readTable("box_ui_descriptions")).ToLookup(line => line.IDText);

    private readonly Dictionary<string, QuestObjectiveDetail> m_objectives = new DataTable<QuestObjectiveDetail>(readTable("quest_objectives")).ToDictionary(objective => objective.TextID);

    /// <summary>The objectives of one step of a quest.</summary>
    public List<QuestObjectiveDetail> ObjectivesOf(QuestDetail quest, int step = 0) =>
        [.. StaticData.QuestSteps.Single(row => row.TextID == quest.Steps[step]).Objectives.Select(id => m_objectives[id])];
}
