using System.Text.Json;
using Zorth.Client.Platform;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Startup;

namespace Zorth.StandIns;

/// <summary>Has all the services that a desktop lacks, until it is disposed. Its player signs in wherever they can.</summary>
public sealed class Phone : ISocialNetwork, IGooglePlayGames, ISignInWithApple, ICustomerSupport, IAndroidPermissions, IDisposable
{
    /// <summary>Stands in all that proves who the player is, and must stand nowhere else.</summary>
    public const string Secret = "7e1f-only-mine";

    public Phone()
    {
        FaceBookController.Network = this;
        SocialController.Service = new SocialGameServiceAndroidImpl(this);
        SignInWithAppleController.Plugin = this;
        Bootstrap.SupportSDK = this;
        AndroidPermissionsPlugin.System = this;
    }

    public void Dispose()
    {
        FaceBookController.Network = new SocialNetworkNullImpl();
        SocialController.Service = new SocialGameServiceNullImpl();
        SignInWithAppleController.Plugin = null;
        Bootstrap.SupportSDK = null;
        AndroidPermissionsPlugin.System = new AndroidPermissionsNullImpl();
    }

    /// <summary>What the game has told these services, the last at the end.</summary>
    public List<string> Told { get; } = [];

    // The social network

    public bool IsInitialized { get; private set; }

    public bool IsLoggedIn { get; private set; }

    public (string UserId, string Text)? Token => ("anna", Secret);

    public void Initialize(Action done)
    {
        IsInitialized = true;
        done();
    }

    public void LogIn(IReadOnlyList<string> permissions, Action<bool, string?> done)
    {
        IsLoggedIn = true;
        done(false, null);
    }

    public void LogOut() => IsLoggedIn = false;

    public void Get(string path, Action<JsonElement?, string?> done) => done(null, null);

    public void LogPurchase(float amount, string currency, IReadOnlyDictionary<string, object> parameters) { }

    public void LogEvent(string name, float? value, IReadOnlyDictionary<string, object>? parameters) { }

    public void SetDataProcessingOptions(IReadOnlyList<string> options, int country, int state) => Told.Add($"data [{string.Join(' ', options)}] {country} {state}");

    public void SetAutomaticEvents(bool areOn) => Told.Add($"automatic events {areOn}");

    // The games service, which asks the player each time

    /// <summary>What the player says when the games service asks.</summary>
    public bool PlaysThere { get; set; } = true;

    public string UserId => "anna";

    public string UserName => "Anna*Teal of the Seven Seas";

    public string ServerAuthCode => Secret;

    public void Activate() { }

    public void SignInSilently(Action<bool> callback) => callback(false);

    public void SignIn(Action<bool> callback) => callback(PlaysThere);

    public void SignOut() { }

    public void ShowAchievements() => Told.Add("show achievements");

    public void ShowLeaderboards() => Told.Add("show leaderboards");

    public void ReportProgress(string achievementId, double percent, Action<bool> callback)
    {
        Told.Add($"{achievementId} {percent}");
        callback(true);
    }

    public void ReportScore(long score, string board, Action<bool> callback) => callback(true);

    public void LoadAchievements(Action<IReadOnlyList<AchievementInfo>> callback) => callback([]);

    // The account of the phone itself

    public void LogIn(Action<string?, string, string?> done) => done(null, "anna", Secret);

    // Customer support

    public void Install(string platformId, string domain, IReadOnlyDictionary<string, object> options) { }

    public void LogIn(IReadOnlyDictionary<string, string> user) { }

    public void ShowFAQs(IReadOnlyDictionary<string, object> options) => Told.Add("support " + JsonSerializer.Serialize(options));

    // Permissions, which the player grants in the system's settings only

    private bool m_isGranted;

    /// <summary>The player hasn't said yet that they never want to be asked again.</summary>
    public bool AsksAgain { get; set; } = true;

    /// <summary>What the system asks for just now.</summary>
    public string? Asked { get; private set; }

    private Action<bool>? m_answered;

    public void Refuse()
    {
        Asked = null;
        m_answered!(false);
    }

    public void Initialize() { }

    public void Shutdown() { }

    public bool CheckPermission(string permission) => m_isGranted;

    public bool ShouldShowRequestPermissionRationale(string permission) => AsksAgain;

    public void RequestPermission(string permission, Action<bool> answered) => (Asked, m_answered) = (permission, answered);

    public void OpenSettings() => m_isGranted = true;
}
