using System.Net;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>
/// Listens for HTTP requests on this machine and has the server answer them. Any local program can send some, so their length, time and number
/// are limited: when too many are open, the oldest is dropped.
/// </summary>
internal sealed class LoginHttpServer : IDisposable
{
    private const int MaxBodyLength = 64 * 1024, MaxOpenRequests = 32;

    private static readonly TimeSpan s_timeout = TimeSpan.FromSeconds(10);

    /// <summary>Requests that are being answered, the oldest first.</summary>
    private readonly List<HttpListenerContext> m_openRequests = [];

    private readonly PracticeServer m_server;
    private readonly HttpListener m_listener;

    public LoginHttpServer(PracticeServer server, int port)
    {
        m_server = server;
        m_listener = Listen(port, out var address);
        Address = address;
        _ = Task.Run(Serve);
    }

    /// <summary>The URL on which it listens.</summary>
    public string Address { get; }

    private static HttpListener Listen(int port, out string address)
    {
        // Windows lets only an administrator listen at 127.0.0.1, and answers whoever calls this name, by IPv4 or IPv6. Elsewhere the listener would take
        // one of the two, and a client might try the other.
        var host = OperatingSystem.IsWindows() ? "localhost" : "127.0.0.1";
        for (var attempt = 0; ; attempt++)
        {
            // The listener can't choose a free port itself.
            var candidate = port != 0 ? port : Random.Shared.Next(20000, 60000);
            address = $"http://{host}:{candidate}";
            var listener = new HttpListener();
            listener.Prefixes.Add(address + "/");
            try
            {
                listener.Start();
                return listener;
            }
            catch (HttpListenerException) when (port == 0 && attempt < 50)
            {
                listener.Close();
            }
        }
    }

    private async Task Serve()
    {
        while (m_listener.IsListening)
        {
            HttpListenerContext context;
            try
            {
                context = await m_listener.GetContextAsync();
            }
            catch (Exception e) when (e is HttpListenerException or ObjectDisposedException or InvalidOperationException)
            {
                return;
            }
            lock (m_openRequests)
            {
                m_openRequests.Add(context);
                if (m_openRequests.Count > MaxOpenRequests)
                {
                    m_openRequests[0].Response.Abort();
                    m_openRequests.RemoveAt(0);
                }
            }
            _ = Task.Run(() => Answer(context));
        }
    }

    private async Task Answer(HttpListenerContext context)
    {
        try
        {
            var body = await ReadBody(context.Request).WaitAsync(s_timeout);
            var (status, answer) = body == null ? (413, []) : m_server.Answer(context.Request.HttpMethod, context.Request.Url!.AbsolutePath, body);
            context.Response.StatusCode = status;
            context.Response.ContentLength64 = answer.Length;
            // When a connection is kept, the listener first reads the rest of the request, however long that is.
            context.Response.KeepAlive = body != null;
            await context.Response.OutputStream.WriteAsync(answer).AsTask().WaitAsync(s_timeout);
            context.Response.Close();
        }
        catch (Exception e)
        {
            Log.Warning($"Practice server: a request failed: {e.Message}");
            context.Response.Abort();
        }
        finally
        {
            lock (m_openRequests)
                m_openRequests.Remove(context);
        }
    }

    /// <summary>Reads the body of a request; null if it is too long.</summary>
    private static async Task<byte[]?> ReadBody(HttpListenerRequest request)
    {
        if (request.ContentLength64 > MaxBodyLength)
            return null;
        using var body = new MemoryStream();
        var buffer = new byte[8192];
        for (int read; (read = await request.InputStream.ReadAsync(buffer)) > 0;)
        {
            body.Write(buffer, 0, read);
            if (body.Length > MaxBodyLength)
                return null;
        }
        return body.ToArray();
    }

    public void Dispose() => m_listener.Close();
}
