using System.Text.Json;

namespace Zorth.Client.Platform;

/// <summary>The social network to which players can link their account: logs them in, reads their friends and pictures, and reports events of the game.</summary>
public interface ISocialNetwork
{
    bool IsInitialized { get; }
    bool IsLoggedIn { get; }

    /// <summary>The id of the player who is logged in, and a token that proves it; null without a login.</summary>
    (string UserId, string Text)? Token { get; }

    void Initialize(Action done);

    /// <param name="done">Called with whether the player has cancelled the login, and with an error or null.</param>
    void LogIn(IReadOnlyList<string> permissions, Action<bool, string?> done);
    void LogOut();

    /// <param name="done">Called with the reply or with an error; both are null if the request was cancelled.</param>
    void Get(string path, Action<JsonElement?, string?> done);
    void LogPurchase(float amount, string currency, IReadOnlyDictionary<string, object> parameters);
    void LogEvent(string name, float? value, IReadOnlyDictionary<string, object>? parameters);

    /// <summary>Tells the network what it may do with the player's data. Unlike the events, this may be told before it is initialized.</summary>
    /// <param name="options">Names of limits; empty for none.</param>
    /// <param name="country">Where the limits apply; 0 lets the network find out, also for the state.</param>
    void SetDataProcessingOptions(IReadOnlyList<string> options, int country, int state);

    /// <summary>Switches whether the network logs starts and other common events by itself.</summary>
    void SetAutomaticEvents(bool areOn);
}
