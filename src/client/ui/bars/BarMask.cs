using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Cuts a bar's fill instead of squeezing it: the mask gets the shown length, what is in it keeps the full one.</summary>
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
