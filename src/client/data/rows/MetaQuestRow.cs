/*
 * Derives the length of each meta quest from its rows, which may come in any order.
 */
namespace Zorth.Tables;

public sealed partial class MetaQuestRow : BaseRow
{
    /// <summary>The highest sub-quest of each meta quest.</summary>
    public static readonly Dictionary<uint, uint> QuestLengths = [];

    public uint MetaQuestID;
    public uint SubQuestIndex;

    public static void PostProcess(DataTable<MetaQuestRow> table)
    {
        QuestLengths.Clear();
        // Rows with the indexes 1, 3 and 2 leave 3, since a quest not yet seen counts as 0.
        foreach (var row in table)
            QuestLengths[row.MetaQuestID] = Math.Max(QuestLengths.GetValueOrDefault(row.MetaQuestID), row.SubQuestIndex);
    }
}
