namespace Zorth.Engine;

/// <summary>Implemented by components that arrange the children of their object. Parents come before children; widths are set first, then heights are measured and set.</summary>
public interface ILayoutController
{
    void PlaceAcross();
    void PlaceDown();
}
