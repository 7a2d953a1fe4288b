/*
 * Answers each request at once, before the called method returns, so that callers waiting for a
 * callback can go on. Events, purchases and settings are dropped.
 */
using System.Text.Json;

namespace Zorth.Client.Platform;

/// <summary>For platforms without the social network, such as a desktop: nobody is ever logged in.</summary>
public sealed class SocialNetworkNullImpl : ISocialNetwork
{
    public bool IsInitialized => false;

    public bool IsLoggedIn => false;

    public (string UserId, string Text)? Token => null;

    /// <summary>
    /// Reports completion although IsInitialized stays false.
    /// </summary>
    public void Initialize(Action done) => done();

    /// <summary>
    /// Counts as cancelled by the player, not as an error.
    /// </summary>
    public void LogIn(IReadOnlyList<string> permissions, Action<bool, string?> done) => done(true, null);

    public void LogOut() { }

    /// <summary>
    /// Two nulls are the interface's sign for a cancelled request.
    /// </summary>
    public void Get(string path, Action<JsonElement?, string?> done) => done(null, null);

    public void LogPurchase(float amount, string currency, IReadOnlyDictionary<string, object> parameters) { }

    public void LogEvent(string name, float? value, IReadOnlyDictionary<string, object>? parameters) { }

    public void SetDataProcessingOptions(IReadOnlyList<string> options, int country, int state) { }

    public void SetAutomaticEvents(bool areOn) { }
}
