namespace Zorth.Engine;

/// <summary>Something that leaves foam, light or shadow on the water.</summary>
public interface ISeaMark
{
    /// <summary>The part of the water that it touches (x and z).</summary>
    Rect SeaArea { get; }

    void PaintShadow(SeaFoam foam);

    void PaintFoam(SeaFoam foam);
}
