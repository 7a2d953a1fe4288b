using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Loads the table columns that only the server reads.</summary>
public sealed class WorldTables(Func<string, string?> read)
{
    public DataTable<QuestDetail> Quests { get; } = new(read("quests"));

    public DataTable<GachaDetail> Gachas { get; } = new(read("gacha_box_ui_descriptions"));

    public ILookup<string, BoxContentDetail> Boxes { get; } = new DataTable<BoxContentDetail>(read("box_ui_descriptions")).ToLookup(line => line.IDText);

    private readonly Dictionary<string, QuestObjectiveDetail> m_aims = new DataTable<QuestObjectiveDetail>(read("quest_objectives")).ToDictionary(aim => aim.TextID);

    /// <summary>The objectives of one step of a quest.</summary>
    public List<QuestObjectiveDetail> ObjectivesOf(QuestDetail quest, int step = 0) => [.. StaticData.QuestSteps.Single(row => row.TextID == quest.Steps[step]).Objectives.Select(id => m_aims[id])];
}
