/*
 * Logs the player in at the login service and brings the game from there to its first map. Login
 * repeats SendLoginRequest, which posts what MakeRequest builds and passes the reply to
 * HandleReply or, if files are missing, to DownloadAssets. They report back through shared state:
 * m_loginReply holds an accepted login, and otherwise the status decides between stopping and
 * another try. EnterGame then connects to the named server, loads the tables on a thread of its
 * own, and releases the platform links that waited for the login.
 */
using System.Collections;
using System.Net;
using System.Text.RegularExpressions;
using Zorth.Client.Links;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Login;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using WebRequest = Zorth.Engine.WebRequest;

namespace Zorth.Client.Startup;

public sealed partial class Bootstrap
{
    /// <summary>Seconds between two requests at most.</summary>
    private const float LongestPause = 30;

    /// <summary>In seconds: after so long without a usable reply the player is told that there is no connection.</summary>
    private const float LongestSilence = 30;

    /// <summary>
    /// MakeRequest sends the pairs that are stored under these keys, and ForgetPlatform finds its
    /// row by type, so a type may occur only once.
    /// </summary>
    private static readonly (Identifier.Type Type, string Id, string Token)[] s_platforms =
    [
        (Identifier.Type.GAME_CENTER, "GAME_CENTER_ID", "GAME_CENTER_TOKEN"),
        (Identifier.Type.GOOGLE_PLAY, "GOOGLE_PLAY_GAMES_ID", "GOOGLE_PLAY_GAMES_TOKEN"),
        (Identifier.Type.FACE_BOOK, "FACE_BOOK_ID", "FACE_BOOK_TOKEN"),
        (Identifier.Type.SIGN_IN_WITH_APPLE, "SIGN_IN_WITH_APPLE_ID", "SIGN_IN_WITH_APPLE_TOKEN"),
    ];

    /// <summary>
    /// Seconds to wait before the next request; 0 sends it at once, as at the start and after a
    /// download of new files.
    /// </summary>
    private float m_loginPause;

    /// <summary>Since when the login service has sent no usable reply; null if it has, or if the player has been told.</summary>
    private double? m_noReplySince;
    /// <summary>
    /// Set by HandleReply if the login was accepted, and cleared before each request, so that Login
    /// can't take an earlier reply for the current one.
    /// </summary>
    private LoginResponse? m_loginReply;
    /// <summary>
    /// Tells EnterGame to load the localization again, since the texts may have come with the new
    /// files.
    /// </summary>
    private bool m_assetWasDownloaded;
    /// <summary>
    /// The list of the last finished download, to recognize a service that asks for the same files
    /// again.
    /// </summary>
    private AssetEntry[]? m_downloaded;
    private bool m_pexilLoggedIn;
    /// <summary>
    /// Holds back the Game Center and Google Play links until EnterGame is nearly done.
    /// </summary>
    private bool m_readyToSendUserSyncData;
    /// <summary>
    /// The token from the login reply, replaced by RefreshPexilToken at each renewal.
    /// </summary>
    private string? m_pexilInfo;
    private RefreshToken? m_refreshRequest;

    /// <summary>Sends requests to the login service until it names a server to play on, then connects to that. Stops if the player must do something first.</summary>
    private IEnumerator Login(Action? onSessionReady)
    {
        LogBootstrapStep("loginserver_login_start");
        SetStatus(State.LOGGING_GAME);
        (m_loginPause, m_noReplySince) = (0, GameTime.RealTime);
        while (true)
        {
            if (m_loginPause > 0)
                yield return Wait.RealSeconds(m_loginPause);
            // Grows by 1 to 2 seconds per request: after three requests the pause is 3 to 6
            // seconds, and it stops at 30. The random part keeps many clients from retrying in
            // step.
            m_loginPause = Math.Min(m_loginPause + 1 + Chance.Dice.NextSingle(), LongestPause);
            m_loginReply = null;
            var attempt = StartRoutine(SendLoginRequest());
            yield return attempt;
            // An exception in the request, such as the one HandleReply throws for a login without
            // a server, lands here. The loop goes on and tries again.
            if (attempt.HasFailed)
                SetStatus(State.ERROR);
            else if (m_loginReply is { } answer)
            {
                m_noReplySince = null;
                // Runs as a routine of its own so that its failure can be seen here and shown.
                // There is no further request afterwards, whether it failed or not.
                var entering = StartRoutine(EnterGame(answer, onSessionReady));
                yield return entering;
                // The loading screen then shows a dialog that offers a restart.
                if (entering.HasFailed)
                    SetStatus(State.ERROR);
                yield break;
            }
            else if (Status is State.ACCOUNT_SELECTION or State.ERROR_TOO_OLD or State.ERROR_BANNED or State.ERROR_SUSPENDED)
            {
                // These states need the player, so the loop ends. ERROR and ERROR_MAINTENANCE
                // aren't among them: requests go on behind those messages.
                m_noReplySince = null;
                yield break;
            }
        }
    }

    /// <summary>
    /// Sends one request and does what the reply asks for (<see cref="HandleReply"/>). Sets <see cref="m_loginReply"/> if the login succeeded; else the
    /// status tells whether to try again.
    /// </summary>
    private IEnumerator SendLoginRequest()
    {
        ServerEnvironment.Refresh();
        var body = LoginCipher.Encrypt(Serializer.ToBytes(MakeRequest()), ServerEnvironment.LoginClientKey);
        LogBootstrapStep("loginserver_login_sending_request");
        var connection = Require<RealtimeConnection>();
        LogBootstrapStep("loginserver_login_request_sent");
        // Set just while the request is under way; both ends of the wait must keep it in step.
        connection.LoginStarted = GameTime.UtcNow.UtcDateTime;
        using var request = WebRequest.Post(ServerEnvironment.LoginServerURL, body);
        while (!request.IsOver)
            yield return null;
        connection.LoginStarted = null;
        LogBootstrapStep("loginserver_login_response_received");
        // No HTTP reply came. m_noReplySince stays as it is, so that the silence keeps adding up
        // over several tries.
        if (request.Status < 200)
        {
            SetStatus(State.ERROR);
            yield break;
        }
        // Any HTTP status from 200 up gets here. An error page, say with status 502, isn't a
        // readable reply and is therefore shown as maintenance.
        if (ReadReply(request.Body) is not { } response)
        {
            ShowMaintenance();
            yield break;
        }
        LogBootstrapStep("loginserver_login_response_deserialized");
        if (response.code != LoginResponse.Code.ASSETS_MISSING)
        {
            HandleReply(response);
            yield break;
        }
        // Stepped by hand within this routine, so that an exception in the download makes this
        // attempt fail. DownloadAssets yields nothing but null, so dropping its values loses
        // nothing.
        for (var download = DownloadAssets(ReadAssets(response)); download.MoveNext();)
            yield return null;
    }

    /// <summary>Decrypts and reads a reply; null if it isn't one of the login service's.</summary>
    private static LoginResponse? ReadReply(byte[] body)
    {
        try
        {
            return Serializer.Parse<LoginResponse>(LoginCipher.Decrypt(body, ServerEnvironment.LoginServerKey));
        }
        catch (ProtocolException)
        {
            return null;
        }
    }

    /// <summary>Downloads the data files that the login service wants this client to have, for the next request.</summary>
    private IEnumerator DownloadAssets(AssetEntry[] wanted)
    {
        // The same list again means that these files were refused, by this client or by the server. Another list means that the data has changed meanwhile.
        var isRefused = m_downloaded?.SequenceEqual(wanted) == true;
        // If the service asks for files A and B, gets a new request after their download and asks
        // for A and B again, this is true. SequenceEqual compares the order too, so B and A would
        // count as another list.
        if (!isRefused)
            SetStatus(State.DOWNLOADING_ASSETS);
        // A long download isn't silence of the service; the clock starts again below, when the
        // next request is due.
        m_noReplySince = null;
        for (var download = m_assets.UpdateAndDownloadAll(wanted, null); download.MoveNext();)
        {
            m_assetWasDownloaded = true;
            yield return null;
        }
        // Reached only if the download didn't throw, so a broken one isn't taken for a refusal
        // next time.
        m_downloaded = wanted;
        // After a refusal the pause isn't reset, so repeated downloads of the same files come at
        // growing intervals. New files are worth an immediate request.
        if (isRefused)
            SetStatus(State.ERROR);
        else
            (m_loginPause, m_noReplySince) = (0, GameTime.RealTime);
    }

    /// <summary>Does what a reply asks for, except for the download of missing files, which takes longer.</summary>
    private void HandleReply(LoginResponse response)
    {
        // A case that sets neither m_loginReply nor a status, such as REDIRECT, REQUEST_ONGOING or
        // an invalid token, makes Login send another request after the pause.
        switch (response.code)
        {
            // If the reply names a server, the player may go on with the old version.
            case LoginResponse.Code.OK:
            case LoginResponse.Code.OK_NEW_VERSION_AVAILABLE when response.login_info != null:
                // Checks what EnterGame relies on without testing: both secrets, and a port up to
                // 65535, above which IPEndPoint would throw.
                if (response.login_info is not { client_secret: not null, server_secret: not null, port: <= IPEndPoint.MaxPort })
                    throw new ProtocolException("The login service lets us in but doesn't say where");
                m_loginReply = response;
                break;
            case LoginResponse.Code.REDIRECT:
                if (ServerEnvironment.Redirect(response.redirect_url))
                    Log.Info("The login service redirected");
                else
                    Log.Warning("A redirect of the login service was not followed: its address is neither https nor on this machine");
                break;
            case LoginResponse.Code.INVALID_ACCOUNT:
                // Otherwise the next request would name the rejected account again. The setter
                // ignores a value equal to the one in memory; MakeRequest has read the property
                // before, so a stored account is in memory by now and does get cleared.
                SelectedAccount = null;
                ChooseAccount(response);
                break;
            case LoginResponse.Code.MULTIPLE_ACCOUNTS:
                ChooseAccount(response);
                break;
            case LoginResponse.Code.REQUEST_ONGOING:
                break;
            case LoginResponse.Code.SERVER_MAINTENANCE:
                ShowMaintenance();
                break;
            // A new version gets here only if the reply names no server, because the guarded case
            // above takes the others.
            case LoginResponse.Code.CLIENT_TOO_OLD or LoginResponse.Code.OK_NEW_VERSION_AVAILABLE:
                // The tables are read only after a login, but the address of the new version is needed now.
                if (StaticData.Config.Count == 0)
                    StaticData.Config = new DataTable<ConfigRow>(m_assets.GetData("config", true, false));
                SetStatus(State.ERROR_TOO_OLD);
                break;
            case LoginResponse.Code.INVALID_GAME_CENTER_TOKEN:
                ForgetPlatform(Identifier.Type.GAME_CENTER);
                break;
            case LoginResponse.Code.INVALID_GOOGLE_PLAY_TOKEN:
                ForgetPlatform(Identifier.Type.GOOGLE_PLAY);
                break;
            case LoginResponse.Code.INVALID_FACE_BOOK_TOKEN:
                ForgetPlatform(Identifier.Type.FACE_BOOK);
                break;
            case LoginResponse.Code.INVALID_SIGN_IN_WITH_APPLE_TOKEN:
                ForgetPlatform(Identifier.Type.SIGN_IN_WITH_APPLE);
                break;
            case LoginResponse.Code.BANNED:
                // Removes the end date that an earlier suspension may have left.
                LoginBanEnd = null;
                LoginErrorMessage = response.message ?? "";
                SetStatus(State.ERROR_BANNED);
                break;
            case LoginResponse.Code.SUSPENDED:
                LoginErrorMessage = response.message ?? "";
                // Null if the reply gives no end. Message and end are set before the status, so
                // that they are in place when it changes.
                LoginBanEnd = response.ban_endSpecified ? response.ban_end : null;
                SetStatus(State.ERROR_SUSPENDED);
                break;
            default:
                // A code that this client doesn't know is shown as an error, and Login tries
                // again.
                SetStatus(State.ERROR);
                break;
        }
    }

    /// <summary>Shows that the server is under maintenance. This counts as a reply: the player isn't told to check the connection.</summary>
    private void ShowMaintenance()
    {
        m_noReplySince = null;
        SetStatus(State.ERROR_MAINTENANCE);
    }

    /// <summary>
    /// Deletes the refused id and token, so that the next request goes without them and isn't
    /// refused for the same reason. Link will then also send a new request for this platform
    /// instead of reporting it as registered.
    /// </summary>
    private static void ForgetPlatform(Identifier.Type type)
    {
        var (_, id, token) = s_platforms.Single(p => p.Type == type);
        ZorthPrefs.DeleteKey(id);
        ZorthPrefs.DeleteKey(token);
    }

    /// <summary>
    /// Built anew for each attempt, so that it reflects files downloaded and platforms forgotten
    /// since the last one. It isn't free of side effects: it uses up ForceNewAccount.
    /// </summary>
    private Login.Login MakeRequest()
    {
        var request = new Login.Login
        {
            version = $"{ClientVersion}-$Id: {new string('0', 40)} $",
            device_locale = Localization.GetDeviceNativeLocale(),
            protocol_version = Zorth.Login.ProtocolVersion.V2,
            public_install_id = GetPublicInstallID(),
            os_version = Device.OperatingSystem,
            os = "Desktop",
            screen_width = (uint)Device.ScreenWidth,
            screen_height = (uint)Device.ScreenHeight,
            render_width = (uint)Device.ScreenWidth,
            render_height = (uint)Device.ScreenHeight,
            gpu = Device.GraphicsCard,
            cpu = System.Runtime.InteropServices.RuntimeInformation.ProcessArchitecture.ToString(),
            core_count = (uint)Device.Processors,
            ram = (ulong)Device.MemoryMegabytes * 1_048_576,
            device_model = Device.Model,
            version_str = ClientVersion,
            graphics_api = "OpenGL",
            graphics_version = "3.3",
            pexil_data = MakePexilData(),
        };
        // An unknown size is left out instead of sent as 0. The cast comes before the
        // multiplication because 2048 MB are 2,147,483,648 bytes, one more than an int can hold.
        if (Device.GraphicsMemoryMegabytes is > 0 and var graphicsMemory)
            request.vram = (ulong)graphicsMemory * 1_048_576;
        // Megahertz to hertz: 3000 becomes 3,000,000,000, which again needs the wider type.
        if (Device.ProcessorMegahertz is > 0 and var frequency)
            request.cpu_speed = (ulong)frequency * 1_000_000;
        // Names and hashes of the files at hand, against which the service can tell which are
        // missing.
        foreach (var (name, hash) in m_assets.GetIndex())
            request.assets.Add(new Login.Asset { name = name, hash = hash });
        request.identifiers.Add(new Identifier { type = Identifier.Type.ZORTH_INSTALL_ID, key = GetZorthID() });
        if (ZorthDeviceID.getZorthDeviceID() is { Length: > 0 } device)
            request.identifiers.Add(new Identifier { type = Identifier.Type.ZORTH_DEVICE_ID, key = device });
        foreach (var (type, id, token) in s_platforms)
        {
            // Link writes the id and the token together, and an identity counts only with both.
            // The token was stored with SetSecret, so it must be read with GetSecret.
            if (ZorthPrefs.HasKey(id) && ZorthPrefs.HasKey(token))
                request.identifiers.Add(new Identifier { type = type, key = ZorthPrefs.GetString(id), token = ZorthPrefs.GetSecret(token) });
        }
        // A cleared choice is stored as an empty string, which must not be sent as an account.
        if (!string.IsNullOrEmpty(SelectedAccount))
            request.selected_account = SelectedAccount;
        // Repeated in each request until the login has succeeded.
        if (ReplayLink.ReadReplayTag() is { } tag)
            request.replay_tag = tag;
        // Cleared as soon as it is in a request, so that a retry doesn't ask for yet another
        // account.
        if (ForceNewAccount)
        {
            request.create_new_account = true;
            ForceNewAccount = false;
        }
        return request;
    }

    private Login.PexilData MakePexilData()
    {
        var environment = Session!.GetEnvironment();
        // Takes the first text value of that key anywhere in the environment's JSON: "id": "abc"
        // gives abc. The quotes in the pattern keep "id" from matching within "installationId". A
        // missing key, or a value that isn't a string, gives an empty string.
        string Find(string key) => Regex.Match(environment, $"\"{key}\"\\s*:\\s*\"([^\"]*)\"").Groups[1].Value;
        return new Login.PexilData
        {
            client_version = ClientVersion,
            locale = Localization.GetSystemLanguage() ?? "en",
            device_account_id = Find("id"),
            dist_channel = "desktop",
            device_type = Device.Model,
            installation_id = Find("installationId"),
            utc_offset_in_seconds = (int)GameTime.LocalNow.Offset.TotalSeconds,
            sdk_version = Find("pexilSdkVersion"),
        };
    }

    /// <summary>
    /// Fills Accounts before the status changes and the selection appears, so that both find the
    /// list. Login ends in this state, even if the template is missing.
    /// </summary>
    private void ChooseAccount(LoginResponse response)
    {
        Log.Info("multiple accounts, need to make selection");
        Accounts = ReadAccounts(response);
        SetStatus(State.ACCOUNT_SELECTION);
        if (Content.Load<SceneObject>(m_accountSelectionTemplate) is { } template)
            template.Copy(name: template.Name);
        else
            Log.Error($"There is no template \"{m_accountSelectionTemplate}\"");
    }

    private static List<AccountEntry> ReadAccounts(LoginResponse response) => [.. response.accounts.Select(a => new AccountEntry
    {
        AccountID = a.account_id ?? "",
        DisplayName = a.display_name ?? "",
        Level = (int)a.level,
        Badge = a.badgeSpecified ? a.badge : null,
    })];

    private static AssetEntry[] ReadAssets(LoginResponse response) =>
        [.. response.asset_info.Select(a => new AssetEntry(a.name ?? "", a.hash ?? "", a.url ?? ""))];

    /// <summary>Goes on after a successful login: connects to the server, reads the tables and waits for the first map.</summary>
    private IEnumerator EnterGame(LoginResponse response, Action? onSessionReady)
    {
        LogBootstrapStep("loginserver_login_complete");
        LaunchURL.Clear();
        ServerVersion = response.server_version ?? "";
        NewVersionAvailable = response.code == LoginResponse.Code.OK_NEW_VERSION_AVAILABLE;
        // The placeholder is refused by the setter of SelectedAccount, so an account without an id
        // is never stored as the player's choice.
        AccountGUID = response.account_idSpecified ? response.account_id! : UnknownAccount;
        Accounts = ReadAccounts(response);
        m_pexilLoggedIn = response.pexil_infoSpecified;
        if (m_pexilLoggedIn)
        {
            // The token and the refresh data must be there before the callback is set and the
            // routine starts, since those read them.
            m_pexilInfo = response.pexil_info;
            m_refreshRequest = new RefreshToken { refresh_nonce = response.refresh_nonce, refresh_data = response.refresh_data, refresh_sig = response.refresh_sig };
            Session!.SetAttachRequestedCallback(() => Attach(onSessionReady));
            StartRoutine(RefreshPexilToken());
        }
        else
        {
            Log.Info("server didn't provide pexil data, skipping pexil login");
        }

        var info = response.login_info!;
        SetStatus(State.CONNECTING_REALTIME);
        // A server that names no protocol version is taken to speak version 1.
        ProtocolVersion = info.protocol_versionSpecified ? (int)info.protocol_version : 1;
        var connection = Require<RealtimeConnection>();
        connection.Connect(info.session_id, info.client_secret!, info.server_secret!, new IPEndPoint(new IPAddress(info.ip), (int)info.port), ProtocolVersion, false);
        // Hello can go out only over open channels, so this wait comes first.
        while (!connection.AreChannelsOpen)
            yield return null;
        Log.Info("Background thread ready, sending Hello");
        RealtimeConnection.Send(new Hello { locale = Localization.GetPreferredLocale() });
        LogBootstrapStep("realtime_login_complete");
        SetStatus(State.LOADING_ASSETS);
        if (m_assetWasDownloaded)
        {
            m_assetWasDownloaded = false;
            LoadLocalization(m_assets, !ServerEnvironment.UseServerLocalization);
        }

        // Loads on a separate thread, so that frames go on meanwhile. LongRunning asks for a
        // dedicated thread instead of one from the pool, where the lowered priority would affect
        // later work.
        var load = Task.Factory.StartNew(() =>
        {
            Thread.CurrentThread.Priority = ThreadPriority.BelowNormal;
            StaticData.Load(name =>
            {
                var text = m_assets.GetData(name, false, false);
                // The tables are static: if this object was destroyed meanwhile, incomplete ones must not stay there.
                return this.IsAlive() ? text : throw new OperationCanceledException("The game ended while it read its tables");
            });
        }, TaskCreationOptions.LongRunning);
        while (!SideWork.IsOver(load))
            yield return null;
        // The task is over, so this doesn't block. It rethrows an exception of the load itself,
        // not wrapped in an AggregateException, and Login then shows the error.
        load.GetAwaiter().GetResult();
        ZorthOptions.LoadDefaults(StaticData.Config);
        LogBootstrapStep("assets_loaded");
        while (AppController.Instance == null)
            yield return null;
        // Loading is allowed only now because the tables and default options are in place; then
        // the controller decides when startup may finish.
        AppController.Instance.AllowLoading = true;
        while (!AppController.Instance.AllowBootstrapComplete)
            yield return null;
        OptionsMigration.MigrateOptions(AppController.Instance.ABTestGroups);
        // Must come before StartPendingLinks. It also releases the link routines that were started
        // earlier and have been waiting for it.
        m_readyToSendUserSyncData = true;
        StartPendingLinks();
        EnableObjects();
        SetStatus(State.DONE);
    }

    /// <summary>Gives the identity session its token.</summary>
    private void Attach(Action? onSessionReady)
    {
        Log.Info("pexil info update requested");
        // Without a token the session isn't marked as ready and onSessionReady isn't called.
        if (m_pexilInfo == null)
        {
            Log.Error("pexil asked for new access token but don't have one");
            return;
        }
        Session!.Attach(m_pexilInfo);
        IsSessionReady = true;
        // Runs again if the session asks for a token again; renewals by RefreshPexilToken attach
        // directly and don't come through here.
        onSessionReady?.Invoke();
    }
}
