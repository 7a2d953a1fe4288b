/*
 * Connects the game to the advert service and hands results back to the screens that show a video.
 * Once startup is done, Begin creates the service, sets its two handlers and adds the placements;
 * the static properties then tell through IsReady which adverts can be offered. Watching a video
 * stores one pair of callbacks, which DelegateAndClearReward runs and clears after a result, a
 * hidden video or a failed show. The cross promotion goes its own way: its placement is added on
 * request, and the service calls back with a picture for the popup.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using AdState = Orvex.Ads.State;

namespace Zorth.Client.Adverts;

/// <summary>Tells which adverts are ready, and shows them. A desktop has none, so every button for them is hidden.</summary>
public sealed class Ads : SingletonPersistentBehaviour<Ads>
{
    public const string HubSurvey = "LevelStartInterstitial.hubsurvey";
    public const string InboxSurvey = "LevelStartInterstitial.inboxsurvey";
    public const string BattleRewardPlacement = "RewardVideo.BattleEnd";
    public const string ShopHurryPlacement = "RewardVideo.ShopHurry";
    public const string AdPlacementTreasureDive = "RewardVideo.Treasuredive";
    public const string AdPlacementDailyLogin = "RewardVideo.Dailylogin";
    public const string AdPlacementCrewTraining = "RewardVideo.CrewTraining";
    public const string CrossPromoPlacement = "MainMenuPopup";
    public const string NewsFeedPlacement = "NewsFeed.liveops";

    /// <summary>Called when the video has ended, with whether the player earned its reward.</summary>
    public delegate void RewardResult(Orvex.Ads.RewardResult result);
    /// <summary>Called when the video no longer covers the game.</summary>
    public delegate void AdHidden();

    public static readonly ZorthEvent<string, AdState> OnAdStateChanged = new();

    [Bound] private SceneObject? m_crossPromoPopup;
    private Orvex.Ads? m_adService;
    /// <summary>
    /// This and m_adHiddenCallback belong to the one video being watched. Both are null when no
    /// answer is due, and OnStateChange relies on that.
    /// </summary>
    private RewardResult? m_rewardCallback;
    private AdHidden? m_adHiddenCallback;
    private bool m_adsServiceInitialized;
    private bool m_crossPromoPlacementAdded;

    /// <summary>
    /// False until Begin has created the service, and for premium players whatever the service
    /// reports, which covers placements added before they became premium. HasPlacement comes first,
    /// so GetState is asked only about placements that the service has.
    /// </summary>
    private static bool IsReady(string placement) =>
        Instance?.m_adService is { } service && !Account.Current.IsPremium() && service.HasPlacement(placement) && service.GetState(placement) == AdState.Ready;

    public static bool HaveHubSurvey => IsReady(HubSurvey);
    public static bool HaveInboxSurvey => IsReady(InboxSurvey);
    public static bool HaveVideoReward => IsReady(BattleRewardPlacement);
    public static bool HaveShopHurry => IsReady(ShopHurryPlacement);
    public static bool IsTreasureDiveAdAvailable => IsReady(AdPlacementTreasureDive);
    public static bool IsDailyLoginAdAvailable => IsReady(AdPlacementDailyLogin);
    /// <summary>Whether this platform has videos at all, even if none is ready just now.</summary>
    public static bool HasCrewTrainingAds => Instance?.m_adService is { HasNetwork: true };

    public static bool IsCrewTrainingAdAvailable => IsReady(AdPlacementCrewTraining);
    public static bool HaveCrossPromo => IsReady(CrossPromoPlacement);
    public static bool HaveNewsFeed => IsReady(NewsFeedPlacement);

    protected override void OnStart() => StartRoutine(Begin());

    private IEnumerator Begin()
    {
        // The service is built from the session, so nothing can start before there is one.
        yield return Wait.Until(() => Bootstrap.Instance is { Status: Bootstrap.State.DONE, TOSAccepted: true, Session: not null });
        Log.Info("Initializing ads");
        m_adService = new Orvex.Ads(Bootstrap.Instance!.Session!);
        // Both handlers are in place before the session starts, so that no early change of state
        // is missed.
        m_adService.SetStateChangedHandler(OnStateChange);
        m_adService.SetRewardResultHandler(OnRewardResult);
        m_adService.StartSession();
        m_adService.AddPlacement(HubSurvey);
        m_adService.AddPlacement(InboxSurvey);
        this.Listen<DebugAdPlacement>(msg =>
        {
            Log.Info($"Ads.OnDebugAdPlacement: {msg.name}");
            m_adService.AddPlacement(msg.name!);
        });
        this.Listen<DebugAdShow>(msg =>
        {
            Log.Info($"Ads.OnDebugAdShow: {msg.name}");
            m_adService.Show(msg.name!);
        });
        this.Listen<DebugAdInfo>(msg => Log.Info($"Ads.OnDebugAdInfo: {msg.name} state={m_adService.GetState(msg.name!)}"));
        // A player who stops being premium gets the video placements here. For one who becomes
        // premium the method returns early: placements added before stay in the service, and
        // IsReady hides them.
        this.Listen(Account.Current.OnPremiumChanged, AddVideoPlacements);
        AddVideoPlacements();
        // Set last, since AddCrossPromo waits for it and then uses m_adService without a null
        // check.
        m_adsServiceInitialized = true;
    }

    private void AddVideoPlacements()
    {
        Log.Info($"Setting Video Ad Placements, Is Premium : {Account.Current.IsPremium()}");
        if (Account.Current.IsPremium())
            return;
        foreach (var placement in (string[])[BattleRewardPlacement, ShopHurryPlacement, AdPlacementTreasureDive, AdPlacementDailyLogin, AdPlacementCrewTraining])
            m_adService?.AddPlacement(placement);
    }

    public void WatchVideoReward(RewardResult awcb, AdHidden? ahcb)
    {
        // Set before Watch, because Watch answers at once if the video can't be shown, and
        // DelegateAndClearReward then sets the flag back to false. In the other order it would
        // stay true.
        if (AppController.Instance is { } app)
            app.IsAdShowing = true;
        Watch(BattleRewardPlacement, awcb, ahcb);
    }

    /// <summary>Tells the server that the player has watched the video after a battle; it adds the bonus.</summary>
    public static void ClaimBattleReward() => RealtimeConnection.Send<AdWatched>(null);

    public void WatchShopSkip(RewardResult awcb, AdHidden? ahcb) => Watch(ShopHurryPlacement, awcb, ahcb);

    public void WatchTreasureAd(RewardResult awcb, AdHidden? ahcb) => WatchMuted(AdPlacementTreasureDive, awcb, ahcb);

    public void WatchDailyLoginAd(RewardResult awcb, AdHidden? ahcb) => WatchMuted(AdPlacementDailyLogin, awcb, ahcb);

    public void ShowCrewTrainingAd(RewardResult awcb, AdHidden? ahcb) => WatchMuted(AdPlacementCrewTraining, awcb, ahcb);

    /// <summary>
    /// Wraps the caller's callback so that music and effects are unmuted before it runs, even if
    /// ahcb is null. As ignoreEnabledStatus is false, a group that the player has switched off
    /// isn't unmuted.
    /// </summary>
    private void WatchMuted(string placement, RewardResult awcb, AdHidden? ahcb) => Watch(placement, awcb, () =>
    {
        AudioSettings.Instance?.MuteMusic(false, false);
        AudioSettings.Instance?.MuteEffects(false, false);
        ahcb?.Invoke();
    });

    private void Watch(string placement, RewardResult awcb, AdHidden? ahcb)
    {
        RealtimeConnection.Instance?.DisableThreadPausingUntilNextResume();
        (m_rewardCallback, m_adHiddenCallback) = (awcb, ahcb);
        // Without a service or placement, or if Show refuses, the callbacks run at once with
        // RewardCompleted, so the caller isn't left waiting. They are stored before Show, which
        // may lead to an answer straight away.
        if (m_adService is not { } service || !service.HasPlacement(placement) || !service.Show(placement))
            DelegateAndClearReward(Orvex.Ads.RewardResult.RewardCompleted);
    }

    public void WatchHubSurvey() => m_adService?.Show(HubSurvey);

    public void WatchInboxSurvey() => m_adService?.Show(InboxSurvey);

    public void WatchCrossPromo() => m_adService?.Show(CrossPromoPlacement);

    public void ShowNewsFeed() => m_adService?.Show(NewsFeedPlacement);

    public void HideNewsFeed() => m_adService?.Hide(NewsFeedPlacement);

    private void OnRewardResult(string placement, Orvex.Ads.RewardResult result, string voucherId)
    {
        // The voucher is worth something: it stays out of the log.
        Log.Info($"Ads.OnRewardResult p={placement} r={result}");
        DelegateAndClearReward(result);
    }

    private void OnStateChange(string placement, AdState state)
    {
        Log.Info($"Ads.OnStateChange p={placement} s={state}");
        // A video hidden without a result counts as completed. If OnRewardResult came first, the
        // callbacks are already null and nothing is delivered twice.
        if (state == AdState.Hidden && (m_rewardCallback != null || m_adHiddenCallback != null))
            DelegateAndClearReward(Orvex.Ads.RewardResult.RewardCompleted);
        OnAdStateChanged.Invoke(placement, state);
    }

    private void DelegateAndClearReward(Orvex.Ads.RewardResult result)
    {
        // Taken out of the fields before they are called, so that a callback can store a new pair
        // without having it wiped here, and a later Hidden state finds nothing to deliver.
        var (reward, hidden) = (m_rewardCallback, m_adHiddenCallback);
        (m_rewardCallback, m_adHiddenCallback) = (null, null);
        Log.Info($"Ads: Reward callback -> {result}");
        reward?.Invoke(result);
        hidden?.Invoke();
        if (AppController.Instance is { } app)
            app.IsAdShowing = false;
    }

    /// <summary>Shows the advert for another game, once it is ready, if the configuration allows it.</summary>
    public void TryShowCrossPromo()
    {
        if (m_crossPromoPlacementAdded || !StaticData.GetConfigBoolOrDefault("ENABLE_MAIN_MENU_POPUP", false))
            return;
        // Set here and not in the routine, so that further calls during its wait don't start a
        // second one. While the configuration forbids the advert the flag stays false, and a later
        // call can still succeed.
        m_crossPromoPlacementAdded = true;
        StartRoutine(AddCrossPromo());
    }

    private IEnumerator AddCrossPromo()
    {
        yield return Wait.Until(() => m_adsServiceInitialized);
        m_adService!.AddPlacement(CrossPromoPlacement, ShowCrossPromo);
    }

    private bool ShowCrossPromo(string placement, string contentType, byte[] content)
    {
        // The network may bring it late, when the player is out in a battle.
        if (contentType is not ("image/png" or "image/jpg") || m_crossPromoPopup == null || !Account.Current.IsInHarbour)
            return false;
        var popup = m_crossPromoPopup.Copy().Require<CrossPromoPopup>();
        // The copy exists before its bytes are checked, so it must be destroyed if they are no
        // picture. The impression is tracked only after this, for a popup that has its picture.
        if (!popup.Prepare(content, () => m_adService!.HandleClick(CrossPromoPlacement)))
        {
            popup.Object.Destroy();
            return false;
        }
        m_adService!.TrackEvent(CrossPromoPlacement, Orvex.Ads.EventType.Impression, null);
        return true;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        m_adService?.Dispose();
    }
}
