/*
 * Samples the connection's round-trip estimate once per frame on arena and tutorial maps, and
 * reports the mean along with the shares.
 */
using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Probes;

/// <summary>Reports the round-trip times to the server during a battle.</summary>
public sealed class LatencyAnalytics() : BucketProbe(12, 50)
{
    private long m_total;

    protected override string EventName => "ping";

    protected override void OnUpdate()
    {
        if (PlayedMap.MapData?.Type is not (MapType.Type.ARENA or MapType.Type.TUTORIAL) || RealtimeConnection.Instance is not { } connection)
            return;
        var estimate = connection.RTC.RTT.Roundtrip;
        // Must come before Count, which may send the report at once and so read this total in
        // Fill.
        m_total += estimate;
        // An estimate of 120,000 falls into bucket 2, named 100-150, and counts as 120 in the
        // average.
        Count((int)Math.Min(11, estimate / 50_000), GameTime.RealDelta);
    }

    protected override void Fill(Dictionary<string, string> param) =>
        param["average"] = (m_total / Samples * 0.001f).ToString(CultureInfo.InvariantCulture);
}
