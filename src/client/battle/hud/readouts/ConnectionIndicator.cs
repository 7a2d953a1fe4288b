/*
 * Checks the connection once a second and shows one icon at most, where silence takes precedence
 * over a slow round trip.
 */
using System.Collections;
using Zorth.Client.Net;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows a warning while the connection is slow, and another one while nothing is received.</summary>
public sealed class ConnectionIndicator : Behaviour
{
    private const float SilentSeconds = 5;
    private const long SlowMicroseconds = 1_000_000;

    [Bound] private Image m_icon = null!;
    [Bound] private Sprite? m_warning;
    [Bound] private Sprite? m_error;

    protected override void OnEnable()
    {
        m_icon.Object.Active = false;
        StartRoutine(Check());
    }

    private IEnumerator Check()
    {
        while (true)
        {
            // Without a connection object the icon keeps its last state.
            if (RealtimeConnection.Instance is { RTC: { } rtc })
            {
                var sprite = rtc.TimeSinceLastPacket > SilentSeconds ? m_error : rtc.RTT.Roundtrip > SlowMicroseconds ? m_warning : null;
                // A sprite that isn't assigned hides the icon, just like a good connection.
                m_icon.Object.Active = sprite != null;
                if (sprite != null)
                    m_icon.Sprite = sprite;
            }
            yield return Wait.Seconds(1);
        }
    }
}
