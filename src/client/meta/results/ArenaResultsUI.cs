/*
 * Drives the flow after a battle across two pages. OnEnable sets up shared state and OnStart
 * launches the ShowResults routine, while a static time scale for the results screen's waits lets
 * the skip methods hurry the counting. Buttons, clicks and keys then switch pages, start a reward
 * video whose outcome comes back through AdWatched and OnAdHidden, or end in Leave. Leaving may
 * pass through the rating routine before LeaveMatch saves the preferences and exits. m_skip
 * doubles as state: while it is hidden, WatchAd goes straight to the tables.
 */
using System.Collections;
using System.Text.RegularExpressions;
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Links;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using AdState = Orvex.Ads.State;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Meta.Results;

/// <summary>The screen at the end of a battle: first the rewards are counted up, then both teams' tables are shown.</summary>
public sealed partial class ArenaResultsUI : Behaviour, IPointerClick
{
    private const string NumberOfSurvivedWins = "NumberOfSurvivedWins";
    /// <summary>
    /// Preference key with three meanings: 0 means no final answer yet, 1 that the store page was
    /// opened, -1 that the player declined. Leave asks for a rating only at 0.
    /// </summary>
    private const string AppRated = "AppRated";

    [Bound] private SceneObject m_topBarRewardPrefab = null!;
    [Bound] private SceneObject m_topBarRewardsRoot = null!;
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_matchEndReason = null!;
    [Bound] private Label m_scoreText = null!;
    [Bound] private SceneObject m_badgeVictory = null!;
    [Bound] private SceneObject m_badgeDefeat = null!;
    [Bound] private SceneObject m_summary = null!;
    [Bound] private SceneObject m_friendlyShips = null!;
    [Bound] private SceneObject m_enemyShips = null!;
    [Bound] private SceneObject m_friendlyShipIconPrefab = null!;
    [Bound] private SceneObject m_enemyShipIconPrefab = null!;
    [Bound] private LeagueIcon m_leagueIcon = null!;
    [Bound] private Label m_infamyChange = null!;
    [Bound] private TextLocalizer m_leagueBonus = null!;
    [Bound] private SceneObject m_leagueBonuses = null!;
    [Bound] private List<PriceLabel> m_resourceRewards = [];
    [Bound] private List<PriceLabel> m_resourceRewardsWithAd = [];
    [Bound] private ControlGroup m_rewards = null!;
    [Bound] private SceneObject m_rewardsWithAds = null!;
    [Bound] private TextLocalizer m_normalRewardsTitle = null!;
    [Bound] private SceneObject m_bonusRewardTitle = null!;
    [Bound] private SceneObject m_vipRewardTitle = null!;
    [Bound] private SceneObject m_vipUpsell = null!;
    [Bound] private Label m_xpGainText = null!;
    [Bound] private RectTransform m_xpBarBackground = null!;
    [Bound] private RectTransform m_xpBarCurrent = null!;
    [Bound] private RectTransform? m_xpBarTarget;
    [Bound] private Label m_xpText = null!;
    [Bound] private Label m_captainName = null!;
    [Bound] private CaptainIcon m_captainIcon = null!;
    [Bound] private Label m_captainLevelCurrent = null!;
    [Bound] private Label m_captainLevelNext = null!;
    [Bound] private SceneObject m_levelUpEffect = null!;
    [Bound] private SceneObject m_highlightMessagePrefab = null!;
    [Bound] private SceneObject m_highlights = null!;
    [Bound] private SceneObject m_page1 = null!;
    [Bound] private SceneObject m_page2 = null!;
    [Bound] private SceneObject m_footer = null!;
    [Bound] private SceneObject m_skip = null!;
    [Bound] private SceneObject m_adButton = null!;
    [Bound] private SceneObject? m_shareButton;
    [Bound] private SceneObject? m_shareReplayButton;
    [Bound] private SceneObject m_backButton = null!;
    [Bound] private SceneObject m_nextBattleButton = null!;

    /// <summary>A button that continues to the tables. Needed if there is no button for a video.</summary>
    [Bound] private SceneObject m_onwardButton = null!;
    [Bound] private SceneObject m_tutorialArrowSkip = null!;
    [Bound] private SceneObject m_tutorialArrowNext = null!;
    [Bound] private SceneObject m_tutorialArrowExit = null!;
    [Bound] private SceneObject? m_appRaterPopupPrefab;
    [Bound] private Picture m_background = null!;
    [Bound] private SceneObject m_teamResultsPrefab = null!;
    [Bound] private int m_numberOfWinsToRateApp = 2;
    /// <summary>
    /// Null until the tables have been built, so the tag, timestamp and replay handlers have to
    /// check it.
    /// </summary>
    private ArenaTeamResults? m_teamResults;
    private bool m_isTutorial;
    private bool m_showingAd;

    /// <summary>Whether the sounds for counting, stars and medals are off, because the player has skipped them.</summary>
    public bool NoCountingSfx { get; private set; }

    /// <summary>The result to show. If it isn't set, that of the battle just over.</summary>
    public ArenaResult? Result { get => field ?? ArenaController.Instance?.ArenaResult; set; }

    private static Data.ArenaRules? Rules => PlayedMap.ArenaRules;

    private static bool IsMatch(Match type) => Rules.MatchType() == type;

    /// <summary>Whether there are no rewards to count.</summary>
    private static bool HasNoRewards => PlayedMap.PlayerIsObserver || IsMatch(Match.CUSTOM);

    private static AudioSettings? Sounds => AudioSettings.Instance;

    protected override void OnCreate()
    {
        this.Listen(Ads.OnAdStateChanged, OnAdStateChanged);
        // These events are static and would keep calling a destroyed screen, so OnDestroy has to
        // remove both handlers again.
        ArenaController.OnTag += OnTag;
        ArenaController.OnTimestamp += OnTimestamp;
    }

    protected override void OnDestroy()
    {
        ArenaController.OnTag -= OnTag;
        ArenaController.OnTimestamp -= OnTimestamp;
    }

    protected override void OnUpdate()
    {
        ScreenKeys.ClickMain(this, Object);
        // Without a yellow button Enter leaves the battle, and without a back button Escape does.
        if (m_page2.Active && m_footer.ActiveInScene
            && (Input.WasPressed(Key.Enter) && ScreenKeys.MainButton(Object) == null && ScreenKeys.UseEnter(this, m_footer) || !m_backButton.Active && ScreenKeys.UseEscape(this)))
            Leave();
    }

    protected override void OnEnable()
    {
        this.TakeKeys();
        Account.Current.IsReadingResults = true;
        AtEnd(() => Account.Current.IsReadingResults = false);
        if (SimpleCamera.Instance.IsAlive() && SimpleCamera.Instance.Camera?.Object.GetOrAdd<GaussianBlur>() is { } blur)
        {
            blur.BlurredImage = m_background;
            blur.StartBlurring();
        }
        // The scale is static and may still be 100 from an earlier skip. It must be reset before
        // the branch below, because SkipAd raises it again for battles without rewards.
        WaitForSecondsResultsScreen.timeScale = 1;
        if (HasNoRewards)
        {
            SkipAd();
            // With the back button hidden, OnUpdate lets Escape leave the battle.
            m_backButton.Active = m_summary.Active = false;
            if (PlayedMap.PlayerIsObserver && Observing.Current.ObserveMatch is { } observe)
                StartRoutine(ObserveNext(observe));
        }
        if (PlayedMap.PlayerIsObserver)
            m_normalRewardsTitle.Object.Active = false;
        // Ranked and custom battles have their own titles and other types share the normal one.
        // For a spectator the object was just hidden, so the text set here doesn't show.
        m_normalRewardsTitle.TextID = IsMatch(Match.RANKED) ? "MI_BONUS_RANKED_REWARDS" : IsMatch(Match.CUSTOM) ? "MI_CUSTOM_NO_REWARDS" : "MI_NORMAL_REWARDS";
    }

    protected override void OnStart() => StartRoutine(ShowResults());

    /// <summary>
    /// A tag that comes while there are no tables is dropped here. ArenaTeamResults.Prepare reads
    /// the controller's current tag itself, so it isn't lost to tables prepared later.
    /// </summary>
    private void OnTag(string tag) => m_teamResults?.SetTag(tag);

    private void OnTimestamp(long? timestamp) => m_teamResults?.SetTimestamp(timestamp);

    /// <summary>
    /// Gives the spectator three seconds with the tables before the next match is requested.
    /// </summary>
    private static IEnumerator ObserveNext(ObserveMatch observe)
    {
        yield return Wait.Seconds(3);
        Observing.Current.Watch(observe);
        Log.Info("Finding next match...");
    }

    /// <summary>
    /// The bar's width is the background's width times currentXp / maxXp: with 1500 of 2000 XP and
    /// a background 400 wide it becomes 300. The text caps the first number at maxXp, so a count
    /// that runs past the level still reads as full.
    /// </summary>
    private void UpdateXp(float currentXp, float maxXp)
    {
        m_xpBarCurrent.SetInset(RectEdge.Left, 0, m_xpBarBackground.Width * currentXp / maxXp);
        m_xpText.Text = $"{StringUtils.ToStringWithThousandSeparators((int)MathF.Round(MathF.Min(currentXp, maxXp)))} / {StringUtils.ToStringWithThousandSeparators((int)MathF.Round(maxXp))}";
    }

    /// <summary>
    /// Lowering the text first lets the lower-case pattern match tags in any case, but the whole
    /// result is lower-case too: "&lt;Color=red&gt;Win&lt;/Color&gt;" becomes "win".
    /// </summary>
    public static string StripColorTagsRegex(string text) => ColourTags().Replace(text.ToLowerInvariant(), "");

    /// <summary>
    /// The lazy ".*?" ends at the first "&gt;", so the text between an opening and a closing tag
    /// survives.
    /// </summary>
    [GeneratedRegex("</?color.*?>")]
    private static partial Regex ColourTags();

    private void ShowPage(bool second) => (m_page1.Active, m_page2.Active) = (!second, second);

    /// <summary>Returns to the rewards.</summary>
    public void GotoPage1()
    {
        ShowPage(false);
        // GotoPage2 has hidden the skip and video buttons, so this one gives the player a way back
        // to the tables.
        m_onwardButton.Active = true;
    }

    /// <summary>A click beside the buttons skips the counting.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        // On the tables there is nothing left to skip, and a click there must not silence or hurry
        // anything.
        if (!m_page1.Active)
            return;
        NoCountingSfx = true;
        SkipToEnd();
    }

    /// <summary>
    /// SkipAd does the page switch. Hiding m_skip afterwards makes a later WatchAd return here
    /// instead of starting a video, and the active footer is what lets OnUpdate accept Enter and
    /// Escape.
    /// </summary>
    public void GotoPage2()
    {
        SkipAd();
        m_adButton.Active = m_skip.Active = false;
        m_footer.Active = true;
    }

    /// <summary>
    /// Touches no video: it silences the counting, hurries it and shows the tables. OnEnable also
    /// uses it when there are no rewards, which is why it leaves the buttons to GotoPage2.
    /// </summary>
    public void SkipAd()
    {
        NoCountingSfx = true;
        SkipToEnd();
        ShowPage(true);
    }

    /// <summary>
    /// Doesn't stop the running routine but raises the time scale from 1 to 100, so the remaining
    /// steps still run and leave their final values. The page stays the same.
    /// </summary>
    public void SkipToEnd()
    {
        WaitForSecondsResultsScreen.timeScale = 100;
        AudioPlayerWrapper.PostEvent(Sounds?.ResultsScoreCounterEvent, SoundAction.StopAll);
    }

    public void WatchAd()
    {
        Log.Info("WatchAd()");
        // Without a skip button or an ad service no video can start, so the button simply
        // continues to the tables.
        if (!m_skip.Active || Ads.Instance is not { } ads)
        {
            GotoPage2();
            return;
        }
        // The sound comes back in OnAdHidden, not in AdWatched, so both callbacks must be passed
        // on.
        Mute(true);
        // Hidden before the video starts, so that a second press can't request another one.
        m_skip.Active = m_adButton.Active = false;
        m_showingAd = true;
        ads.WatchVideoReward(AdWatched, OnAdHidden);
    }

    /// <summary>
    /// Does nothing if the audio settings don't exist.
    /// </summary>
    private static void Mute(bool muted)
    {
        Sounds?.MuteMusic(muted, false);
        Sounds?.MuteEffects(muted, false);
    }

    private void AdWatched(Orvex.Ads.RewardResult result)
    {
        // The flag belongs to the whole app, so it is cleared before the check below. If the
        // screen was destroyed during the video, returning first would leave it set.
        if (AppController.Instance is { } app)
        {
            app.IsAdShowing = false;
            Log.Info("ArenaResultsUI.AdWatched: AppController.IsAdShowing set to false (safety)");
        }
        if (!this.IsAlive())
            return;
        m_showingAd = false;
        var isWatched = result is Orvex.Ads.RewardResult.RewardCompleted or Orvex.Ads.RewardResult.RewardConfirmed;
        // After a failed or cancelled video both buttons return, so the player can try again or
        // skip. After a watched one they stay hidden.
        m_skip.Active = m_adButton.Active = !isWatched;
        if (isWatched)
        {
            Ads.ClaimBattleReward();
            // Dims the normal rewards once the bonus has been claimed.
            m_rewards.Opacity = 0.5f;
            m_footer.Active = true;
            if (m_isTutorial)
                (m_tutorialArrowNext.Active, m_tutorialArrowSkip.Active) = (true, false);
        }
        Analytics.Log("battle_end_reward_watched", new() { ["succeeded"] = isWatched.ToString() }, false);
    }

    /// <summary>
    /// Static, and so independent of whether the screen still exists: the sound must return even if
    /// it was closed during the video.
    /// </summary>
    private static void OnAdHidden()
    {
        Mute(false);
        if (AppController.Instance is { } app)
            app.IsAdShowing = false;
    }

    private void OnAdStateChanged(string placement, AdState state)
    {
        if (m_showingAd && placement == Ads.BattleRewardPlacement && state is AdState.Hidden or AdState.Failed)
            Log.Info("OnAdStateChanged to Failed while still watching ad, fallbacking to Success");
    }

    /// <summary>
    /// Both settings have defaults that apply if the configuration lacks them: the feature is off,
    /// and the minimum level is 0. With a minimum of 5, a captain of level 4 gets no offer and one
    /// of level 5 does.
    /// </summary>
    private static bool IsNextBattleOffered =>
        !PlayedMap.PlayerIsObserver && StaticData.GetConfigBoolOrDefault("NEXT_BATTLE_ENABLED", false)
        && Captain.Level >= StaticData.GetConfigUIntOrDefault("NEXT_BATTLE_MINIMUM_LEVEL", 0);

    public void Leave()
    {
        // Logged only where another ranked battle was on offer, so the event records a choice to
        // leave rather than to play on.
        if (IsNextBattleOffered && IsMatch(Match.RANKED))
            Analytics.Log("exit_to_bay_clicked", new() { ["source"] = "results" }, false);
        // With the default of 2, a player with two counted wins and no final answer is asked; with
        // one win, or a stored 1 or -1, the battle is left at once.
        if (StorePage.Exists && Preferences.GetInt(NumberOfSurvivedWins) >= m_numberOfWinsToRateApp && Preferences.GetInt(AppRated) == 0)
            StartRoutine(AskForRating());
        else
            LeaveMatch();
    }

    public static void LeaveMatch()
    {
        // Writes out what AskForRating may just have changed, before the battle's scene is left.
        Preferences.Save();
        PlayedMap.Exit();
    }

    /// <summary>Joins the queue for another battle of the same kind.</summary>
    public void NextBattleClicked()
    {
        Analytics.Log("next_battle_clicked", new() { ["source"] = "results" }, false);
        Doors.Open("queue");
    }

    private IEnumerator AskForRating()
    {
        // The platform's own prompt reports no answer here, so only the count of wins starts again
        // and AppRated stays as it is. This path also covers a missing popup, which couldn't be
        // shown.
        if (Orvex.Ratings.IsRatingsPromptSupported() || m_appRaterPopupPrefab == null)
        {
            Orvex.Ratings.RequestRatingsPrompt();
            Preferences.Set(NumberOfSurvivedWins, 0);
            LeaveMatch();
            yield break;
        }
        // The alert's buttons may be pressed on another thread.
        var answer = 0;
        m_appRaterPopupPrefab.Copy().Require<AlertBox>().ShowAlert(() => Interlocked.Exchange(ref answer, 1), () => Interlocked.Exchange(ref answer, 2), () => Interlocked.Exchange(ref answer, 3));
        int taken;
        // Reads and clears the answer in one atomic step, once a frame, so that the preferences
        // and the exit are handled in this routine and not on the button's thread.
        while ((taken = Interlocked.Exchange(ref answer, 0)) == 0)
            yield return null;
        switch (taken)
        {
            case 1:
                Preferences.Set(AppRated, 1);
                StorePage.Open();
                break;
            case 2:
                Preferences.Set(AppRated, -1);
                break;
            // The third button decides nothing: AppRated stays 0 and the count restarts, so the
            // question returns after enough further wins.
            default:
                Preferences.Set(NumberOfSurvivedWins, 0);
                break;
        }
        LeaveMatch();
    }

    public void ShareToSocialMedia()
    {
        if (Result != null)
            ShareResults.Share(null);
    }

    public void ShareReplay()
    {
        // The dialog needs both the tables and the map's ID, so without either the click has no
        // effect.
        if (m_teamResults != null && PlayedMap.MapData is { } map)
            ShareReplayDialog.Create(m_teamResults, map.ID).Show();
    }
}
