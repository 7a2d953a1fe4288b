/*
 * Selects the axis and side for RectTransform's SetInset and MoveToInset.
 */
namespace Zorth.Engine;

public enum RectEdge
{
    Left,
    Right,
    Top,
    Bottom,
}
