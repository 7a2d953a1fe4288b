/*
 * On a click, copies the "ToolTip" template onto the object tagged TopmostCanvas, fills in the
 * text, places it and logs the opening. Place works in the canvas's own coordinates and yields the
 * tooltip's centre. If canvas or template is missing, the click does nothing.
 */
using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Opens a tooltip when its control is clicked.</summary>
public sealed class ToolTip : Behaviour, IPointerClick
{
    private const string TopmostTag = "TopmostCanvas";
    private const float Margin = 40, Gap = 14, LargeControlHeight = 400;

    [Bound] private string? m_textID;
    private object?[]? m_arguments;

    public string? TextID { get => m_textID; set => m_textID = value; }

    public void SetArguments(params object?[]? arguments) => m_arguments = arguments;

    public void ClearArguments() => m_arguments = null;

    public void OnPointerClick(PointerEvent e)
    {
        if (Scenes.FindTagged(TopmostTag) is not { } topmost || Content.Load<SceneObject>("ToolTip") is not { } template)
            return;
        var canvas = topmost.Rect;
        var tip = template.Copy(topmost, template.Name);
        tip.Require<ToolTipContent>().SetText(m_textID, m_arguments);
        // Must come after the text is set and before Place, which needs the tooltip's final size.
        Layout.RebuildAll();
        tip.Rect.AnchoredPosition = Place(canvas, tip.Rect.Size, e) - canvas.Rect.Centre;
        Analytics.Log("tooltip_open", new Dictionary<string, string> { ["id"] = m_textID ?? "" }, true);
    }

    /// <summary>Where the tooltip goes: below its control, or above it where there is no room; at the pointer if the control is large.</summary>
    private Vector2 Place(RectTransform canvas, Vector2 size, PointerEvent e)
    {
        var room = canvas.Rect;
        CanvasCameras.ToLocal(canvas, e.Position, e.PressCamera, out var at);
        if (Transform is RectTransform rect)
        {
            Vector2 ToCanvas(Vector2 corner) => CanvasCameras.ToLocal(canvas, CanvasCameras.ToScreen(rect.ToWorld(new Vector3(corner, 0)), e.PressCamera), e.PressCamera, out var point) ? point : at;
            var (low, high) = (ToCanvas(rect.Rect.Min), ToCanvas(rect.Rect.Max));
            // Heights count upwards. With the control's lower edge at 0 and a tooltip 100 high,
            // the centre goes to -64 if the room's lower edge lies under -154.
            if (high.Y - low.Y < LargeControlHeight)
                at.Y = low.Y - Gap - size.Y > room.Min.Y + Margin ? low.Y - Gap - size.Y / 2 : high.Y + Gap + size.Y / 2;
        }
        var half = size / 2 + new Vector2(Margin);
        // The lower bound is applied last, so a tooltip too big for the canvas keeps its lower
        // left margin.
        return Vector2.Max(Vector2.Min(at, room.Max - half), room.Min + half);
    }
}
