using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>What opened at the pointer goes when any finger or button is released, or at Escape, before the screen below hears of it.</summary>
[UpdateOrder(UpdateOrders.Passing)]
public sealed class Passing : Behaviour
{
    private bool m_held;

    protected override void OnUpdate()
    {
        // Its own buttons have had their tap by now.
        var held = Pointers.All.Any(pointer => pointer.IsDown);
        if (m_held && !held || Input.UseKey(Key.Escape))
            Object.Destroy();
        m_held = held;
    }
}
