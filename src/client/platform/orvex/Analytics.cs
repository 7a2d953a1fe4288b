using System.Text.Json;
using Zorth.Engine;

namespace Orvex;

/// <summary>Writes analytics events to a file in the user's folder; nothing is sent anywhere. Any thread may log.</summary>
public sealed class Analytics(Session session) : OrvexService
{
    private const long LargestFile = 1024 * 1024;

    /// <summary>The parameter with the player's id. It is left out of the file, which players may send to others.</summary>
    private const string AccountKey = "zorth_id";

    private static readonly Lock s_lock = new();
    private static readonly WriteErrorReporter s_keeper = new("An analytics event");

    public static string FilePath => Path.Combine(UserFolder.Path, "analytics.jsonl");

    /// <summary>Raised for every event; tests and the developer tools listen.</summary>
    public static event Action<string, IReadOnlyDictionary<string, string>>? Logged;

    public void Log(string eventName, IReadOnlyDictionary<string, string> parameters)
    {
        if (IsDisposed || session.IsDisposed)
            return;
        Logged?.Invoke(eventName, parameters);
        if (!Preferences.IsStored)
            return;
        var kept = parameters.Where(p => p.Key != AccountKey).ToDictionary();
        var line = JsonSerializer.Serialize(new { time = GameTime.UtcNow.ToUnixTimeSeconds(), name = eventName, parameters = kept });
        lock (s_lock)
        {
            s_keeper.Try(() =>
            {
                var file = new FileInfo(FilePath);
                if (file.Exists && file.Length > LargestFile)
                    file.MoveTo(FilePath + ".old", true);
                File.AppendAllText(FilePath, line + "\n");
            });
        }
    }
}
