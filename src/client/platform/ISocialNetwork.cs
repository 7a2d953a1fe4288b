using System.Text.Json;

namespace Zorth.Client.Platform;

/// <summary>The network in which players have an account beside the game: who is logged in there, their friends and pictures, and what the game reports.</summary>
public interface ISocialNetwork
{
    bool IsInitialized { get; }
    bool IsLoggedIn { get; }

    /// <summary>Who is logged in, and the proof of it; null without a login.</summary>
    (string UserId, string Text)? Token { get; }

    void Initialize(Action done);

    /// <param name="done">Takes whether the player has cancelled it, and what went wrong.</param>
    void LogIn(IReadOnlyList<string> permissions, Action<bool, string?> done);
    void LogOut();

    /// <param name="done">Takes the answer, or what went wrong; neither if it was cancelled.</param>
    void Get(string path, Action<JsonElement?, string?> done);
    void LogPurchase(float amount, string currency, IReadOnlyDictionary<string, object> parameters);
    void LogEvent(string name, float? value, IReadOnlyDictionary<string, object>? parameters);
}
