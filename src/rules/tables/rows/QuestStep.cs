/*
 * Holds one quest step as plain data; its objectives share one operation.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class QuestStep : BaseRow
{
    public string TextID = "";
    public string? Description;
    public List<string> Objectives = [];
    public QuestObjectiveOperation.Operation ObjectiveOperation;
}
