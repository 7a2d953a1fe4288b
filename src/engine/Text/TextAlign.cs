/*
 * Names the horizontal alignments of a text; Left, being zero, is the default.
 */
namespace Zorth.Engine;

public enum TextAlign
{
    Left,
    Centre,
    Right,
}
