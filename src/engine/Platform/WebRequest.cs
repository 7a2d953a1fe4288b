using System.Net.Http.Headers;

namespace Zorth.Engine;

/// <summary>A request over http that is polled or waited for in a routine.</summary>
public sealed class WebRequest : Wait, IDisposable
{
    private static readonly HttpClient s_client = new(new SocketsHttpHandler { AllowAutoRedirect = false, ConnectTimeout = TimeSpan.FromSeconds(10) })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    /// <summary>Answers longer than this are refused: many times what all data files take.</summary>
    public const int LongestAnswer = 16 * 1024 * 1024;

    /// <summary>Who says nothing for so long isn't waited for, however much time the whole answer has.</summary>
    private static readonly TimeSpan s_longestSilence = TimeSpan.FromSeconds(30);

    /// <summary>Answers requests within the process, on a thread of its own, in made-up time at once; it answers null to let a request go out.</summary>
    public static Func<HttpRequestMessage, (int Status, byte[] Body)?>? InProcess { get; set; }

    private readonly CancellationTokenSource m_cancel = new();
    private readonly Task m_work;
    private readonly long m_end;
    private long m_received;
    private long m_expected;

    private WebRequest(HttpRequestMessage message, TimeSpan timeout)
    {
        var isAnsweredAtOnce = SideWork.IsAwaited;
        if (isAnsweredAtOnce && IsAnsweredWithin(message))
        {
            m_work = Task.CompletedTask;
            return;
        }
        m_end = Environment.TickCount64 + (long)timeout.TotalMilliseconds;
        WaitOn();
        m_work = Task.Run(() => Send(message, !isAnsweredAtOnce));
    }

    private bool IsAnsweredWithin(HttpRequestMessage message)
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

    private void WaitOn() => m_cancel.CancelAfter((int)Math.Clamp(m_end - Environment.TickCount64, 0, (long)s_longestSilence.TotalMilliseconds));

    public override bool IsOver => SideWork.IsOver(m_work);

    /// <summary>It was broken off, since the other side fell silent or found no end: asking again at once is of no use.</summary>
    public bool IsGivenUp { get; private set; }

    /// <summary>The status of the answer; 0 if there was none.</summary>
    public int Status { get; private set; }

    /// <summary>Why there is no good answer, or null.</summary>
    public string? Error { get; private set; }

    public byte[] Body { get; private set; } = [];

    public string Text => System.Text.Encoding.UTF8.GetString(Body);

    /// <summary>0 to 1, as far as the answer told its length.</summary>
    public float Progress => IsOver ? 1 : m_expected > 0 ? Math.Min(1f, (float)m_received / m_expected) : 0;

    private async Task Send(HttpRequestMessage message, bool mayBeWithin)
    {
        try
        {
            if (mayBeWithin && IsAnsweredWithin(message))
                return;
            using var answer = await s_client.SendAsync(message, HttpCompletionOption.ResponseHeadersRead, m_cancel.Token);
            Status = (int)answer.StatusCode;
            m_expected = answer.Content.Headers.ContentLength ?? 0;
            using var body = new MemoryStream();
            await using var stream = await answer.Content.ReadAsStreamAsync(m_cancel.Token);
            var buffer = new byte[65536];
            for (int read; (read = await stream.ReadAsync(buffer, m_cancel.Token)) > 0;)
            {
                WaitOn();
                m_received += read;
                if (m_received > LongestAnswer)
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

    /// <summary>Blocks until the answer is there; for threads other than the game's.</summary>
    public void WaitHere() => m_work.Wait();

    public void Dispose() => m_cancel.Cancel();
}
