/*
 * Holds the season points that a badge level asks for, with its icon.
 */
namespace Zorth.Rules.Tables;

public sealed partial class BadgeLevelRow : BaseRow
{
    public uint BadgeLevel;
    public uint MinSeasonPoints;
    public string? Icon;
    public bool Special;
}
