using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>What lies behind everything on the screen and hands on the fingers that meet nothing else.</summary>
public sealed class Backplane : Behaviour, IPointerClick, IBeginDrag, IDrag, IEndDrag
{
    public event Action<PointerEvent>? Clicked, DragBegun, Dragged, DragEnded;

    public void OnPointerClick(PointerEvent e) => Clicked?.Invoke(e);

    public void OnBeginDrag(PointerEvent e) => DragBegun?.Invoke(e);

    public void OnDrag(PointerEvent e) => Dragged?.Invoke(e);

    public void OnEndDrag(PointerEvent e) => DragEnded?.Invoke(e);
}
