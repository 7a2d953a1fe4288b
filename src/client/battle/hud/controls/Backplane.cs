using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>The background of the battle's screen. It raises events for all pointers that hit no other control.</summary>
public sealed class Backplane : Behaviour, IPointerClick, IBeginDrag, IDrag, IEndDrag
{
    public readonly ZorthEvent<PointerEvent> Clicked = new(), DragBegun = new(), Dragged = new(), DragEnded = new();

    public void OnPointerClick(PointerEvent e) => Clicked.Invoke(e);

    public void OnBeginDrag(PointerEvent e) => DragBegun.Invoke(e);

    public void OnDrag(PointerEvent e) => Dragged.Invoke(e);

    public void OnEndDrag(PointerEvent e) => DragEnded.Invoke(e);
}
