using Zorth.Client.Adverts;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Client.Links;
using Zorth.Client.Net;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Hub;

/// <summary>The harbour's screen between battles: starts its music, shows the player's ship, and handles the link that the game was started with.</summary>
public sealed partial class HubController : Behaviour
{
    private const uint PlainHarbourTest = 12;

    [Bound] private SceneObject m_ship = null!;
    [Bound] private HubCameraController? m_turning;
    [Bound] private SceneObject m_iapBlockState = null!;
    [Bound] private List<SceneObject> m_guildInterfaceElements = [];

    static HubController() => ScreenKeys.BlockWhile(() => IsInputBlocked);

    /// <summary>Whether the server is processing a purchase. Meanwhile the player can't close anything.</summary>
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
        ListenToOwnShip();
        ApplyABTestGroups();
    }

    /// <summary>Hides all buttons but the one for battles, if the account is in an A/B test for that.</summary>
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

    /// <summary>Tells the player about refunded ship pieces, after the dialog for a new ship or the shop for pieces if one of them is open.</summary>
    private static void OnShipRefund(ShipRefund msg)
    {
        var refund = ShipRefundDialog.Create(msg);
        static bool ComesBefore(Dialog dialog) => dialog is NewShipDialog || dialog.Object == DialogAssets.Instance?.ShipPieceShopDialog;
        if (DialogManager.Instance is { } dialogs && dialogs.FindDialog(ComesBefore) is { } first)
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
    }

    /// <summary>Builds the models of other ships in the background, once the harbour is shown.</summary>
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

    protected override void OnPause(bool paused)
    {
        if (!paused && IsOn)
            StartRoutine(LaunchLinkSoon());
    }

    private static System.Collections.IEnumerator LaunchLinkSoon()
    {
        for (var frame = 0; frame < 3; frame++)
            yield return null;
        ProcessLaunchURL();
    }

    /// <summary>Shows the recorded battle that the link names, with which the game was started. False if there is none.</summary>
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

    protected override void OnDestroy()
    {
        // If the connection was lost, the server's message never came.
        IsInputBlocked = false;
    }
}
