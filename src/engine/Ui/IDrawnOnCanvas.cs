namespace Zorth.Engine;

/// <summary>Something that paints itself in its place in a canvas's order, such as an effect below a widget..</summary>
internal interface IDrawnOnCanvas
{
    void PaintOnCanvas(float opacity);
}
