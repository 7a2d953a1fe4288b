using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;

namespace Zorth.Engine;

/// <summary>An http request. It starts at once; a routine can wait for it, or code can ask <see cref="IsOver"/>.</summary>
public sealed class WebRequest : Wait, IDisposable
{
    private static readonly HttpClient s_client = new(new SocketsHttpHandler { AllowAutoRedirect = false, ConnectTimeout = TimeSpan.FromSeconds(10), ConnectCallback = Connect })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    /// <summary>The longest answer that is accepted, in bytes: many times the size of all data files.</summary>
    public const int MaxAnswerLength = 16 * 1024 * 1024;

    /// <summary>A request fails if no data comes for so long, even if its own timeout is longer.</summary>
    private static readonly TimeSpan s_maxSilence = TimeSpan.FromSeconds(30);

    /// <summary>
    /// Answers requests within this process instead of sending them, for the game's own server; returns null for requests that must be sent. Called on
    /// another thread, but in simulated time on the caller's.
    /// </summary>
    public static Func<HttpRequestMessage, (int Status, byte[] Body)?>? InProcess { get; set; }

    private readonly CancellationTokenSource m_cancel = new();
    private readonly Task m_work;
    private readonly long m_end;
    private long m_received;
    private long m_expected;

    /// <summary>
    /// Connects to a server. "localhost" is always this machine: some systems don't know the name, others take seconds to try IPv6 first, and what is sent there without
    /// encryption must not leave the machine.
    /// </summary>
    private static async ValueTask<Stream> Connect(SocketsHttpConnectionContext context, CancellationToken cancel)
    {
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            var server = context.DnsEndPoint;
            if (server.Host.Equals("localhost", StringComparison.OrdinalIgnoreCase))
                await socket.ConnectAsync([IPAddress.Loopback, IPAddress.IPv6Loopback], server.Port, cancel);
            else
                await socket.ConnectAsync(server, cancel);
            return new NetworkStream(socket, ownsSocket: true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    private WebRequest(HttpRequestMessage message, TimeSpan timeout)
    {
        var isSimulated = SideWork.WaitsForWork;
        if (isSimulated && TryAnswerInProcess(message))
        {
            m_work = Task.CompletedTask;
            return;
        }
        m_end = Environment.TickCount64 + (long)timeout.TotalMilliseconds;
        ExtendTimeout();
        m_work = Task.Run(() => Send(message, !isSimulated));
    }

    private bool TryAnswerInProcess(HttpRequestMessage message)
    {
        if (InProcess?.Invoke(message) is not { } answer)
            return false;
        (Status, Body) = answer;
        Error = Status is >= 200 and < 300 ? null : $"HTTP {Status}";
        return true;
    }

    public static WebRequest Get(string address, float timeoutSeconds = 30) =>
        new(new HttpRequestMessage(HttpMethod.Get, address), TimeSpan.FromSeconds(timeoutSeconds));

    public static WebRequest Post(string address, byte[] body, string contentType = "application/octet-stream",
        IEnumerable<(string Name, string Value)>? headers = null, float timeoutSeconds = 30)
    {
        var message = new HttpRequestMessage(HttpMethod.Post, address) { Content = new ByteArrayContent(body) };
        message.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(contentType);
        foreach (var (name, value) in headers ?? [])
            message.Headers.TryAddWithoutValidation(name, value);
        return new WebRequest(message, TimeSpan.FromSeconds(timeoutSeconds));
    }

    private void ExtendTimeout() => m_cancel.CancelAfter((int)Math.Clamp(m_end - Environment.TickCount64, 0, (long)s_maxSilence.TotalMilliseconds));

    public override bool IsOver => SideWork.IsOver(m_work);

    /// <summary>Whether it was cancelled because no data came or the answer was too long. Then there is no use in trying again at once.</summary>
    public bool IsGivenUp { get; private set; }

    /// <summary>The http status of the answer; 0 if there was none.</summary>
    public int Status { get; private set; }

    /// <summary>Why the request failed; null if it succeeded.</summary>
    public string? Error { get; private set; }

    public byte[] Body { get; private set; } = [];

    public string Text => System.Text.Encoding.UTF8.GetString(Body);

    /// <summary>The received share of the answer, from 0 to 1; 0 if its length is unknown.</summary>
    public float Progress => IsOver ? 1 : m_expected > 0 ? Math.Min(1f, (float)m_received / m_expected) : 0;

    private async Task Send(HttpRequestMessage message, bool triesInProcess)
    {
        try
        {
            if (triesInProcess && TryAnswerInProcess(message))
                return;
            using var answer = await s_client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, m_cancel.Token);
            Status = (int)answer.StatusCode;
            m_expected = answer.Content.Headers.ContentLength ?? 0;
            using var body = new MemoryStream();
            await using var stream = await answer.Content.ReadAsStreamAsync(m_cancel.Token);
            var buffer = new byte[65536];
            for (int read; (read = await stream.ReadAsync(buffer, m_cancel.Token)) > 0;)
            {
                ExtendTimeout();
                m_received += read;
                if (m_received > MaxAnswerLength)
                {
                    IsGivenUp = true;
                    throw new IOException("the answer is too long");
                }
                body.Write(buffer, 0, read);
            }
            Body = body.ToArray();
            if (!answer.IsSuccessStatusCode)
                Error = $"HTTP {Status}";
        }
        catch (OperationCanceledException)
        {
            (Error, IsGivenUp) = ("The request timed out", true);
        }
        catch (Exception e)
        {
            Error = e.Message;
        }
        finally
        {
            message.Dispose();
        }
    }

    /// <summary>Blocks the thread until the request is over; not for the game's thread.</summary>
    public void WaitHere() => m_work.Wait();

    public void Dispose() => m_cancel.Cancel();
}
