using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Shortens a bar by cutting off its fill instead of squeezing it: the mask gets the shown length, the picture inside it keeps the full one.</summary>
internal static class BarMask
{
    public static void Set(RectTransform? mask, RectEdge edge, float length, float full)
    {
        if (mask == null)
            return;
        mask.SetInset(edge, 0, length);
        if (mask.Object.Children is [{ Transform: RectTransform fill }, ..])
            fill.SetInset(edge, 0, full);
    }
}
