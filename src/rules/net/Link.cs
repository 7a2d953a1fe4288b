using System.IO.Hashing;
using System.Security.Cryptography;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Rules.Net;

/// <summary>One end of a connection: five channels, their keys and clocks. Client and server differ only in what they add to this.</summary>
public abstract class Link
{
    /// <summary>Messages within messages deeper than this are refused.</summary>
    private const int DeepestNesting = 4;

    /// <summary>On the connection's clock.</summary>
    internal const long Never = long.MaxValue / 2;

    private readonly byte[] m_wire = new byte[DatagramLayout.LongestDatagram];
    private readonly byte[] m_salted = new byte[ChaCha.BlockSize + DatagramLayout.LongestDatagram];
    private readonly byte[] m_second = new byte[DatagramLayout.LongestDatagram];
    private readonly bool m_isServer;
    private int m_nesting;
    private long m_nextResend;

    protected Link(bool isServer, TimeProvider clock)
    {
        m_isServer = isServer;
        BootTime = new BootTime(clock);
        RTT = new RTT(BootTime);
        Drops = new DropLog(BootTime);
        RXBps = new StatSampler(1_000_000, 1_000_000, 5, RTT.Now);
        TXBps = new StatSampler(1_000_000, 1_000_000, 5, RTT.Now);
    }

    protected readonly BootTime BootTime;

    internal readonly MessageBufferPool Buffers = new();
    internal readonly DropLog Drops;

    protected readonly Channel?[] Channels = new Channel?[5];

    public ChaCha SendCrypto { get; } = new(8);
    public ChaCha RecvCrypto { get; } = new(8);
    public PacketCounters Counters { get; } = new();
    public StatSampler RXBps { get; protected set; }
    public StatSampler TXBps { get; protected set; }

    /// <summary>The connection's clock and the estimate of a round trip.</summary>
    public RTT RTT { get; private set; }

    public uint SessionID { get; private set; }

    public int ProtocolVersion { get; private set; }

    /// <summary>Number of map instances since the connection began; part of the nonce on unreliable channels.</summary>
    public uint InstanceCounter { get; protected set; }

    internal DatagramLayout SendLayout { get; private set; } = DatagramLayout.WithSession;
    internal DatagramLayout RecvLayout { get; private set; } = DatagramLayout.WithSession;

    /// <summary>The server takes datagrams of the last map instance for a while: the client hears of the new one later.</summary>
    internal bool KeepsLastInstance => m_isServer;

    /// <summary>Frame number that unreliable datagrams are stamped with now.</summary>
    public abstract uint CurrentFrame { get; }

    /// <summary>Datagrams that wait for an acknowledgement or for room.</summary>
    public int Unconfirmed
    {
        get
        {
            var sum = 0;
            foreach (var channel in Channels)
                sum += channel?.Unconfirmed ?? 0;
            return sum;
        }
    }

    /// <summary>Datagrams that proved genuine and new: only the other end can have sent them just now.</summary>
    internal long Fresh;

    internal bool IsBroken
    {
        get
        {
            foreach (var channel in Channels)
            {
                if (channel is { Broken: true })
                    return true;
            }
            return false;
        }
    }

    public Channel? GetChannel(ChannelId id) => Channels[(int)id];

    /// <summary>Begins a connection: new clock, keys and channels; what the old ones still held is gone.</summary>
    protected void Restart(uint sessionId, ReadOnlySpan<byte> sendKey, ReadOnlySpan<byte> receiveKey, int protocolVersion)
    {
        if (protocolVersion is not (1 or 2))
            throw new ArgumentOutOfRangeException(nameof(protocolVersion), "invalid protocol version");
        RTT = new RTT(BootTime);
        SessionID = sessionId;
        ProtocolVersion = protocolVersion;
        InstanceCounter = 0;
        var toClient = protocolVersion == 1 ? DatagramLayout.WithSession : DatagramLayout.Short;
        SendLayout = m_isServer ? toClient : DatagramLayout.WithSession;
        RecvLayout = m_isServer ? DatagramLayout.WithSession : toClient;
        SendCrypto.SetKey(sendKey);
        RecvCrypto.SetKey(receiveKey);
        for (var i = 0; i < Channels.Length; i++)
        {
            Channels[i]?.Close();
            Channels[i] = new Channel((ChannelId)i, this);
        }
    }

    /// <summary>A new map instance: frames are counted anew, under nonces of their own.</summary>
    protected void RestartFrames()
    {
        InstanceCounter++;
        foreach (var channel in Channels)
            channel?.RestartFrames(CurrentFrame);
    }

    /// <summary>Sends a message; null sends its opcode with an empty body.</summary>
    protected bool SendMessage(ushort opcode, object? message, ChannelId id)
    {
        if (Channels[(int)id] is not { } channel)
            return false;
        var buffer = Buffers.Rent();
        var body = SendLayout.Body(channel.IsReliable);
        var length = 0;
        if (message != null && !Proto.Serializer.TryWrite(message, buffer.Data.AsSpan(body..^DatagramLayout.CheckBytes), out length))
        {
            Buffers.Return(buffer);
            return SendOversized(opcode, message!, channel);
        }
        buffer.Length = length + SendLayout.Overhead(channel.IsReliable);
        channel.SendMessage(opcode, buffer);
        return true;
    }

    /// <summary>Sends a body that is written already.</summary>
    public void RawSend(ushort opcode, ReadOnlySpan<byte> payload, ChannelId id)
    {
        if (Channels[(int)id] is not { } channel)
            return;
        var length = payload.Length + SendLayout.Overhead(channel.IsReliable);
        if (length > DatagramLayout.LongestDatagram)
        {
            Trace.TraceError("Raw message with opcode {0} would overflow buffer.", opcode);
            return;
        }
        var buffer = Buffers.Rent();
        payload.CopyTo(buffer.Data.AsSpan(SendLayout.Body(channel.IsReliable)));
        buffer.Length = length;
        channel.SendMessage(opcode, buffer);
    }

    protected virtual bool SendOversized(ushort opcode, object message, Channel channel)
    {
        Trace.TraceError("Message of type {0} would overflow buffer.", message.GetType().Name);
        return false;
    }

    /// <summary>Resends, acknowledgements.</summary>
    protected void UpdateChannels()
    {
        var next = Never;
        foreach (var channel in Channels)
            next = Math.Min(next, channel?.Update() ?? next);
        Interlocked.Exchange(ref m_nextResend, next);
    }

    /// <summary>
    /// Microseconds until the next pass must come though no datagram does, so that a loss is mended as soon as the rules allow it.
    /// In whole milliseconds: of less, a socket's wait would make nothing.
    /// </summary>
    protected int TimeToWait(int longest) => (int)Math.Clamp((Interlocked.Read(ref m_nextResend) - RTT.Now + 999) / 1000 * 1000, 0, longest);

    /// <summary>Takes one datagram as it came from the network.</summary>
    protected void HandleDatagram(byte[] buffer, int length)
    {
        var word = new Sequence(ClientUtil.ReadUInt32(buffer, RecvLayout.Word));
        if (word.Id >= Channels.Length || Channels[word.Id] is not { } channel)
        {
            Trace.TraceInformation("Invalid channel ({0})", word.Id);
            Drops.Add("no such channel");
            return;
        }
        try
        {
            channel.Receive(word, buffer, length);
        }
        catch (Exception e)
        {
            // One bad message must not end the connection.
            Drops.Add("undecodable", e);
        }
    }

    /// <summary>Hands a decrypted body on: looked up, decoded and given to <see cref="Received"/>.</summary>
    internal void DispatchReceived(Channel channel, ushort opcode, byte[] buffer, int offset, int length, uint fullSequence)
    {
        if (!MessageTypes.All.TryGetValue(opcode, out var meta))
        {
            Trace.TraceWarning("Unrecognized opcode {0} from server. Old client?", opcode);
            return;
        }
        if (m_nesting >= DeepestNesting)
        {
            Trace.TraceError("Messages are nested too deeply");
            return;
        }
        m_nesting++;
        try
        {
            Received(channel, opcode, meta.Type, MessageCodec.Read(meta, buffer.AsSpan(offset, length)), fullSequence);
        }
        finally
        {
            m_nesting--;
        }
    }

    protected abstract void Received(Channel channel, ushort opcode, Type type, object message, uint fullSequence);

    /// <summary>Puts a finished datagram on the network.</summary>
    protected abstract void Transmit(ReadOnlySpan<byte> datagram);

    internal abstract void SendSequenceUpdate(ChannelId channel);

    /// <summary>Encrypts a copy of a datagram, with the acknowledgements of this moment, and sends it.</summary>
    internal void Transmit(Channel channel, MessageBuffer buffer)
    {
        var datagram = m_wire.AsSpan(0, buffer.Length);
        buffer.Data.AsSpan(0, buffer.Length).CopyTo(datagram);
        if (channel.IsReliable)
        {
            ClientUtil.WriteUInt32(datagram, SendLayout.AckBase, channel.RecvState.FullSequence);
            ClientUtil.WriteUInt32(datagram, SendLayout.AckWindow, channel.RecvState.Window);
        }
        if (!Seal(channel, datagram))
            return;
        Transmit(datagram);
        TXBps.Push(datagram.Length + 28, RTT.Now);
    }

    private bool Seal(Channel channel, Span<byte> datagram)
    {
        var word = new Sequence(ClientUtil.ReadUInt32(datagram, SendLayout.Word));
        if (!channel.GetEpoch(channel.SendState, word, out var epoch))
        {
            Trace.TraceError("Trying to send package too far in the future or past");
            return false;
        }
        var nonce = Nonce(channel, word, epoch, InstanceCounter);
        NonceLog.Used?.Invoke(SendCrypto.KeyNumber, nonce);
        MakeSalt(SendCrypto, nonce);
        CheckValue(datagram[..^DatagramLayout.CheckBytes], datagram[^DatagramLayout.CheckBytes..]);
        SendCrypto.Process(datagram[SendLayout.Clear..]);
        return true;
    }

    /// <summary>Decrypts a datagram in place; false if its check value is wrong, and then the buffer holds nothing of use.</summary>
    internal bool Open(Channel channel, Sequence word, uint epoch, uint instance, Span<byte> datagram)
    {
        Span<byte> check = stackalloc byte[DatagramLayout.CheckBytes];
        MakeSalt(RecvCrypto, Nonce(channel, word, epoch, instance));
        RecvCrypto.Process(datagram[RecvLayout.Clear..]);
        CheckValue(datagram[..^DatagramLayout.CheckBytes], check);
        return CryptographicOperations.FixedTimeEquals(check, datagram[^DatagramLayout.CheckBytes..]);
    }

    /// <summary>Room for a second try at a datagram, since the first spoils it.</summary>
    internal byte[] Spare(ReadOnlySpan<byte> datagram)
    {
        datagram.CopyTo(m_second);
        return m_second;
    }

    private static ulong Nonce(Channel channel, Sequence word, uint epoch, uint instance)
    {
        var nonce = word.WireData | (ulong)epoch << 32;
        return channel.IsReliable ? nonce : nonce | (ulong)instance << 48;
    }

    /// <summary>The key stream's first block is the salt of the check value; the data uses what follows.</summary>
    private void MakeSalt(ChaCha cipher, ulong nonce)
    {
        cipher.SetNonce(nonce);
        var salt = m_salted.AsSpan(0, ChaCha.BlockSize);
        salt.Clear();
        cipher.Process(salt);
    }

    /// <summary>Over the salt just made and the data.</summary>
    private void CheckValue(ReadOnlySpan<byte> data, Span<byte> check)
    {
        data.CopyTo(m_salted.AsSpan(ChaCha.BlockSize));
        var all = m_salted.AsSpan(0, ChaCha.BlockSize + data.Length);
        if (ProtocolVersion == 1)
        {
            ClientUtil.WriteUInt32(check, 0, Crc32.HashToUInt32(all));
            return;
        }
        Span<byte> digest = stackalloc byte[SHA1.HashSizeInBytes];
        SHA1.HashData(all, digest);
        digest[..DatagramLayout.CheckBytes].CopyTo(check);
    }
}
