using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws the frame; without a window only the painting is left out.</summary>
internal static class Drawing
{
    /// <summary>Paints the canvases of a camera (before or after its scene), or with null those of the screen. The user interface sets it.</summary>
    public static Action<Camera?, bool>? PaintCanvases;

    public static void DrawFrame()
    {
        if (Gpu.IsReady)
        {
            Gpu.UseTarget(0, Device.ScreenWidth, Device.ScreenHeight);
            Gpu.Clear(Colour.Black, true);
        }
        Painter.View = ScreenView();
        PaintCanvases?.Invoke(null, false);
    }

    /// <summary>From pixels, counted from the lower left corner, to the picture.</summary>
    public static Matrix4x4 ScreenView() =>
        Matrix4x4.CreateScale(2f / Device.ScreenWidth, 2f / Device.ScreenHeight, 0) * Matrix4x4.CreateTranslation(-1, -1, 0);
}
