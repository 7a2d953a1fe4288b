using Orvex;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;
using Analytics = Zorth.Client.Platform.Analytics;

namespace Zorth.Client.Startup;

/// <summary>
/// Starts the game: loads texts and tables, logs in, connects, and tells how far that has come. The splash screen creates it, a restart of the game
/// destroys it.
/// </summary>
[UpdateOrder(UpdateOrders.Startup)]
public sealed partial class Bootstrap : SingletonPersistentBehaviour<Bootstrap>
{
    public const string ClientVersion = "5.3.8";

    public enum State
    {
        INITIAL = 0,
        ACCOUNT_SELECTION = 0,
        LOADING_DATA = 1,
        INIT_ORVEX = 2,
        LOGGING_GAME = 3,
        DOWNLOADING_ASSETS = 4,
        LOADING_ASSETS = 5,
        CONNECTING_REALTIME = 6,
        DONE = 7,
        ERROR = 8,
        ERROR_TOO_OLD = 9,
        ERROR_MAINTENANCE = 10,
        ERROR_BANNED = 11,
        ERROR_SUSPENDED = 12,
    }

    public static ZorthEvent<State> StatusChanged = new();

    [Bound] private SceneObject? m_accountSyncAlert;
    [Bound] private string m_accountSelectionTemplate = "AccountSelection";

    private List<SceneObject>? m_objects;
    private Assets m_assets = null!;

    public State Status { get; private set; }

    /// <summary>How far start-up has come, from 0 to 1.</summary>
    public float Progress { get; private set; }

    public Session? Session { get; private set; }

    /// <summary>Whether <see cref="Session"/> knows the player.</summary>
    public bool IsSessionReady { get; private set; }

    /// <summary>This platform's connection to the makers' customer support; a desktop has none.</summary>
    public static ICustomerSupport? SupportSDK { get; set; }

    /// <summary>The customer support, once the player is logged in there; null if there is none or the remote configuration forbids it.</summary>
    public ICustomerSupport? Support { get; private set; }

    /// <summary>Whether the remote configuration allows the customer support.</summary>
    public bool IsSupportEnabled { get; private set; }

    /// <summary>The days on which there are free-for-all battles.</summary>
    public FFAData FFA { get; } = new();

    public bool TOSRequested { get; set; }

    public bool TOSAccepted { get; set; }

    public string LoginErrorMessage { get; private set; } = "";

    /// <summary>When a suspension ends, as a UTC file time; null for a ban without an end.</summary>
    public long? LoginBanEnd { get; private set; }

    public IEnumerable<AccountEntry> Accounts { get; private set; } = [];

    public static string ServerVersion { get; private set; } = "";

    public static string AccountGUID { get; private set; } = "";

    public static int ProtocolVersion { get; private set; } = 1;

    public static bool NewVersionAvailable { get; set; }

    /// <summary>Whether the next login request asks for a new account.</summary>
    public static bool ForceNewAccount { get; set; }

    public static bool IsForumLinkEnabled => !string.IsNullOrEmpty(StaticData.GetConfigStringOrDefault("FORUM_REGISTRATION_URI", null));

    protected override void OnCreate()
    {
        if (!AwakeBase())
            return;
        LoadingScreen.Remove();
        ServerEnvironment.ForgetRedirect();
        Boot();
    }

    protected override void OnStart()
    {
        void First(object message, Frame? frame)
        {
            LogBootstrapStep("udp_message_received");
            if (RealtimeConnection.Instance is { } connection)
                connection.RTC.OnMessage -= First;
        }
        if (RealtimeConnection.Instance is { } here)
            here.RTC.OnMessage += First;
    }

    private void Boot()
    {
        (PaymentServices.IsEnabled, PaymentServices.IsPSAConsentsFetched) = (false, false);
        DisableObjects();
        StartRoutine(LoadAudioSettings());
        SetStatus(State.ACCOUNT_SELECTION);
        m_assets = new Assets();
        SetStatus(State.LOADING_DATA);
        LoadLocalization(m_assets, true);
        SetStatus(State.INIT_ORVEX);
        OrvexSDK.InitializeCompat("Quorb", "Pexil");
        Session = new Session(GetIdentitySessionParameters());
        Log.Info($"Session Time: {Session.GetTime()}");
        Analytics.Init(Session);
        StartRoutine(Login(OnSessionReady));
        // Reminders come from the first day on if the player wants them; nothing waits for the answer.
        AndroidPermissionsPlugin.System.RequestPermission("android.permission.POST_NOTIFICATIONS", _ => { });
    }

    /// <summary>Loads the server's texts, or those that came with the game if they can't be read.</summary>
    internal static void LoadLocalization(Assets assets, bool reset)
    {
        if (reset)
            Localization.Instance.Reset();
        try
        {
            Localization.Instance.Load("localization", name => assets.GetData(name, true, false), false);
            if (Localization.Instance.Has(LoadingErrorDialog.Title))
                return;
            Log.Error("The server's file of texts lacks the most important ones; the game's own is taken");
        }
        catch (Exception e)
        {
            Log.Error($"The server's file of texts can't be read; the game's own is taken: {e.Message}");
        }
        Localization.Instance.Reset();
        Localization.Instance.Load("localization", name => assets.GetData(name, true, true), false);
    }

    /// <summary>Disables the scene's objects until start-up is complete.</summary>
    private void DisableObjects()
    {
        m_objects = [];
        foreach (var root in Scenes.Roots.ToArray())
        {
            // Notifications of the last session are over.
            if (root.Get<NotificationPopup>() != null)
            {
                root.Destroy();
                continue;
            }
            // A question stays until it is answered.
            if (!root.Active || root == Object || root.Get<AlertBox>() != null || root.Tag is "Splash" or "HockeyApp" or "SocialController" || root.Name is "Audio" or "EventSystem" or "DebugFeatures")
                continue;
            root.Active = false;
            m_objects.Add(root);
        }
    }

    /// <summary>Forgets the objects that start-up has disabled: the next scene replaces them.</summary>
    public void ClearDisabledObjects() => m_objects = null;

    /// <summary>Enables the objects that start-up has disabled.</summary>
    public void EnableObjects()
    {
        foreach (var o in m_objects ?? [])
        {
            if (o.IsAlive())
                o.Active = true;
        }
        m_objects = null;
    }

    private static System.Collections.IEnumerator LoadAudioSettings()
    {
        if (AudioSettings.Instance.IsAlive())
            yield break;
        var load = Task.Run(() => Content.Load<SceneObject>("Audio"));
        while (!SideWork.IsOver(load))
            yield return null;
        if (load is { IsCompletedSuccessfully: true, Result: { } template })
            template.Copy(name: template.Name).KeepAcrossScenes();
        // The harbour's music.
        SoundEvents.Prepare("music/menu");
    }

    private static IdentitySessionParameters GetIdentitySessionParameters() => new()
    {
        ClientId = ServerEnvironment.PexilClientId,
        ClientSecret = ServerEnvironment.PexilClientSecret,
        ClientVersion = ClientVersion,
        ServerUrl = ServerEnvironment.ServerURL,
        DistributionChannel = "desktop",
    };

    public void SetStatus(State state)
    {
        if (state != State.ERROR)
            Progress = (int)state / 7f;
        Status = state;
        StatusChanged.Invoke(state);
    }

    public static void LogBootstrapStep(string stepName) =>
        Analytics.Log("bootstrap_step_complete", new Dictionary<string, string> { ["bootstrap_stage"] = stepName }, false);

    /// <summary>Called each time the identity session got a new token: asks for the player's consents and the remote configuration.</summary>
    private void OnSessionReady()
    {
        if (Session is not { } session)
            return;
        new Consents(session).GetConsents(Localization.GetPreferredLocale(), _ =>
        {
            Log.Info("DEBUG/ bootstrap consents fetched");
            if (!Consents.IsPaymentServicesActApplicable())
            {
                PaymentServices.IsPSAConsentsFetched = true;
                return;
            }
            new AppConfiguration(session).Fetch(json =>
            {
                PaymentServices.IsEnabled = Json.Parse(json).Get("EnablePSA", true).AsBool();
                PaymentServices.IsPSAConsentsFetched = true;
            }, ConfigurationFailed);
        }, (code, message) => Log.Warning($"Failed to get consents: {code} {message}"));
        new AppConfiguration(session).Fetch(json =>
        {
            var configuration = Json.Parse(json);
            IsSupportEnabled = configuration.Get("UseHelpshift", true).AsBool();
            if (IsSupportEnabled)
                InstallSupport(session);
            FFA.Read((string?)configuration.Get("DaysOfWeek", "") ?? "");
        }, ConfigurationFailed);
    }

    private void InstallSupport(Session session)
    {
        Support = SupportSDK;
        Support?.Install(ServerEnvironment.SupportPlatformId, ServerEnvironment.SupportDomain, new Dictionary<string, object> { ["enableLogging"] = true });
        Support?.LogIn(new Dictionary<string, string> { ["userId"] = session.GetCurrentPlayer().PlayerId });
    }

    private static void ConfigurationFailed(AppConfiguration.ErrorCode code, string message) =>
        Log.Warning($"Fetching app configuration failed ({code}): {message}");

    protected override void OnUpdate()
    {
        if (m_noReplySince is not { } since || GameTime.RealTime - since < LongestSilence)
            return;
        // The requests go on while the player sees the dialog.
        m_noReplySince = null;
        SetStatus(State.ERROR);
    }

    protected override void OnPause(bool paused)
    {
        if (!paused && Status > State.DONE)
            AppController.Instance?.Reboot();
    }

    protected override void OnDestroy()
    {
        var isMe = ReferenceEquals(Instance, this);
        base.OnDestroy();
        if (!isMe || Session == null)
            return;
        Analytics.Dispose();
        Session.Dispose();
    }
}
