using System.Net;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Practice;

/// <summary>Receives the datagrams of all clients, passes them to their sessions and steps these.</summary>
public sealed class RealtimeServer : IDisposable
{
    /// <summary>Seconds that a client has from the login to its first datagram.</summary>
    private const int ConnectTimeout = 60;

    /// <summary>Microseconds of silence after which a client is gone.</summary>
    private const long SilenceTimeout = 30_000_000;

    /// <summary>Microseconds for which a client is told again that its session has ended, unless it confirms that sooner.</summary>
    private const long CloseTimeout = 10_000_000;

    /// <summary>How many sessions that timed out are remembered.</summary>
    private const int MaxSilentLinks = 4;

    private readonly PracticeServer m_server;
    private readonly IServerPort m_port;
    private readonly SocketAddress m_from;
    private readonly byte[] m_buffer = new byte[DatagramLayout.LongestDatagram];

    /// <summary>Sessions whose client has logged in but not connected yet, by id.</summary>
    private readonly Dictionary<uint, (SessionAuthenticator Authenticator, DateTimeOffset Until)> m_pending = [];
    private readonly Dictionary<uint, Session> m_sessions = [];

    /// <summary>Links of sessions that the server ended, kept until the client has confirmed the reason.</summary>
    private readonly Dictionary<uint, (ClientLink Link, long Until)> m_closing = [];

    /// <summary>Links of sessions that timed out. A client whose machine slept sends on, and is told to reconnect.</summary>
    private readonly Dictionary<uint, (ClientLink Link, Proto.SessionEnded.Reason Reason)> m_silent = [];
    private uint m_lastId;

    internal RealtimeServer(PracticeServer server, IServerPort port)
    {
        m_server = server;
        m_port = port;
        m_from = port.EndPoint.Serialize();
    }

    public IPEndPoint EndPoint => m_port.EndPoint;

    public IReadOnlyCollection<Session> Sessions => m_sessions.Values;

    /// <summary>Ends all other sessions and makes keys for the client that is about to connect.</summary>
    internal SessionKeys PrepareSession(int protocolVersion)
    {
        // One client at a time plays the account. The others are told so, or they would reconnect and end the new session.
        foreach (var session in m_sessions.Values.ToArray())
            End(session, Proto.SessionEnded.Reason.KICK);
        foreach (var (id, (link, _)) in m_silent.ToArray())
            m_silent[id] = (link, Proto.SessionEnded.Reason.KICK);
        foreach (var expired in m_pending.Where(e => e.Value.Until < m_server.Clock.GetUtcNow()).Select(e => e.Key).ToArray())
            m_pending.Remove(expired);
        m_server.HandleFirstLogin();
        m_server.Account.AdjustToClock(m_server.Clock.GetUtcNow());
        var keys = SessionKeys.Make(++m_lastId, protocolVersion);
        m_pending[keys.SessionId] = (new SessionAuthenticator(keys, m_server.Clock), m_server.Clock.GetUtcNow().AddSeconds(ConnectTimeout));
        return keys;
    }

    /// <summary>Handles the datagrams that have arrived, steps all sessions, and ends those whose client has left or fallen silent.</summary>
    internal void Step()
    {
        for (int length; (length = m_port.Receive(m_buffer, m_from)) > 0;)
        {
            if (length >= DatagramLayout.WithSession.Smallest)
                Receive(length);
        }
        foreach (var session in m_sessions.Values.ToArray())
        {
            session.Step();
            if (session.HasEnded || session.Link.HasFailed || session.Link.Clock - session.Link.LastReceived > SilenceTimeout)
                End(session);
        }
        while (m_silent.Count > MaxSilentLinks)
            m_silent.Remove(m_silent.Keys.Min());
        foreach (var (id, (link, until)) in m_closing)
        {
            link.Update();
            if (link.Unconfirmed == 0 || link.HasFailed || link.Clock > until)
                m_closing.Remove(id);
        }
    }

    private void Receive(int length)
    {
        var id = ClientUtil.ReadUInt32(m_buffer, 0);
        if (m_closing.TryGetValue(id, out var closing))
        {
            closing.Link.Receive(m_buffer, length, m_from);
            return;
        }
        if (m_silent.TryGetValue(id, out var silent))
        {
            AnswerSilentClient(silent.Link, silent.Reason, length);
            return;
        }
        if (!m_sessions.TryGetValue(id, out var session))
        {
            if (!m_pending.TryGetValue(id, out var pending) || !pending.Authenticator.IsGenuine(m_buffer.AsSpan(0, length)))
                return;
            m_pending.Remove(id);
            m_sessions[id] = session = new Session(m_server, pending.Authenticator.Keys, m_port, m_from);
        }
        session.Link.Receive(m_buffer, length, m_from);
    }

    /// <summary>Tells a client that still sends why its session has ended. That is sent as chat, since the other channels may still wait for lost datagrams.</summary>
    private void AnswerSilentClient(ClientLink link, Proto.SessionEnded.Reason reason, int length)
    {
        var before = link.LastReceived;
        link.Receive(m_buffer, length, m_from);
        if (link.LastReceived == before)
            return;
        link.Update();
        link.Send(new Proto.SessionEnded { reason = reason }, Proto.Channel.Semantic.Chat);
    }

    /// <param name="reason">What the client is told; null if it has left or no longer answers.</param>
    private void End(Session session, Proto.SessionEnded.Reason? reason = null)
    {
        if (!m_sessions.Remove(session.Id))
            return;
        if (reason is { } why && !session.HasEnded)
            session.Close(why);
        if (session.IsClosedByServer)
            m_closing[session.Id] = (session.Link, session.Link.Clock + CloseTimeout);
        else if (!session.HasEnded)
            m_silent[session.Id] = (session.Link, Proto.SessionEnded.Reason.RECONNECT);
        try
        {
            session.End();
        }
        catch (Exception e)
        {
            Log.Exception(e, "Practice server");
        }
    }

    internal void Wait(int microseconds) => m_port.Wait(microseconds);

    public void Dispose()
    {
        if (!m_server.Options.InMemory)
        {
            // Clients that have just logged out needn't be told that the server stops.
            Step();
            foreach (var session in m_sessions.Values.ToArray())
                End(session, Proto.SessionEnded.Reason.SHUTDOWN);
            for (var start = m_server.Clock.GetTimestamp(); m_closing.Count > 0 && m_server.Clock.GetElapsedTime(start).TotalSeconds < 1; Step())
                Wait(5000);
        }
        foreach (var session in m_sessions.Values.ToArray())
            End(session);
        m_port.Dispose();
    }
}
