using System.Globalization;
using Zorth.Proto;

namespace Zorth.Client.Platform;

/// <summary>Logs analytics events, and adds to each the player's id and the groups of A/B tests that the account is in.</summary>
public static class Analytics
{
    private static Orvex.Analytics? s_analytics;

    /// <summary>Null until the server has sent the player to a map.</summary>
    public static uint? PlayerID { get; set; }

    public static ABTestGroups ABTestGroups { get; set; } = new();

    public static void Init(Orvex.Session session)
    {
        s_analytics = new Orvex.Analytics(session);
        (PlayerID, ABTestGroups) = (null, new ABTestGroups());
    }

    public static void Dispose()
    {
        s_analytics?.Dispose();
        s_analytics = null;
    }

    public static void Log(string eventName, Dictionary<string, string> param, bool logZorthId)
    {
        if (s_analytics is not { } analytics)
            return;
        if (logZorthId && PlayerID is { } player)
            param["zorth_id"] = player.ToString(CultureInfo.InvariantCulture);
        foreach (var membership in ABTestGroups.abtest_groups)
            param[string.Create(CultureInfo.InvariantCulture, $"test{membership.test_id}")] = ((char)membership.cohort_id).ToString();
        analytics.Log(eventName, param);
    }

    /// <summary>Logs an event.</summary>
    /// <param name="list">Each key followed by its value; a last key without a value is left out.</param>
    public static void Log(string eventName, IReadOnlyList<object> list)
    {
        var param = new Dictionary<string, string>();
        for (var i = 0; i + 1 < list.Count; i += 2)
            param[Convert.ToString(list[i], CultureInfo.InvariantCulture)!] = Convert.ToString(list[i + 1], CultureInfo.InvariantCulture)!;
        Log(eventName, param, true);
    }
}
