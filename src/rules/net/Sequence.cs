namespace Zorth.Rules.Net;

/// <summary>The word that numbers a datagram: number, channel and counter, as they stand on the wire.</summary>
public struct Sequence(uint wireData)
{
    public const uint SEQ_MASK = 0x1FFFFF;
    public const int SEQ_SHIFT = 0;
    public const uint SEM_MASK = 7;
    public const int SEM_SHIFT = 21;
    public const uint ACK_MASK = 0xFF;
    public const int ACK_SHIFT = 24;

    public uint WireData = wireData;

    public Sequence(int id, uint number, uint counter)
        : this((number & SEQ_MASK) | ((uint)id & SEM_MASK) << SEM_SHIFT | (counter & ACK_MASK) << ACK_SHIFT)
    {
    }

    /// <summary>Sequence number on reliable channels, frame number on the others, without its epoch.</summary>
    public uint Number
    {
        readonly get => WireData & SEQ_MASK;
        set => WireData = (WireData & ~SEQ_MASK) | (value & SEQ_MASK);
    }

    /// <summary>The channel.</summary>
    public int Id
    {
        readonly get => (int)(WireData >> SEM_SHIFT & SEM_MASK);
        set => WireData = (WireData & ~(SEM_MASK << SEM_SHIFT)) | ((uint)value & SEM_MASK) << SEM_SHIFT;
    }

    /// <summary>How many datagrams went out under this number before.</summary>
    public uint AckCounter
    {
        readonly get => WireData >> ACK_SHIFT & ACK_MASK;
        set => WireData = (WireData & ~(ACK_MASK << ACK_SHIFT)) | (value & ACK_MASK) << ACK_SHIFT;
    }

    public override readonly string ToString() => $"{Id}:{AckCounter}:{Number}";
}
