namespace Zorth.Rules.Net;

/// <summary>The 32-bit word that identifies a datagram: its number, channel and counter.</summary>
public struct Sequence(uint wireData)
{
    public const uint SeqMask = 0x1FFFFF;
    public const int SeqShift = 0;
    public const uint SemMask = 7;
    public const int SemShift = 21;
    public const uint AckMask = 0xFF;
    public const int AckShift = 24;

    public uint WireData = wireData;

    public Sequence(int id, uint number, uint counter)
        : this((number & SeqMask) | ((uint)id & SemMask) << SemShift | (counter & AckMask) << AckShift)
    {
    }

    /// <summary>The sequence number on reliable channels, the frame number on the others; both start again at 0 when they run out of bits.</summary>
    public uint Number
    {
        readonly get => WireData & SeqMask;
        set => WireData = (WireData & ~SeqMask) | (value & SeqMask);
    }

    /// <summary>The number of the channel.</summary>
    public int Id
    {
        readonly get => (int)(WireData >> SemShift & SemMask);
        set => WireData = (WireData & ~(SemMask << SemShift)) | ((uint)value & SemMask) << SemShift;
    }

    /// <summary>How many datagrams were sent with the same number before.</summary>
    public uint AckCounter
    {
        readonly get => WireData >> AckShift & AckMask;
        set => WireData = (WireData & ~(AckMask << AckShift)) | (value & AckMask) << AckShift;
    }

    public override readonly string ToString() => $"{Id}:{AckCounter}:{Number}";
}
