/*
 * Runs the login to the social network, links the account, and passes game events on to the
 * network. Initialization, a login result or a Login call with an open session all lead to
 * OnLoggedIn, which requests pictures, waits for Bootstrap to register the token and then runs the
 * stored callback. m_loginEnabled gates this path: it opens after initialization, closes once
 * OnLoggedIn has finished and opens again after a logout. Pictures arrive in routines of their
 * own, and the login doesn't wait for them.
 */
using System.Collections;
using System.Globalization;
using System.Text.Json;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Social.Friendships;

/// <summary>Links the account to the player's one at Facebook, downloads the profile pictures of friends, and reports purchases and other events there.</summary>
public sealed class FaceBookController : SingletonPersistentBehaviour<FaceBookController>
{
    private const string DateLastDownloadedAvatars = "DateLastDownloadedAvatars";

    /// <summary>
    /// Held from Login until OnLoggedIn runs it. A failed login or a missing token clears it, so
    /// that a later login can't run it by mistake.
    /// </summary>
    private Action? m_loginCallback;
    private bool m_loginEnabled;
    /// <summary>
    /// The balance at the last change. It starts at 0, so the first balance reported isn't taken
    /// for spending.
    /// </summary>
    private int m_pearls;

    /// <summary>This platform's connection to the network.</summary>
    public static ISocialNetwork Network { get; set; } = new SocialNetworkNullImpl();

    public static bool HasNetwork => Network is not SocialNetworkNullImpl;

    public bool IsLoggedIn => Network is { IsInitialized: true, IsLoggedIn: true };

    protected override void OnStart()
    {
        if (!Network.IsInitialized)
            Network.Initialize(OnInitComplete);
        this.Listen(ZorthResources.OnChanged, _ =>
        {
            // A drop from 500 to 420 is reported as 80 spent with 420 left. A rise only updates
            // m_pearls.
            var left = (int)ZorthResources.Get(ResourceType.Type.HC);
            if (left < m_pearls)
                LogSpentHC(m_pearls - left, left);
            m_pearls = left;
        });
        this.Listen<Proto.CaptainLevelUp>(message => LogCaptainLevelUp(message.level));
    }

    private void OnInitComplete()
    {
        m_loginEnabled = Network.IsInitialized;
        // A session kept from an earlier run is linked here without a call to Login, and so
        // without a callback.
        if (IsLoggedIn)
            StartRoutine(OnLoggedIn());
    }

    /// <param name="callback">Called once the login has succeeded and the account is linked.</param>
    public void Login(Action? callback)
    {
        if (!m_loginEnabled)
            return;
        m_loginCallback = callback;
        if (IsLoggedIn)
        {
            StartRoutine(OnLoggedIn());
            return;
        }
        // The game is paused while the network's login page is open.
        RealtimeConnection.Instance?.DisableThreadPausingUntilNextResume();
        Network.LogIn(["public_profile", "user_friends"], OnLoginResult);
    }

    private void OnLoginResult(bool isCancelled, string? error)
    {
        // Comes before the early return, so that the pausing switched off in Login is restored
        // however the login ended.
        RealtimeConnection.Instance?.EnableThreadPausing();
        if (!m_loginEnabled)
            return;
        // Not the result itself: it may contain the player's token.
        Log.Info("Login to the social network: " + (isCancelled ? "cancelled" : error != null ? "error" : "success"));
        // The network's own state decides here, not the arguments, which serve only for the log.
        if (IsLoggedIn)
            StartRoutine(OnLoggedIn());
        else
            m_loginCallback = null;
    }

    /// <summary>
    /// Stored as the text of DateTime.ToBinary. A missing or non-numeric value gives the year 1, so
    /// the pictures count as due.
    /// </summary>
    private static DateTime LastDownload => long.TryParse(ZorthPrefs.GetString(DateLastDownloadedAvatars, "0"), CultureInfo.InvariantCulture, out var date) ? DateTime.FromBinary(date) : default;

    private IEnumerator OnLoggedIn()
    {
        if (!m_loginEnabled)
            yield break;
        // Without a token there is nothing to register. The alert is handed a logout, which resets
        // the session and lets the player try again.
        if (Bootstrap.Instance is not { } start || Network.Token is not { } token)
        {
            m_loginCallback = null;
            Log.Warning("The social network gave no token");
            Content.Load<SceneObject>("LoginFailedAlert")!.Copy().Require<AlertBox>().ShowAlert(() => Logout(null));
            yield break;
        }
        // GetFriends also downloads the player's own picture, after it has emptied the folder.
        if (GameTime.LocalNow.LocalDateTime < LastDownload.AddDays(1))
            GetOwnAvatar();
        else
            GetFriends();
        // Read before RegisterFaceBook and compared afterwards, so that a sign-in is reported only
        // if the stored id has become another, non-empty one. Linking the same account again
        // reports nothing.
        var before = ZorthPrefs.GetString("FACE_BOOK_ID");
        yield return start.RegisterFaceBook(token.UserId, token.Text);
        if (ZorthPrefs.GetString("FACE_BOOK_ID") is { Length: > 0 } now && now != before)
            TrackFacebookSignIn();
        m_loginEnabled = false;
        m_loginCallback?.Invoke();
    }

    /// <summary>
    /// With redirect=false the network answers with JSON that holds the picture's address, which is
    /// the shape that Fetch expects, instead of the picture itself.
    /// </summary>
    public void GetOwnAvatar() => Network.Get("/me/picture?redirect=false&width=86&height=86", (answer, error) =>
    {
        if (error != null)
            Log.Warning("GetOwnAvatarCallback error: " + error);
        else if (answer is { } picture && Network.Token is { } token)
            Fetch(token.UserId, picture);
    });

    public void GetFriends() => Network.Get("/me/friends?fields=id,first_name,last_name,picture.width(86).height(86)&limit=1000", (answer, error) =>
    {
        if (error != null)
            Log.Warning("GetFriendsCallback error: " + error);
        // The folder is emptied only once a usable list has come. After an error the old pictures
        // and the old date stay, so the next login asks again.
        if (error == null && answer is { ValueKind: JsonValueKind.Object } list && list.TryGetProperty("data", out var friends) && friends.ValueKind == JsonValueKind.Array)
        {
            if (Directory.Exists(ProfilePictures.Folder))
                Directory.Delete(ProfilePictures.Folder, true);
            foreach (var friend in friends.EnumerateArray())
            {
                if (friend.TryGetProperty("id", out var id) && friend.TryGetProperty("picture", out var picture))
                    Fetch(id.ToString(), picture);
            }
            // Marks when the list came, not the end of the downloads, which are still running.
            ZorthPrefs.SetString(DateLastDownloadedAvatars, GameTime.LocalNow.LocalDateTime.ToBinary().ToString(CultureInfo.InvariantCulture));
            ZorthPrefs.Save();
        }
        // Also runs when the list has failed. It must stay after the deletion, which would
        // otherwise remove the player's own picture.
        GetOwnAvatar();
    });

    private void Fetch(string id, JsonElement picture)
    {
        if (ProfilePictures.PathOf(id) is { } path && picture.ValueKind == JsonValueKind.Object && picture.TryGetProperty("data", out var data)
            && data.ValueKind == JsonValueKind.Object && data.TryGetProperty("url", out var url)
                && Uri.TryCreate(url.ToString(), UriKind.Absolute, out var address) && address.Scheme == Uri.UriSchemeHttps)
            StartRoutine(DownloadAvatar(path, address.AbsoluteUri));
    }

    private static IEnumerator DownloadAvatar(string path, string url)
    {
        using var request = WebRequest.Get(url);
        // Checks once per frame, so the game goes on while the picture loads.
        while (!request.IsOver)
            yield return null;
        if (request.Status != 200)
        {
            Log.Warning($"Avatar loading failed: {request.Error}");
            yield break;
        }
        try
        {
            // GetFriends may have deleted the folder, so each download makes sure that it exists.
            // If writing fails, only this picture is missing.
            Directory.CreateDirectory(ProfilePictures.Folder);
            AtomicFile.WriteCache(path, request.Body);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"A picture can't be kept: {e.Message}");
        }
    }

    public void Logout(Action? callback) => StartRoutine(LogoutRoutine(callback));

    private IEnumerator LogoutRoutine(Action? callback)
    {
        Network.LogOut();
        // Waits until the network reports the logout, so that the stored id and token are removed,
        // and the callback runs, only after the session has ended.
        while (Network.IsLoggedIn)
            yield return null;
        ZorthPrefs.DeleteKey("FACE_BOOK_ID");
        ZorthPrefs.DeleteKey("FACE_BOOK_TOKEN");
        // OnLoggedIn has switched this off after linking; without this line Login would return at
        // once.
        m_loginEnabled = Network.IsInitialized;
        callback?.Invoke();
    }

    /// <summary>Tells the network whether the player limits what it does with their data.</summary>
    public static void LimitDataUse(bool isLimited)
    {
        Network.SetDataProcessingOptions(isLimited ? ["LDU"] : [], 0, 0);
        Log.Info("FB Limited Data Use value updated");
    }

    public static void LogPurchase(float amount, string currency, IReadOnlyDictionary<string, object> parameters)
    {
        if (Network.IsInitialized)
            Network.LogPurchase(amount, currency, parameters);
    }

    public static void TrackFacebookSignIn() => LogEvent("fb_mobile_complete_registration", null, null);

    public static void LogSpentHC(int hcSpent, int balanceAfterSpend) =>
        LogEvent("fb_mobile_spent_credits", hcSpent, new Dictionary<string, object> { ["GemsSpent"] = hcSpent, ["GemBalanceAfterSpend"] = balanceAfterSpend });

    public static void LogCaptainLevelUp(uint level) => LogEvent("fb_mobile_level_achieved", null, new Dictionary<string, object> { ["LevelNumber"] = level });

    /// <summary>
    /// Events raised before the network is initialized are dropped, not queued. The value is null
    /// for events that have no amount.
    /// </summary>
    private static void LogEvent(string name, float? value, IReadOnlyDictionary<string, object>? parameters)
    {
        if (Network.IsInitialized)
            Network.LogEvent(name, value, parameters);
    }
}
