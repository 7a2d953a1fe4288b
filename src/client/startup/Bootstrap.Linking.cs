/*
 * Links the player's account to accounts at other platforms through the login service, and renews
 * the identity session's token. The Register routines wait until the game has come far enough,
 * then hand Link a platform, a request and a reader for the reply. Link stores the accepted id and
 * token in the preferences, from which MakeRequest puts them into later logins. Game Center and
 * Google Play identities that arrive before there is an instance wait in static fields until
 * EnterGame calls StartPendingLinks. EnterGame also starts RefreshPexilToken, if the login reply
 * carried a token.
 */
using System.Collections;
using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Login;
using Zorth.Proto;
using Zorth.Rules.Net;
using Analytics = Zorth.Client.Platform.Analytics;

namespace Zorth.Client.Startup;

public sealed partial class Bootstrap
{
    /// <summary>
    /// In seconds, so 22 minutes and 18 seconds. Counted from the last successful renewal, not from
    /// a fixed schedule.
    /// </summary>
    private const float RefreshInterval = 1338;

    /// <summary>
    /// Static, because the identity can arrive before there is an instance to hold it. A second
    /// call before StartPendingLinks replaces the first.
    /// </summary>
    private static GameCenterRequest? s_gcIdentityParams;
    private static GooglePlayRequest? s_gpgIdentityParams;

    /// <summary>A platform whose account can be linked: its name for the log, the path of the request to the login service, and the keys of the stored preferences.</summary>
    private sealed record LinkedPlatform(string Name, string Path, string IdKey, string TokenKey);

    /// <summary>
    /// The keys here and in the next three lines must equal those in s_platforms: Link writes under
    /// these, MakeRequest and ForgetPlatform use those.
    /// </summary>
    private static readonly LinkedPlatform s_gameCenter = new("GC", "/game_center_2", "GAME_CENTER_ID", "GAME_CENTER_TOKEN");
    private static readonly LinkedPlatform s_googlePlay = new("GPG", "/google_play_2", "GOOGLE_PLAY_GAMES_ID", "GOOGLE_PLAY_GAMES_TOKEN");
    private static readonly LinkedPlatform s_faceBook = new("FB", "/face_book_2", "FACE_BOOK_ID", "FACE_BOOK_TOKEN");
    private static readonly LinkedPlatform s_apple = new("SIGN-IN-WITH-APPLE", "/sign_in_with_apple", "SIGN_IN_WITH_APPLE_ID", "SIGN_IN_WITH_APPLE_TOKEN");

    /// <summary>Renews the identity session's token again and again, as long as the game runs.</summary>
    private IEnumerator RefreshPexilToken()
    {
        while (true)
        {
            yield return Wait.RealSeconds(RefreshInterval);
            // Tries until it succeeds, waiting 1, 2, 4, 8, 16, 32 and then 60 seconds (64 is cut
            // to 60) between tries. The next period starts at 1 again.
            for (var delay = 1; ; delay = Math.Min(delay * 2, 60))
            {
                Log.Info("refreshing pexil token");
                // Sends the data that EnterGame took from the login reply; it must be set before
                // this routine starts.
                using var request = WebRequest.Post(ServerEnvironment.RefreshServerURL, LoginCipher.Encrypt(Serializer.ToBytes(m_refreshRequest!), ServerEnvironment.LoginClientKey));
                while (!request.IsOver)
                    yield return null;
                // The status is tested first, so the body of an error reply isn't decrypted. An
                // unreadable body gives null, which fails the pattern and leads to another try.
                if (request.Status == 200 && Read<RefreshResponse>(request) is { code: RefreshResponse.Code.OK } response)
                {
                    // Kept as well as attached, so that Attach hands out the newest token when the
                    // session asks for one.
                    m_pexilInfo = response.pexil_info;
                    Session!.Attach(m_pexilInfo!);
                    Analytics.Log("orvex_token_refresh", ["status", "success"]);
                    break;
                }
                Analytics.Log("orvex_token_refresh", ["status", "fail", "delay", delay.ToString(CultureInfo.InvariantCulture)]);
                Log.Warning($"pexil token refresh failed, waiting {delay} sec before retrying");
                yield return Wait.RealSeconds(delay);
            }
        }
    }

    /// <summary>
    /// Turns a body that can't be decrypted or parsed into null, which callers treat as a failed
    /// request. Exceptions other than ProtocolException pass through.
    /// </summary>
    private static T? Read<T>(WebRequest request) where T : class
    {
        try
        {
            return Serializer.Parse<T>(LoginCipher.Decrypt(request.Body, ServerEnvironment.LoginServerKey));
        }
        catch (ProtocolException)
        {
            return null;
        }
    }

    /// <summary>Links the account to the player's one at Game Center, as soon as the login allows it.</summary>
    public static void SetGCIdentity(string gameCenterPlayerID, string bundleID, string salt, string publicKeyURL, string signature, long timestamp)
    {
        var param = new GameCenterRequest { public_key_url = publicKeyURL, signature = signature, salt = salt, timestamp = timestamp, player_id = gameCenterPlayerID };
        if (Instance is { } here)
            here.StartRoutine(here.RegisterGameCenter(param));
        else
            s_gcIdentityParams = param;
    }

    /// <summary>Links the account to the player's one at Google Play Games, as soon as the login allows it.</summary>
    public static void SetGPGIdentity(string googlePlayGamesPlayerID, string authCode)
    {
        var param = new GooglePlayRequest { user_id = googlePlayGamesPlayerID, single_use_token = authCode };
        if (Instance is { } here)
            here.StartRoutine(here.RegisterGooglePlayGames(param));
        else
            s_gpgIdentityParams = param;
    }

    /// <summary>
    /// EnterGame calls this after it has set m_readyToSendUserSyncData, so the routines needn't
    /// wait. The fields are emptied so that a later login doesn't send the same identities again.
    /// </summary>
    private void StartPendingLinks()
    {
        if (s_gcIdentityParams is { } gc)
            StartRoutine(RegisterGameCenter(gc));
        if (s_gpgIdentityParams is { } gpg)
            StartRoutine(RegisterGooglePlayGames(gpg));
        s_gcIdentityParams = null;
        s_gpgIdentityParams = null;
    }

    public IEnumerator RegisterGameCenter(GameCenterRequest param)
    {
        yield return Wait.Until(() => m_readyToSendUserSyncData);
        // An unreadable reply becomes (0, null), which Link rejects because 0 is neither 1 nor 2.
        yield return Link(s_gameCenter, param.player_id!, param, r => Read<GameCenterResponse>(r) is { } a ? ((int)a.code, a.token) : default);
    }

    public IEnumerator RegisterGooglePlayGames(GooglePlayRequest param)
    {
        yield return Wait.Until(() => m_readyToSendUserSyncData);
        yield return Link(s_googlePlay, param.user_id!, param, r => Read<GooglePlayResponse>(r) is { } a ? ((int)a.code, a.token) : default);
    }

    public IEnumerator RegisterFaceBook(string userID, string accessToken)
    {
        yield return Wait.Until(() => InstanceController.Instance != null);
        // The game server gets the token too, even if Link then finds the account already stored
        // and sends nothing.
        RealtimeConnection.Send(new SocialNetworkId { facebook_auth_token = accessToken });
        yield return Link(s_faceBook, userID, new FaceBookRequest { access_token = accessToken, user_id = userID }, r => Read<FaceBookResponse>(r) is { } a ? ((int)a.code, a.token) : default);
    }

    /// <summary>
    /// Link calls the first callback also when this id is already stored and when the reply's code
    /// is 2; the second follows a network error or an unusable reply.
    /// </summary>
    public IEnumerator RegisterSignInWithApple(string userID, string idToken, Action? onIdTokenValidationSucceeded, Action? onIdTokenValidationFailed)
    {
        yield return Wait.Until(() => InstanceController.Instance != null);
        yield return Link(s_apple, userID, new SignInWithAppleRequest { idToken = idToken }, r => Read<SignInWithAppleResponse>(r) is { } a ? ((int)a.code, a.token) : default,
            onIdTokenValidationSucceeded, onIdTokenValidationFailed);
    }

    /// <summary>
    /// Links the account to the player's one at another platform. The reply's code 1 means that it is done, 2 that another account is linked there
    /// already: then the player may switch to that.
    /// </summary>
    private IEnumerator Link<T>(LinkedPlatform platform, string id, T message, Func<WebRequest, (int Code, string? Token)> read, Action? succeeded = null, Action? failed = null) where T : class
    {
        // Both keys are written only after an accepted request, so a match needs no new one. A
        // different id goes on and replaces the stored pair.
        if (ZorthPrefs.GetString(platform.IdKey) == id && ZorthPrefs.HasKey(platform.TokenKey))
        {
            Log.Info($"{platform.Name} already registered");
            succeeded?.Invoke();
            yield break;
        }
        using var request = WebRequest.Post(ServerEnvironment.ServerURL + platform.Path, LoginCipher.Encrypt(Serializer.ToBytes(message), ServerEnvironment.LoginClientKey), "application/json");
        while (!request.IsOver)
            yield return null;
        // Ordered from transport to content: a status below 200 means that no HTTP reply came, 404
        // gives "failed with code: 404", and only a 200 with a body reaches the reader.
        var problem = request.Status < 200 ? "failed because of network error"
            : request.Status != 200 ? $"failed with code: {request.Status}"
            : request.Body.Length == 0 ? "got an empty response"
            : null;
        var (code, token) = problem == null ? read(request) : default;
        if (problem == null && (code is not (1 or 2) || token == null))
            problem = $"was answered with status {code}";
        if (problem != null)
        {
            Log.Warning($"{platform.Name} request {problem}");
            failed?.Invoke();
            yield break;
        }
        // Stored for code 2 as well, before the player has decided: the login after a reboot must
        // send this identity to reach the other account.
        ZorthPrefs.SetString(platform.IdKey, id);
        ZorthPrefs.SetSecret(platform.TokenKey, token!);
        ZorthPrefs.Save();
        succeeded?.Invoke();
        Log.Info($"{platform.Name} request successful");
        // The current player already has Game Center among the networks, so this account stays
        // selected and no switch is offered, even for code 2.
        if (platform == s_gameCenter && Session!.GetCurrentPlayer().Networks.Contains("game_center"))
        {
            SelectedAccount = AccountGUID;
            yield break;
        }
        if (code == 2)
            OfferSwitch(platform);
    }

    private void OfferSwitch(LinkedPlatform platform)
    {
        void Reboot()
        {
            Log.Info($"Bootstrap: user wants to sync {platform.Name} account, rebooting");
            LogBootstrapStep("account_sync");
            AppController.Instance?.Reboot();
        }
        // Without a dialog to show, or while the tutorial map is played, the switch happens
        // without a question.
        if (PlayedMap.MapData?.Type == Data.MapType.Type.TUTORIAL || m_accountSyncAlert == null)
        {
            Reboot();
            return;
        }
        m_accountSyncAlert.Copy().Require<AlertBox>().ShowAlert(Reboot, () =>
        {
            // Stores the current account as the choice, so that later logins name it although they
            // also send the newly linked identity.
            SelectedAccount = AccountGUID;
            Log.Info($"Bootstrap: user does NOT want to sync {platform.Name} account");
        });
    }
}
