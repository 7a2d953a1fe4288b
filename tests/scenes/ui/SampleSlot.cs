using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Remembers what was dropped on it.</summary>
public sealed class SampleSlot : Behaviour, IDrop
{
    public string? Dropped { get; private set; }

    public void OnDrop(PointerEvent e) => Dropped = Draggable.GetDragged<Toggle>(e)?.Object.Name;
}
