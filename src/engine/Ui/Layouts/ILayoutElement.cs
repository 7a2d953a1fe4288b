namespace Zorth.Engine;

/// <summary>
/// Implemented by components that request a size for their object. Negative values request nothing. Of several components on an object the one with the highest
/// priority counts, then the largest value. Widths are read after <see cref="MeasureAcross"/>, heights after <see cref="MeasureDown"/>, when the width is final.
/// </summary>
public interface ILayoutElement
{
    void MeasureAcross() { }
    void MeasureDown() { }
    float MinWidth => -1;
    float PreferredWidth => -1;
    float FlexibleWidth => -1;
    float MinHeight => -1;
    float PreferredHeight => -1;
    float FlexibleHeight => -1;
    int LayoutPriority => 0;
}
