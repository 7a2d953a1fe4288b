using System.IO.Hashing;
using System.Security.Cryptography;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Rules.Net;

/// <summary>One end of a connection, with its five channels, keys and clocks: the base class of the client's connection and the server's.</summary>
public abstract class Link
{
    /// <summary>Messages can contain messages; deeper levels than this are refused.</summary>
    private const int DeepestNesting = 4;

    /// <summary>A time on the connection's clock that is never reached.</summary>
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

    /// <summary>Whether datagrams of the previous map instance are still accepted for a while. The server does so, since the client learns of a new instance later.</summary>
    internal bool KeepsLastInstance => m_isServer;

    /// <summary>The present frame number, which unreliable datagrams carry.</summary>
    public abstract uint CurrentFrame { get; }

    /// <summary>How many datagrams wait for their acknowledgement, or to be sent at all.</summary>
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

    /// <summary>How many received datagrams were authentic and no repeats. When it grows, the other end is alive.</summary>
    internal long AuthenticCount;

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

    /// <summary>Starts a new connection with a new clock, keys and channels. Messages that wait in the old channels are lost.</summary>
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

    /// <summary>Starts a new map instance, in which frames are counted from the start; its number keeps the nonces unique.</summary>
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

    /// <summary>Sends a message whose body is already encoded.</summary>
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

    /// <summary>Called for a message that is too long for one datagram. Returns whether it was sent; this base class only logs an error.</summary>
    protected virtual bool SendOversized(ushort opcode, object message, Channel channel)
    {
        Trace.TraceError("Message of type {0} would overflow buffer.", message.GetType().Name);
        return false;
    }

    /// <summary>Lets all channels resend and acknowledge what is due.</summary>
    protected void UpdateChannels()
    {
        var next = Never;
        foreach (var channel in Channels)
            next = Math.Min(next, channel?.Update() ?? next);
        Interlocked.Exchange(ref m_nextResend, next);
    }

    /// <summary>
    /// Microseconds until <see cref="UpdateChannels"/> must be called again even if no datagram comes, so that lost ones are resent in time.
    /// Rounded up to whole milliseconds, since a socket would round smaller waits down to nothing.
    /// </summary>
    protected int TimeToWait(int longest) => (int)Math.Clamp((Interlocked.Read(ref m_nextResend) - RTT.Now + 999) / 1000 * 1000, 0, longest);

    /// <summary>Handles a datagram that has come from the network.</summary>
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
            // A faulty message must not end the connection.
            Drops.Add("undecodable", e);
        }
    }

    /// <summary>Decodes the body of a message by its opcode and passes it to <see cref="Received"/>.</summary>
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

    /// <summary>Sends an encrypted datagram over the network.</summary>
    protected abstract void Transmit(ReadOnlySpan<byte> datagram);

    /// <summary>Sends an empty message on a reliable channel: its new sequence number resets the counter of acknowledgements, which has run out.</summary>
    internal abstract void SendSequenceUpdate(ChannelId channel);

    /// <summary>Adds the present acknowledgements to a copy of a datagram, encrypts it and sends it.</summary>
    internal void Transmit(Channel channel, MessageBuffer buffer)
    {
        var datagram = m_wire.AsSpan(0, buffer.Length);
        buffer.Data.AsSpan(0, buffer.Length).CopyTo(datagram);
        if (channel.IsReliable)
        {
            ClientUtil.WriteUInt32(datagram, SendLayout.AckBase, channel.RecvState.FullSequence);
            ClientUtil.WriteUInt32(datagram, SendLayout.AckWindow, channel.RecvState.Window);
        }
        if (!Encrypt(channel, datagram))
            return;
        Transmit(datagram);
        TXBps.Push(datagram.Length + 28, RTT.Now);
    }

    /// <summary>Writes the check value and encrypts a datagram in place; returns false if its number is too far from the present one.</summary>
    private bool Encrypt(Channel channel, Span<byte> datagram)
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
        SendCrypto.Process(datagram[SendLayout.ClearBytes..]);
        return true;
    }

    /// <summary>Decrypts a datagram in place. Returns false if its check value is wrong; then the contents of the buffer are useless.</summary>
    internal bool Decrypt(Channel channel, Sequence word, uint epoch, uint instance, Span<byte> datagram)
    {
        Span<byte> check = stackalloc byte[DatagramLayout.CheckBytes];
        MakeSalt(RecvCrypto, Nonce(channel, word, epoch, instance));
        RecvCrypto.Process(datagram[RecvLayout.ClearBytes..]);
        CheckValue(datagram[..^DatagramLayout.CheckBytes], check);
        return CryptographicOperations.FixedTimeEquals(check, datagram[^DatagramLayout.CheckBytes..]);
    }

    /// <summary>Copies a datagram for a second attempt to decrypt it, since a failed one destroys the original.</summary>
    internal byte[] CopyForRetry(ReadOnlySpan<byte> datagram)
    {
        datagram.CopyTo(m_second);
        return m_second;
    }

    private static ulong Nonce(Channel channel, Sequence word, uint epoch, uint instance)
    {
        var nonce = word.WireData | (ulong)epoch << 32;
        return channel.IsReliable ? nonce : nonce | (ulong)instance << 48;
    }

    /// <summary>Puts the first block of the key stream before the data of the check value; the data is encrypted with the following ones.</summary>
    private void MakeSalt(ChaCha cipher, ulong nonce)
    {
        cipher.SetNonce(nonce);
        var salt = m_salted.AsSpan(0, ChaCha.BlockSize);
        salt.Clear();
        cipher.Process(salt);
    }

    /// <summary>Computes the check value of data, with the block from <see cref="MakeSalt"/> before it.</summary>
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
