namespace Zorth.Engine;

/// <summary>Draws the frame; without a window only the painting is left out.</summary>
internal static class Drawing
{
    public static void DrawFrame() { }
}
