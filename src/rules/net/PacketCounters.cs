namespace Zorth.Rules.Net;

/// <summary>How many datagrams met each fate.</summary>
public sealed class PacketCounters
{
    public readonly long[] Counters = new long[(int)PacketEvent.MAX];

    public void Add(PacketEvent what) => Counters[(int)what]++;

    public long this[PacketEvent what] => Counters[(int)what];
}
