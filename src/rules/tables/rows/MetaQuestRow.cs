/*
 * Lists the sub-quests of meta quests and derives each quest's highest index.
 */
namespace Zorth.Rules.Tables;

public sealed partial class MetaQuestRow : BaseRow
{
    /// <summary>The highest index of a sub-quest for each meta quest.</summary>
    public static Dictionary<uint, uint> QuestLengths { get; private set; } = [];

    public uint MetaQuestID;
    public uint SubQuestIndex;

    public static void PostProcess(DataTable<MetaQuestRow> table)
    {
        var lengths = new Dictionary<uint, uint>();
        // Rows may come in any order: indexes 2, 3 and 1 give 3. A quest not seen yet starts from
        // 0.
        foreach (var row in table)
            lengths[row.MetaQuestID] = Math.Max(lengths.GetValueOrDefault(row.MetaQuestID), row.SubQuestIndex);
        QuestLengths = lengths;
    }
}
