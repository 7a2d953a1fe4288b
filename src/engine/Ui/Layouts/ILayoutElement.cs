namespace Zorth.Engine;

/// <summary>
/// Tells how much room an object wants. A negative answer says nothing. Of several on one object the highest priority counts, then the largest answer.
/// Widths are asked for after <see cref="MeasureAcross"/>; heights after <see cref="MeasureDown"/>, when the final width is known.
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
