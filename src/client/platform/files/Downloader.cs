using System.Buffers.Binary;
using System.Collections;
using System.Text;
using Zorth.Engine;

namespace Zorth.Client.Platform;

/// <summary>Downloads data files. Its routines yield only null, once a frame, so that any caller can step them.</summary>
public static class Downloader
{
    private const int Retries = 5;
    private const float TimeoutSeconds = 300;

    public enum Mode
    {
        Serial = 0,
        Parallel = 1,
        MultiRequest = 2,
    }

    /// <summary>Called with each downloaded file.</summary>
    public delegate void Callback(AssetEntry entry, string text);

    public static IEnumerator? Download(AssetEntry[] entries, Callback callback, Mode mode) => mode switch
    {
        Mode.Serial => DownloadSerial(entries, callback),
        Mode.Parallel => DownloadParallel(entries, callback),
        Mode.MultiRequest => DownloadMultiRequest(entries, callback),
        _ => null,
    };

    /// <summary>Downloads all files with one request. Those that are missing in the reply are requested again.</summary>
    public static IEnumerator DownloadMultiRequest(AssetEntry[] entries, Callback callback)
    {
        for (var retries = 0; entries.Length > 1;)
        {
            using var request = WebRequest.Get(MultiRequestURI(entries), TimeoutSeconds);
            while (!request.IsOver)
                yield return null;
            var error = GetError(request);
            if (error == null)
            {
                var received = UnpackMultiRequest(entries, callback, request.Body);
                if (received == entries.Length)
                    yield break;
                error = $"{entries.Length - received} of {entries.Length} files are missing";
                entries = entries[received..];
            }
            Retry("DownloadMultiRequest failed with error: " + error, request, ref retries);
        }
        var rest = DownloadSerial(entries, callback);
        while (rest.MoveNext())
            yield return rest.Current;
    }

    public static IEnumerator DownloadSerial(AssetEntry[] entries, Callback callback)
    {
        foreach (var entry in entries)
        {
            for (var retries = 0; ;)
            {
                using var request = WebRequest.Get(entry.URI, TimeoutSeconds);
                while (!request.IsOver)
                    yield return null;
                if (GetError(request) is { } error)
                {
                    Retry("DownloadSerial failed with error: " + error, request, ref retries);
                    continue;
                }
                Check(entry, request.Body, 0, request.Body.Length);
                callback(entry, request.Text);
                break;
            }
        }
    }

    /// <summary>Downloads the files with one request each, all at the same time. A failed one is left out.</summary>
    public static IEnumerator DownloadParallel(AssetEntry[] entries, Callback callback)
    {
        var pending = entries.Select(entry => (entry, request: WebRequest.Get(entry.URI, TimeoutSeconds))).ToList();
        while (pending.Count > 0)
        {
            for (var i = pending.Count - 1; i >= 0; i--)
            {
                var (entry, request) = pending[i];
                if (!request.IsOver)
                    continue;
                if (GetError(request) is { } error)
                    Log.Warning("Asset download: " + error);
                else
                    callback(entry, request.Text);
                request.Dispose();
                pending.RemoveAt(i);
            }
            if (pending.Count > 0)
                yield return null;
        }
    }

    private static void Retry(string message, WebRequest request, ref int retries)
    {
        if (request.IsGivenUp || retries++ == Retries)
            throw new IOException(message);
        Log.Warning(message);
    }

    private static void Check(AssetEntry entry, byte[] data, int offset, int count)
    {
        if (!Assets.TestHash(data, offset, count, entry.Hash))
            throw new IOException("Invalid hash for: " + entry.URI);
    }

    /// <summary>The address for several files in one request: that of the first file, followed by the last parts of the others.</summary>
    public static string MultiRequestURI(AssetEntry[] entries)
    {
        var address = new StringBuilder(entries[0].URI);
        foreach (var entry in entries.AsSpan(1))
            address.Append('/').Append(entry.URI.AsSpan(entry.URI.LastIndexOf('/') + 1));
        return address.ToString();
    }

    /// <summary>
    /// Reads several files from one reply, and returns how many there were. Each follows its length, which is a little-endian
    /// 32-bit number.
    /// </summary>
    public static int UnpackMultiRequest(AssetEntry[] entries, Callback callback, ArraySegment<byte> body)
    {
        var position = 0;
        var i = 0;
        for (; position < body.Count && i < entries.Length; i++)
        {
            if (body.Count - position < 4 || BinaryPrimitives.ReadInt32LittleEndian(body.AsSpan(position)) is var length && (length < 0 || length > body.Count - position - 4))
                throw new IOException("The answer ends in the middle of a file");
            position += 4;
            Check(entries[i], body.Array!, body.Offset + position, length);
            callback(entries[i], Encoding.UTF8.GetString(body.AsSpan(position, length)));
            position += length;
        }
        return i;
    }

    /// <summary>Why a finished request brought no file; null if it did.</summary>
    public static string? GetError(WebRequest request) => request.Status switch
    {
        200 => request.Error ?? (request.Body.Length > 0 ? null : "Empty response"),
        0 => request.Error ?? "No answer",
        _ => request.Status.ToString(System.Globalization.CultureInfo.InvariantCulture),
    };
}
