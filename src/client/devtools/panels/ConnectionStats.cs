/*
 * Rewrites one label on every update with figures from the realtime connection, and leaves the
 * last text standing while there is no connection or it has no RTC.
 */
using System.Globalization;
using Zorth.Client.Net;
using Zorth.Engine;

namespace Zorth.Client.DevTools;

/// <summary>Shows the current speed, latency and clocks of the connection.</summary>
public sealed class ConnectionStats : Behaviour
{
    [Bound] private Label m_text = null!;

    protected override void OnUpdate()
    {
        if (RealtimeConnection.Instance is not { RTC: { } rtc } line)
            return;
        // The start of the instance on the local clock, converted to the remote one. Dividing by
        // 1e6 below shows 2500000 as 2.5, just as a Roundtrip of 45000 becomes 45msec.
        var age = rtc.TimeSync.LocalToRemote(rtc.InstanceLocalClock);
        m_text.Text = string.Create(CultureInfo.InvariantCulture, $"Send: {rtc.TXBps.Mean / 1024:F2}KBps\nReceive: {rtc.RXBps.Mean / 1024:F2}KBps\nPing: {rtc.RTT.Roundtrip / 1000}msec\n")
            + string.Create(CultureInfo.InvariantCulture,
                $"Instance age: {age / 1e6:F1}\nWrapped clock: {SyncedTime.FrameFixedNow.SecondsWrapped:F1}\nTime since recv() success: {rtc.TimeSinceLastPacket:F2}\n")
            + string.Create(CultureInfo.InvariantCulture, $"Unconfirmed: {rtc.Unconfirmed}\nFrame: {line.Frame.Id} Raw Frame: {rtc.FrameId()}");
    }
}
