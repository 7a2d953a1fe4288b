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
/// The persistent start-up object: made by the splash, destroyed by a reboot. It boots the client, logs in,
/// and tells how far it has come.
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

    public float Progress { get; private set; }

    public Session? Session { get; private set; }

    public bool IsSessionReady { get; private set; }

    /// <summary>What speaks to the makers' customer support on this platform; a desktop has nothing that does.</summary>
    public static ICustomerSupport? SupportSDK { get; set; }

    /// <summary>Ready to be asked; null where there is none or the remote configuration doesn't want it.</summary>
    public ICustomerSupport? Support { get; private set; }

    /// <summary>The remote configuration allows it.</summary>
    public bool IsSupportEnabled { get; private set; }

    public FFAData FFA { get; } = new();

    public bool TOSRequested { get; set; }

    public bool TOSAccepted { get; set; }

    public string LoginErrorMessage { get; private set; } = "";

    /// <summary>When a suspension ends; absent for a ban.</summary>
    public long? LoginBanEnd { get; private set; }

    public IEnumerable<AccountEntry> Accounts { get; private set; } = [];

    public static string ServerVersion { get; private set; } = "";

    public static string AccountGUID { get; private set; } = "";

    public static int ProtocolVersion { get; private set; } = 1;

    public static bool NewVersionAvailable { get; set; }

    /// <summary>The next login request asks for a new account.</summary>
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

    /// <summary>The server's texts, or the game's own if those can't be read.</summary>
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

    /// <summary>Switches off what stands in the scene until start-up is through.</summary>
    private void DisableObjects()
    {
        m_objects = [];
        foreach (var root in Scenes.Roots.ToArray())
        {
            // News of the last session, shown or waiting, goes with it.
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

    public void ClearDisabledObjects() => m_objects = null;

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
        // The harbour begins with it.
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

    /// <summary>Runs each time the identity session got a fresh payload.</summary>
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
        if (m_asksSince is not { } since || GameTime.RealTime - since < LongestSilence)
            return;
        // It asks on behind the word.
        m_asksSince = null;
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
