using System.Net;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Practice;

/// <summary>Takes the datagrams of all clients, finds their sessions and lets these go on.</summary>
public sealed class RealtimeServer : IDisposable
{
    /// <summary>Seconds a client may take from the login to its first datagram.</summary>
    private const int LongestWait = 60;

    /// <summary>Microseconds of silence after which a client is gone.</summary>
    private const long LongestSilence = 30_000_000;

    /// <summary>Microseconds for which an ended session's last word is sent again.</summary>
    private const long LongestFarewell = 10_000_000;

    private const int MostSilent = 4;

    private readonly PracticeServer m_server;
    private readonly IServerPort m_port;
    private readonly SocketAddress m_from;
    private readonly byte[] m_buffer = new byte[DatagramLayout.LongestDatagram];
    private readonly Dictionary<uint, (SessionAuthenticator Door, DateTimeOffset Until)> m_expected = [];
    private readonly Dictionary<uint, Session> m_sessions = [];

    /// <summary>Ended sessions whose client may not have heard why.</summary>
    private readonly Dictionary<uint, (ClientLink Link, long Until)> m_leaving = [];

    /// <summary>Sessions that ended in silence. A client that slept meanwhile speaks on, and hears that it must start over.</summary>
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

    /// <summary>Makes keys for a client that is about to connect.</summary>
    internal SessionKeys Expect(int protocolVersion)
    {
        // A player is in one place only; without a word the other window would come back and end this one.
        foreach (var session in m_sessions.Values.ToArray())
            End(session, Proto.SessionEnded.Reason.KICK);
        foreach (var (id, (link, _)) in m_silent.ToArray())
            m_silent[id] = (link, Proto.SessionEnded.Reason.KICK);
        foreach (var old in m_expected.Where(e => e.Value.Until < m_server.Clock.GetUtcNow()).Select(e => e.Key).ToArray())
            m_expected.Remove(old);
        m_server.StartSaving();
        m_server.Account.KeepTime(m_server.Clock.GetUtcNow());
        var keys = SessionKeys.Make(++m_lastId, protocolVersion);
        m_expected[keys.SessionId] = (new SessionAuthenticator(keys, m_server.Clock), m_server.Clock.GetUtcNow().AddSeconds(LongestWait));
        return keys;
    }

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
            if (session.HasEnded || session.Link.HasFailed || session.Link.Clock - session.Link.LastReceived > LongestSilence)
                End(session);
        }
        while (m_silent.Count > MostSilent)
            m_silent.Remove(m_silent.Keys.Min());
        foreach (var (id, (link, until)) in m_leaving)
        {
            link.Update();
            if (link.Unconfirmed == 0 || link.HasFailed || link.Clock > until)
                m_leaving.Remove(id);
        }
    }

    private void Receive(int length)
    {
        var id = ClientUtil.ReadUInt32(m_buffer, 0);
        if (m_leaving.TryGetValue(id, out var leaving))
        {
            leaving.Link.Receive(m_buffer, length, m_from);
            return;
        }
        if (m_silent.TryGetValue(id, out var silent))
        {
            Wake(silent.Link, silent.Reason, length);
            return;
        }
        if (!m_sessions.TryGetValue(id, out var session))
        {
            if (!m_expected.TryGetValue(id, out var expected) || !expected.Door.Knows(m_buffer.AsSpan(0, length)))
                return;
            m_expected.Remove(id);
            m_sessions[id] = session = new Session(m_server, expected.Door.Keys, m_port, m_from);
        }
        session.Link.Receive(m_buffer, length, m_from);
    }

    /// <summary>Answers each genuine word of a client whose session is over. The chat's channel is seldom stuck, as the others may be after so long.</summary>
    private void Wake(ClientLink link, Proto.SessionEnded.Reason reason, int length)
    {
        var before = link.LastReceived;
        link.Receive(m_buffer, length, m_from);
        if (link.LastReceived == before)
            return;
        link.Update();
        link.Send(new Proto.SessionEnded { reason = reason }, Proto.Channel.Semantic.Chat);
    }

    private void End(Session session, Proto.SessionEnded.Reason? reason = null)
    {
        if (!m_sessions.Remove(session.Id))
            return;
        if (reason is { } why && !session.HasEnded)
            session.Close(why);
        if (session.IsClosed)
            m_leaving[session.Id] = (session.Link, session.Link.Clock + LongestFarewell);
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
            // Who has just said good-bye needs no answer.
            Step();
            foreach (var session in m_sessions.Values.ToArray())
                End(session, Proto.SessionEnded.Reason.SHUTDOWN);
            for (var start = m_server.Clock.GetTimestamp(); m_leaving.Count > 0 && m_server.Clock.GetElapsedTime(start).TotalSeconds < 1; Step())
                Wait(5000);
        }
        foreach (var session in m_sessions.Values.ToArray())
            End(session);
        m_port.Dispose();
    }
}
