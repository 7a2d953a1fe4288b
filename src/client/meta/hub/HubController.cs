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

/// <summary>The home screen between battles: its music, the own ship, launch links.</summary>
public sealed partial class HubController : Behaviour
{
    private const uint PlainHarbourTest = 12;

    [Bound] private SceneObject m_ship = null!;
    [Bound] private HubCameraController? m_turning;
    [Bound] private SceneObject m_iapBlockState = null!;
    [Bound] private List<SceneObject> m_guildInterfaceElements = [];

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
        // A server that is lost meanwhile never says that it has settled.
        IsInputBlocked = false;
    }
}
