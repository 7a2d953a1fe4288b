/*
 * Reads the round-trip time once a second and updates the text only when the whole milliseconds
 * change.
 */
using System.Collections;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the round-trip time to the server in milliseconds.</summary>
public sealed class PingText : Behaviour
{
    [Bound] private TextLocalizer m_text = null!;
    /// <summary>
    /// No measured time is -1, so the first check writes the text even for 0.
    /// </summary>
    private int m_shown = -1;

    protected override void OnEnable() => StartRoutine(Check());

    private IEnumerator Check()
    {
        while (true)
        {
            // Microseconds become milliseconds, cut off: 45,900 gives 45.
            var milliseconds = (int)((RealtimeConnection.Instance?.RTC.RTT.Roundtrip ?? 0) * 0.001f);
            if (m_shown != milliseconds)
                m_text.SetArguments(m_shown = milliseconds);
            yield return Wait.Seconds(1);
        }
    }
}
