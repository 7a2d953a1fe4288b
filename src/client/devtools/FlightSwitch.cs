using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.DevTools;

/// <summary>Switches a spectator's free camera on and off when seven fingers touch the screen or the key C is pressed.</summary>
public sealed class FlightSwitch : Behaviour
{
    private const int Fingers = 7;

    [Bound] private FlightMode m_camera = null!;
    private bool m_pressed;

    protected override void OnUpdate()
    {
        if (!DeveloperMode.IsOn || !PlayedMap.PlayerIsObserver)
            return;
        var pressed = Input.Touches.Count >= Fingers || Input.IsDown(Key.C);
        if (pressed && !m_pressed)
            m_camera.EnableFlightMode(!m_camera.Object.Active);
        m_pressed = pressed;
    }
}
