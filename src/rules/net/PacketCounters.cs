namespace Zorth.Rules.Net;

/// <summary>Counts datagrams by what happened to them.</summary>
public sealed class PacketCounters
{
    public readonly long[] Counters = new long[(int)PacketEvent.MAX];

    public void Add(PacketEvent what) => Counters[(int)what]++;

    public long this[PacketEvent what] => Counters[(int)what];
}
