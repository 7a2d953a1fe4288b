using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice;

/// <summary>Knows by the keys who was let in. Session numbers can be guessed: what a stranger sends under one takes nobody's place.</summary>
internal sealed class SessionAuthenticator : Link
{
    private readonly byte[] m_copy = new byte[DatagramLayout.LongestDatagram];

    public SessionAuthenticator(SessionKeys keys, TimeProvider clock) : base(true, clock)
    {
        Keys = keys;
        Restart(keys.SessionId, keys.ServerSecret, keys.ClientSecret, keys.ProtocolVersion);
    }

    public SessionKeys Keys { get; }

    public override uint CurrentFrame => 0;

    /// <summary>Looks at a datagram, which stays as it is, and answers nothing.</summary>
    public bool Knows(ReadOnlySpan<byte> datagram)
    {
        datagram.CopyTo(m_copy);
        HandleDatagram(m_copy, datagram.Length);
        return Fresh > 0;
    }

    internal override void SendSequenceUpdate(ChannelId channel) { }

    protected override void Transmit(ReadOnlySpan<byte> datagram) { }

    protected override void Received(Channel channel, ushort opcode, Type type, object message, uint fullSequence) { }
}
