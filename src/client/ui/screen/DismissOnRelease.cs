using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Destroys its object, such as a tooltip or a context menu, when all pointers are released or Escape is pressed. The screen below doesn't get that Escape.</summary>
[UpdateOrder(UpdateOrders.DismissOnRelease)]
public sealed class DismissOnRelease : Behaviour
{
    private bool m_held;

    protected override void OnUpdate()
    {
        // The object's own buttons have handled the click by now.
        var held = Pointers.All.Any(pointer => pointer.IsDown);
        if (m_held && !held || Input.UseKey(Key.Escape))
            Object.Destroy();
        m_held = held;
    }
}
