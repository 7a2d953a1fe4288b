/*
 * Plays a small web server for tests: the constructor starts listening and sets a loop going that
 * reads a request, notes its path, and sends what the given function answers. Disposing the
 * listener breaks the waiting accept, which ends the loop.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Zorth.Client.Tests;

/// <summary>Answers http requests on a free port of this machine, one after the other.</summary>
internal sealed class FileServer : IDisposable
{
    private readonly TcpListener m_listener = new(IPAddress.Loopback, 0);
    private readonly Func<string, (int Status, byte[] Body)> m_answer;

    public FileServer(Func<string, (int Status, byte[] Body)> answer)
    {
        m_answer = answer;
        // Port 0 lets the system choose, so Address holds the real port only after this call.
        m_listener.Start();
        _ = Serve();
    }

    public string Address => $"http://{m_listener.LocalEndpoint}";

    public List<string> Requests { get; } = [];

    private async Task Serve()
    {
        try
        {
            while (true)
            {
                using var client = await m_listener.AcceptTcpClientAsync();
                await using var stream = client.GetStream();
                // The last argument leaves the stream open for the answer.
                using var reader = new StreamReader(stream, Encoding.ASCII, false, 1024, true);
                // "GET /a.txt HTTP/1.1" gives "/a.txt"; the headers are then read up to the empty
                // line and dropped.
                var path = (await reader.ReadLineAsync())!.Split(' ')[1];
                while (!string.IsNullOrEmpty(await reader.ReadLineAsync())) { }
                Requests.Add(path);
                var (status, body) = m_answer(path);
                await stream.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 {status} X\r\nContent-Length: {body.Length}\r\nConnection: close\r\n\r\n"));
                await stream.WriteAsync(body);
            }
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException or IOException)
        {
            // Disposed while waiting.
        }
    }

    public void Dispose() => m_listener.Dispose();
}
