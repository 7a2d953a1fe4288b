using Zorth.Client.Adverts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Links;
using Zorth.Client.Net;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Quaternion = System.Numerics.Quaternion;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Hub;

/// <summary>The home screen between battles: its music, the ships in the harbour, terms and consents, launch links.</summary>
public sealed partial class HubController : Behaviour
{
    private const uint PlainHarbourTest = 12;

    [Bound] private SceneObject m_ship = null!;
    [Bound] private SceneObject? m_cameraRoot;
    [Bound] private HubCameraController? m_turning;
    [Bound] private Transform m_shipInArea = null!;
    [Bound] private Transform m_shipOutArea = null!;
    [Bound] private SceneObject m_iapBlockState = null!;
    [Bound] private List<SceneObject> m_guildInterfaceElements = [];
    private PlayerBoat? m_playerBoat;
    private Orvex.TosDialog? m_tosDialog;
    private Orvex.ErasureDialog? m_erasureDialog;
    private Orvex.Consents? m_consents;

    static HubController() => ScreenKeys.BlockWhile(() => IsInputBlocked);

    /// <summary>The server settles a purchase: nothing may be closed or left meanwhile.</summary>
    public static bool IsInputBlocked { get; private set; }

    protected override void OnEnable()
    {
        this.Listen<DebugForceQueue>(OnDebugForceQueue);
        this.Listen<ForceNameChange>(OnForceNameChange);
        this.Listen<NeedIAPBlockState>(_ => Block(true));
        this.Listen<IAPBlockStateDone>(_ => Block(false));
        this.Listen<BattleFinished>(OnBattleFinished);
        this.Listen<ShipRefund>(OnShipRefund);
        this.Listen(HubView.OnHubVisibilityChanged, HubVisibilityChanged);
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        this.Listen(InstanceController.OnBoatRemoved, OnBoatRemoved);
        FollowOwnShip();
        ApplyABTestGroups();
    }

    /// <summary>One test leaves nothing in the harbour but the way to battle.</summary>
    private static void ApplyABTestGroups()
    {
        if (AppController.Instance?.ABTestGroups.abtest_groups.Exists(group => group.test_id == PlainHarbourTest) != true)
            return;
        if (Scenes.FindNamed("Chats") is { } chats)
            chats.Active = false;
        foreach (var button in Scenes.FindNamed("BottomMiddleButtons")?.Children ?? [])
            button.Active = button.Name == "BattleButton";
    }

    private void OnDebugForceQueue(DebugForceQueue msg) => Doors.Open("queue");

    private void OnForceNameChange(ForceNameChange msg) => InputNameDialog.Create(true).ShowInTurn();

    private void OnBattleFinished(BattleFinished msg) => Doors.Open("battle-over", msg);

    /// <summary>Who greets the new ship, or is in the piece shop, hears of it afterwards.</summary>
    private static void OnShipRefund(ShipRefund msg)
    {
        var refund = ShipRefundDialog.Create(msg);
        static bool IsFirst(Dialog dialog) => dialog is NewShipDialog || dialog.Object == DialogAssets.Instance?.ShipPieceShopDialog;
        if (DialogManager.Instance is { } dialogs && dialogs.FindDialog(IsFirst) is { } first)
            dialogs.InsertDialog(dialogs.DialogIndex(first.Object), refund);
        else
            refund.ShowInTurn();
    }

    private void Block(bool block)
    {
        m_iapBlockState.Active = block;
        IsInputBlocked = block;
    }

    protected override void OnStart()
    {
        if (!StaticData.GetConfigBool("ENABLE_GUILDS"))
        {
            foreach (var element in m_guildInterfaceElements)
                element.Active = false;
        }
        if (m_turning != null)
            m_turning.ShipRoot = m_ship.Transform;
        StartRoutine(BuildShips());
        PlayMusic();
        if (Bootstrap.NewVersionAvailable)
            OfferNewVersion();
        if (!ProcessLaunchURL() && Ads.HaveHubSurvey)
            Ads.Instance!.WatchHubSurvey();
        if (Bootstrap.Instance is { Session: { } session } bootstrap)
            AskForAgreement(bootstrap, session);
    }

    /// <summary>Nobody looks at the other ships before the harbour stands, which needs all hands.</summary>
    private static System.Collections.IEnumerator BuildShips()
    {
        yield return LoadingScreen.UntilGone;
        ShipFigure.BuildAhead();
    }

    private static void PlayMusic()
    {
        if (AudioSettings.Instance is not { } settings)
            return;
        BeatPlayer.CurrentMusic = "";
        AudioPlayerWrapper.PostEvent(settings.PlayAfterVictoryMusicInHub ? "music/menu_after_victory" : "music/menu");
        settings.PlayAfterVictoryMusicInHub = false;
    }

    private static void OfferNewVersion()
    {
        Bootstrap.NewVersionAvailable = false;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_UPDATE_AVAILABLE");
        dialog.SetText("MI_NEW_VERSION_AVAILABLE");
        dialog.SetButtonText(StorePage.Exists ? "MB_STORE" : "MB_OK");
        dialog.SetOk(() =>
        {
            if (StorePage.Exists)
                StorePage.Open();
            dialog.Pop();
        });
        dialog.ShowInTurn();
    }

    /// <summary>The terms once a run, the consents at each visit.</summary>
    private void AskForAgreement(Bootstrap bootstrap, Orvex.Session session)
    {
        var locale = Localization.GetPreferredLocale();
        if (!bootstrap.TOSRequested)
        {
            bootstrap.TOSRequested = true;
            m_tosDialog = new Orvex.TosDialog(session, locale);
            m_tosDialog.Initialize(state =>
            {
                if (state == Orvex.TosDialog.TosState.TosStateAccepted)
                    bootstrap.TOSAccepted = true;
                else
                    ShowTos();
            }, (code, message) => Log.Warning($"Initializing TOS dialog failed: {code} {message}"));
            m_erasureDialog = new Orvex.ErasureDialog(session, locale);
            m_erasureDialog.Initialize(() => m_erasureDialog.Show(() => { }), (_, _) => { });
        }
        m_consents = new Orvex.Consents(session);
        AskForTracking();
    }

    /// <summary>Consents are asked for unless the player has forbidden all tracking on the device.</summary>
    private void AskForTracking()
    {
        void Told(Orvex.TrackingAuthorization.Status status)
        {
            if (status == Orvex.TrackingAuthorization.Status.Authorized)
                ShowGDPRDialog();
        }
        if (!Orvex.TrackingAuthorization.IsAvailable())
            ShowGDPRDialog();
        else if (Orvex.TrackingAuthorization.GetStatus() == Orvex.TrackingAuthorization.Status.NotDetermined)
            new Orvex.TrackingAuthorization().RequestAuthorization(Told);
        else
            Told(Orvex.TrackingAuthorization.GetStatus());
    }

    /// <summary>Comes back until the terms are accepted.</summary>
    public void ShowTos() => m_tosDialog?.Show(state =>
    {
        if (state != Orvex.TosDialog.TosState.TosStateAccepted)
            ShowTos();
        else if (Bootstrap.Instance is { } bootstrap)
            bootstrap.TOSAccepted = true;
    });

    public void ShowGDPRDialog()
    {
        if (Bootstrap.Instance?.Session == null || m_consents is not { } consents)
            return;
        consents.GetConsents(Localization.GetPreferredLocale(), all =>
        {
            if (all.FirstOrDefault(c => c.Id == Orvex.Consents.PersonalisedAds) is { Answer: Orvex.Consents.Answer.NotAnswered } open)
                Doors.Open("consent", (open, consents));
        }, (code, message) => Log.Warning($"Failed to get consents: {code} {message}"));
    }

    protected override void OnPause(bool paused)
    {
        if (paused || !IsOn)
            return;
        StartRoutine(LaunchLinkSoon());
        if (!Orvex.TrackingAuthorization.IsAvailable() || Orvex.TrackingAuthorization.GetStatus() == Orvex.TrackingAuthorization.Status.Authorized)
            ShowGDPRDialog();
    }

    private static System.Collections.IEnumerator LaunchLinkSoon()
    {
        for (var frame = 0; frame < 3; frame++)
            yield return null;
        ProcessLaunchURL();
    }

    public static bool ProcessLaunchURL()
    {
        if (ReplayLink.GetReplayTag() is not { } tag)
            return false;
        RealtimeConnection.Send(new WatchReplay { battle_tag = tag });
        return true;
    }

    public void HubVisibilityChanged(bool visible)
    {
        m_slotsRoot.Active = visible;
        m_ship.Active = visible;
        m_turning?.Object.Active = visible;
    }

    private static Vector3 Near(Transform place)
    {
        var (angle, radius) = (Chance.Dice.NextSingle() * MathF.Tau, MathF.Sqrt(Chance.Dice.NextSingle()));
        return place.Position + new Vector3(MathF.Cos(angle) * radius, 0, MathF.Sin(angle) * radius);
    }

    private void OnBoatAdded(Boat boat)
    {
        if (boat is PlayerBoat own)
        {
            m_playerBoat = own;
            own.DisablePositionUpdate = true;
            own.Object.SetParent(m_ship);
            own.Transform.LocalPosition = Vector3.Zero;
            own.Transform.LocalRotation = Quaternion.Identity;
            if (own.Get<WaterSurfaceFollower>() is { } follower)
                (follower.ExtraTarget, follower.UseAccurateWater) = (m_cameraRoot, true);
            own.SetSkin();
            UpdateWeapon();
            return;
        }
        if (FleetController.Instance?.FleetPeer is { } mate && boat.Player.ID == mate.id)
        {
            // The mate's place is told as the player sees it from the pier.
            var (side, away) = (boat.Transform.Position.X, boat.Transform.Position.Z);
            var eye = m_cameraRoot?.Transform.Forward ?? Vector3.UnitZ;
            var depth = Vector3.Normalize(eye with { Y = 0 });
            boat.Transform.Position = m_ship.Transform.Position + Vector3.Cross(Vector3.UnitY, depth) * side + depth * away;
            boat.Transform.Rotation = m_ship.Transform.Rotation;
            MateSign.Ship = boat;
            boat.AtEnd(() => MateSign.Ship = MateSign.Ship == boat ? null : MateSign.Ship);
        }
        // Ships that were there before the harbour was shown lie at their berths already.
        var entry = InstanceController.Instance is { ShowMapReceived: true } ? Near(m_shipInArea) : boat.Transform.Position;
        boat.Object.AddComponent<HubBoatAnimator>().Init(boat, entry, Near(m_shipOutArea));
    }

    private void OnBoatRemoved(Boat boat)
    {
        if (boat == m_playerBoat)
        {
            m_ship.DestroyChildren();
            m_playerBoat = null;
            return;
        }
        boat.KeepMeshOnRemove = true;
        boat.Get<HubBoatAnimator>()?.Remove();
    }

    protected override void OnDestroy()
    {
        // A server that is lost meanwhile never says that it has settled.
        IsInputBlocked = false;
        m_tosDialog?.Dispose();
        m_erasureDialog?.Dispose();
    }
}
