using Zorth.Rules.Net;
using ChannelId = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice;

/// <summary>Checks whether a session's first datagram was made with the session's keys. Session ids can be guessed, so others could take over the session otherwise.</summary>
internal sealed class SessionAuthenticator : Link
{
    private readonly byte[] m_copy = new byte[DatagramLayout.LongestDatagram];

    public SessionAuthenticator(SessionKeys keys, TimeProvider clock) : base(isServer: true, clock)
    {
        Keys = keys;
        Restart(keys.SessionId, keys.ServerSecret, keys.ClientSecret, keys.ProtocolVersion);
    }

    public SessionKeys Keys { get; }

    public override uint CurrentFrame => 0;

    /// <summary>Whether a datagram was made with the session's keys. The datagram is neither changed nor answered.</summary>
    public bool IsGenuine(ReadOnlySpan<byte> datagram)
    {
        datagram.CopyTo(m_copy);
        HandleDatagram(m_copy, datagram.Length);
        return AuthenticCount > 0;
    }

    internal override void SendSequenceUpdate(ChannelId channel) { }

    protected override void Transmit(ReadOnlySpan<byte> datagram) { }

    protected override void Received(Channel channel, ushort opcode, Type type, object message, uint fullSequence) { }
}
