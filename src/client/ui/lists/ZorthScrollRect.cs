using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A scroll view for lists that grow or shrink above what is being read: its content can be shifted while a drag or a fling goes on.</summary>
public class ZorthScrollRect : ScrollView
{
    /// <summary>Shifts the content, for instance after rows were added above. A drag under way goes on from there without a jump.</summary>
    public void OffsetContent(Vector2 offset)
    {
        if (Content == null)
            return;
        Content.AnchoredPosition += offset;
        ShiftDrag(offset, Vector2.Zero);
    }

    public void OffsetPointerStart(Vector2 offset) => ShiftDrag(Vector2.Zero, offset);
}
