/*
 * Holds the display text, colour and size of an entry for a box, with a range of levels.
 */
using Zorth.Engine;

namespace Zorth.Rules.Tables;

public sealed partial class GachaUIDescriptionRow : BaseRow
{
    public uint ID;
    public string BoxID = "";
    public string? Name;
    public string? Type;
    public Colour? TypeColour;
    public string? Description;
    public float SizeMultiplier;
    public uint MinLevel;
    public uint MaxLevel;
}
