namespace Zorth.Engine;

/// <summary>Implemented by components that draw themselves on a canvas, in its order, such as an effect below a widget.</summary>
internal interface IDrawnOnCanvas
{
    void PaintOnCanvas(float opacity);
}
