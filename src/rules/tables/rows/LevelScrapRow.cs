/*
 * Ties a description of contents to an id and level.
 */
namespace Zorth.Rules.Tables;

public sealed partial class LevelScrapRow : BaseRow
{
    public string ID = "";
    public int Level;
    public string? ContentDescription;
}
