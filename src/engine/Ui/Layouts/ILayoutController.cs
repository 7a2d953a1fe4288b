namespace Zorth.Engine;

/// <summary>Places the objects below its own, parents before children: first all across, then, after the heights are measured, all down.</summary>
public interface ILayoutController
{
    void PlaceAcross();
    void PlaceDown();
}
