/*
 * Runs an HttpListener on the loopback address and passes each request's method, path and body to
 * the PracticeServer, whose status and bytes become the response. The constructor binds a port,
 * then starts the accept loop in the background, which gives each request a task of its own.
 * Disposing closes the listener, which ends the loop.
 */
using System.Net;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>Takes http requests of this machine and has the server answer them.</summary>
internal sealed class LoginHost : IDisposable
{
    private const int LongestBody = 1024 * 1024;

    private readonly PracticeServer m_server;
    private readonly HttpListener m_listener;

    public LoginHost(PracticeServer server, int port)
    {
        m_server = server;
        m_listener = Listen(port, out var address);
        Address = address;
        _ = Task.Run(Serve);
    }

    public string Address { get; }

    private static HttpListener Listen(int port, out string address)
    {
        // With port 0, a failed start leads to another random port from 20000 to 59999; the 51st
        // failure reaches the caller. A given port is tried only once.
        for (var attempt = 0; ; attempt++)
        {
            // The listener can't choose a free port itself.
            var n = port != 0 ? port : Random.Shared.Next(20000, 60000);
            address = $"http://127.0.0.1:{n}";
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
            // Not awaited, so a slow request doesn't hold up the next one; the server's Answer can
            // therefore run on several threads at once.
            _ = Task.Run(() => Answer(context));
        }
    }

    private async Task Answer(HttpListenerContext context)
    {
        try
        {
            using var body = new MemoryStream();
            var buffer = new byte[8192];
            // The body can pass the limit by at most one buffer before reading stops: 1048576
            // bytes are still accepted, one more gives 413.
            for (int read; (read = await context.Request.InputStream.ReadAsync(buffer)) > 0 && body.Length <= LongestBody;)
                body.Write(buffer, 0, read);
            var (status, answer) = body.Length > LongestBody
                ? (413, [])
                : m_server.Answer(context.Request.HttpMethod, context.Request.Url!.AbsolutePath, body.ToArray());
            context.Response.StatusCode = status;
            context.Response.ContentLength64 = answer.Length;
            await context.Response.OutputStream.WriteAsync(answer);
            context.Response.Close();
        }
        catch (Exception e)
        {
            Log.Warning($"Practice server: a request failed: {e.Message}");
            context.Response.Abort();
        }
    }

    public void Dispose() => m_listener.Close();
}
