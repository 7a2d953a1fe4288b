using System.Net;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice;

/// <summary>Sends messages to one client and receives its own; the server's end of the connection.</summary>
public sealed class ClientLink : Link
{
    /// <summary>How many bytes of a message that is too long for one datagram are sent in each.</summary>
    private const int MaxSegmentLength = 1000;

    private readonly IServerPort m_port;
    private readonly SocketAddress m_address;
    private readonly Action<object, uint> m_onReceived;

    /// <summary>When the current map's frame 0 was, on <see cref="Clock"/>.</summary>
    private long m_instanceStart;

    /// <summary>Starts the link and its clock.</summary>
    /// <param name="received">Gets each message with its frame, which is 0 on reliable channels.</param>
    internal ClientLink(SessionKeys keys, IServerPort port, SocketAddress address, TimeProvider clock, Action<object, uint> received)
        : base(isServer: true, clock)
    {
        m_port = port;
        m_address = new SocketAddress(address.Family, address.Size);
        address.Buffer.CopyTo(m_address.Buffer);
        m_onReceived = received;
        Restart(keys.SessionId, keys.ServerSecret, keys.ClientSecret, keys.ProtocolVersion);
    }

    /// <summary>Microseconds since the client connected.</summary>
    public long Clock => RTT.Now;

    /// <summary>When the last datagram of the client arrived, on <see cref="Clock"/>.</summary>
    public long LastReceived { get; private set; }

    /// <summary>Whether a channel can't send any more: a message was resent too often, or the frame number jumped too far. The server then ends the session.</summary>
    public bool HasFailed => IsBroken;

    public override uint CurrentFrame => (uint)Math.Max(0, (Clock - m_instanceStart) * Frames.PerSecond / 1_000_000);

    /// <summary>Sets frame 0 to this many microseconds ago: for a new map, or when the clock has jumped. Returns by how many microseconds the client must shift its own frame 0.</summary>
    internal long BeginInstance(long microsecondsAgo)
    {
        var start = Clock - microsecondsAgo;
        var offset = start - m_instanceStart;
        m_instanceStart = start;
        return offset;
    }

    /// <summary>Numbers datagrams by the frames that <see cref="BeginInstance"/> has set; called when the client has been told its offset.</summary>
    internal void EnterInstance() => RestartFrames();

    /// <summary>Handles a datagram, and answers to its sender from now on if it is genuine.</summary>
    internal void Receive(byte[] buffer, int length, SocketAddress from)
    {
        var countBefore = AuthenticCount;
        HandleDatagram(buffer, length);
        if (AuthenticCount == countBefore)
            return;
        // Only a genuine datagram that is new may change the client's address: others can copy an old one and send it again.
        from.Buffer.CopyTo(m_address.Buffer);
        LastReceived = Clock;
    }

    /// <summary>Sends what is due: new messages, confirmations, and datagrams that the client hasn't confirmed in time.</summary>
    internal void Update() => UpdateChannels();

    /// <summary>Sends a message on a channel.</summary>
    public void Send(object message, ChannelId channel)
    {
        if (!MessageTypes.Opcodes.TryGetValue(message.GetType(), out var opcode))
            throw new ArgumentException($"{message.GetType()} has no opcode", nameof(message));
        if (message is ShipPhysUpdate packed)
        {
            Span<byte> body = stackalloc byte[ShipPhysUpdate.LongestLength];
            RawSend(opcode, body[..packed.encode(body)], channel);
            return;
        }
        SendMessage(opcode, message, channel);
    }

    /// <summary>Sends several messages as one, so that the client handles them in the same frame.</summary>
    public void SendTogether(ChannelId channel, params ReadOnlySpan<object> messages)
    {
        var bundle = new Proto.MessageBundle();
        foreach (var message in messages)
            bundle.messages.Add(new Proto.BundledMessage { opcode = MessageTypes.Opcodes[message.GetType()], Data = Proto.Serializer.ToBytes(message) });
        Send(bundle, channel);
    }

    /// <summary>Sends a message that is too long for one datagram in segments; only reliable channels can.</summary>
    protected override bool SendOversized(ushort opcode, object message, Channel channel)
    {
        if (!channel.IsReliable)
            return base.SendOversized(opcode, message, channel);
        var body = Proto.Serializer.ToBytes(message);
        if (body.Length > LargeMessage.Largest)
            return base.SendOversized(opcode, message, channel);
        for (var start = 0; start < body.Length; start += MaxSegmentLength)
        {
            var end = Math.Min(start + MaxSegmentLength, body.Length);
            var segment = new Proto.LargePacket { remaining = (uint)(body.Length - end), nested_data = body[start..end] };
            if (start == 0)
                segment.nested_opcode = opcode;
            Send(segment, channel.Id);
        }
        return true;
    }

    internal override void SendSequenceUpdate(ChannelId channel) => Send(new Proto.SequenceUpdate(), channel);

    protected override void Transmit(ReadOnlySpan<byte> datagram) => m_port.Send(datagram, m_address);

    protected override void Received(Channel channel, ushort opcode, Type type, object message, uint fullSequence)
    {
        switch (message)
        {
            // The client sends every reply back: replying to that again would go on for ever.
            case Proto.TimeSync { reply_atSpecified: true }:
            case Proto.SequenceUpdate:
                return;
            case Proto.TimeSync request:
                request.reply_at = Clock;
                Send(request, ChannelId.Physics);
                return;
            default:
                m_onReceived(message, channel.IsReliable ? 0 : fullSequence);
                return;
        }
    }
}
