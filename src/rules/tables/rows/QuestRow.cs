/*
 * Holds a quest's ids, name and icon, and its list of steps.
 */
namespace Zorth.Rules.Tables;

public sealed partial class QuestRow : BaseRow
{
    public uint ID;
    public string TextID = "";
    public string Name = "";
    public string? Icon;
    public List<string> Steps = [];
}
