using System.Numerics;
using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Opens a text at the pointer when its control is tapped.</summary>
public sealed class ToolTip : Behaviour, IPointerClick
{
    private const string TopmostTag = "TopmostCanvas";
    private const float Margin = 40;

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
        if (CanvasCameras.ToLocal(canvas, e.Position, e.PressCamera, out var at))
            tip.Rect.AnchoredPosition = at - canvas.Rect.Centre;
        Layout.RebuildAll();
        // Moved as far into the canvas as its size allows.
        var (size, room) = (tip.Rect.Size, canvas.Rect);
        var low = tip.Rect.AnchoredPosition + room.Centre - size / 2;
        var high = low + size;
        var shift = Vector2.Max(room.Min + new Vector2(Margin) - low, Vector2.Zero) + Vector2.Min(room.Max - new Vector2(Margin) - high, Vector2.Zero);
        tip.Rect.AnchoredPosition += shift;
        Platform.Analytics.Log("tooltip_open", new Dictionary<string, string> { ["id"] = m_textID ?? "" }, true);
    }
}
