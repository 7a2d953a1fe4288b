namespace Zorth.Engine;

/// <summary>Implemented by components that draw foam, light or shadows on the water.</summary>
public interface ISeaMark
{
    /// <summary>The area of the water on which it draws, in x and z.</summary>
    Rect SeaArea { get; }

    void PaintShadow(SeaFoam foam);

    void PaintFoam(SeaFoam foam);
}
