/*
 * Shows the training state that CrewController holds for one crew member, and passes the player's
 * clicks back to it. Prepare chooses the member and Refresh redraws the whole panel, while a
 * routine started in OnEnable calls UpdateDuration once a second for the numbers of a running
 * training. The button for a video has its own routine, and m_adWatchButton is the guard that
 * keeps a second one from starting, so it has to be null again once that routine has ended or been
 * stopped. Changes made through the controller come back as its OnChanged event, on which CrewUI
 * calls Refresh.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>Shows the selected crew member, with a button for the next training or the progress of the current one.</summary>
public sealed class CrewPanel : SingletonBehaviour<CrewPanel>
{
    private const int TimerUnitSize = 36;
    private const float UnitScale = 0.8f;
    private const float OffAlpha = 0.5f;
    /// <summary>In seconds: how long the button for a video is disabled after it has appeared, and after a video.</summary>
    private const float DelaySeconds = 0.2f, AfterVideoSeconds = 5;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private SceneObject m_captainXPGroup = null!;
    [Bound] private CaptainIcon m_captainIcon = null!;
    [Bound] private TextLocalizer m_captainXP = null!;
    [Bound] private TextLocalizer m_status = null!;
    [Bound] private SceneObject m_locked = null!;
    [Bound] private ControlGroup m_train = null!;
    [Bound] private SceneObject m_trainTimeGroup = null!;
    [Bound] private TextLocalizer m_trainTime = null!;
    [Bound] private PriceLabel m_trainPrice = null!;
    [Bound] private SceneObject m_maxLevel = null!;
    [Bound] private SceneObject m_hurry = null!;
    [Bound] private PriceLabel m_hurryPrice = null!;
    [Bound] private SceneObject m_vipBadge = null!;
    [Bound] private SceneObject m_progress = null!;
    [Bound] private Gauge m_bar = null!;
    [Bound] private Label m_time = null!;
    [Bound] private SceneObject m_quickTrain = null!;
    [Bound] private TalentQuickTrainUI m_quickTrainPanel = null!;
    [Bound] private ControlGroup m_adsWatchTimeSkip = null!;
    private CrewRow? m_row;
    /// <summary>
    /// As of the last Refresh, and null at the highest level. UpgradeClicked takes the price from
    /// here, so it charges what the button shows.
    /// </summary>
    private CrewLevelRow? m_nextLevel;
    private Routine? m_adWatchButton;

    protected override void OnEnable()
    {
        this.Listen(Account.Current.OnPremiumChanged, Refresh);
        this.Listen(Ads.OnAdStateChanged, OnAdStateChanged);
        // Refresh may have been called before, and started this routine.
        m_adWatchButton?.Stop();
        m_adWatchButton = null;
        // Hidden until the routine, which Refresh starts below, has decided whether to show it.
        // Without a chosen member it stays hidden until Prepare.
        m_adsWatchTimeSkip.Object.Active = false;
        StartRoutine(Count());
        if (m_row != null)
            Refresh();
    }

    /// <summary>Forgets the routine, which ends with the panel.</summary>
    protected override void OnDisable() => m_adWatchButton = null;

    private IEnumerator Count()
    {
        // The loop has no exit and relies on the routine ending with the panel; otherwise each
        // OnEnable would add one more. It waits first because Refresh has already drawn the
        // current values.
        while (true)
        {
            yield return Wait.Seconds(1);
            UpdateDuration();
        }
    }

    public void Prepare(CrewRow row)
    {
        m_row = row;
        // Closed on a change of member, so that an offer opened for one member doesn't stay on
        // screen for the next.
        m_quickTrainPanel.Object.Active = false;
        Refresh();
    }

    public void Refresh()
    {
        // Both are needed: NextLevel looks the member up in Crew, which is null until the server
        // has sent it. Returning is enough, because OnChanged leads here again when the crew
        // arrives.
        if (m_row is not { } row || CrewController.Crew == null)
            return;
        m_name.SetTextAndArguments(row.Name);
        m_description.SetTextAndArguments(row.Description);
        m_nextLevel = CrewController.NextLevel(row.ID);
        var isTraining = CrewController.IsTraining(row.ID);
        // Without a next level there is nothing to require, so this counts as met and the lock
        // stays hidden. If the next level requires captain level 5 and the captain has 4, the lock
        // appears, the XP group is hidden, and the training button stays visible but disabled.
        var isMet = m_nextLevel == null || Captain.Level >= m_nextLevel.CaptainRequirement;
        m_train.Object.Active = !isTraining && m_nextLevel != null;
        m_trainTimeGroup.Active = m_train.Object.Active;
        m_maxLevel.Active = m_nextLevel == null;
        // UpdateDuration reads m_progress.Active to see whether there is anything to draw, so this
        // has to be set before the call at the end.
        m_hurry.Active = m_progress.Active = isTraining;
        m_captainXPGroup.Active = isMet && m_nextLevel != null;
        m_locked.Active = !isMet;
        if (m_nextLevel is { } next)
        {
            m_captainIcon.Prepare(Captain.Badge);
            m_captainXP.SetArguments(next.XP);
            m_status.SetArguments(next.CaptainRequirement);
            UIUtils.SetInteractable(m_train, isMet);
            m_trainPrice.Prepare(next.Price, next.Currency, overrideColor: true, showZeroAsFree: true);
            // The units are drawn at 0.8 of the label's text size, cut to a whole number: 36 gives
            // 28.8 and thus 28.
            var unitSize = (int)(UnitScale * m_trainTime.Text.Size);
            m_trainTime.SetTextAndArguments("MB_TRAIN", new TrustedMarkup(() => StringUtils.DurationToString(CrewController.GetTrainingTime(next), unitSize, false)));
        }
        // Prepare and Refresh may also run while the panel is off, when no routine should start. A
        // routine already waiting is left alone, so frequent refreshes don't restart its delay.
        if (IsOn)
            m_adWatchButton ??= StartRoutine(UpdateAdWatchButtonState(false));
        var isQuickOffered = TalentQuickTrainUI.IsOffered;
        if (isQuickOffered)
            m_quickTrainPanel.Refresh(row);
        // CanQuickTrain without a number of steps tests the smallest purchase, so the button
        // disappears once fewer levels than that remain.
        m_quickTrain.Active = isQuickOffered && CrewController.CanQuickTrain(row.ID) && !isTraining;
        UpdateDuration();
    }

    public void UpdateDuration()
    {
        if (!m_progress.Active)
            return;
        m_bar.Value = CrewController.TrainingProgress;
        m_time.SetText(() => StringUtils.DurationToString(CrewController.TrainingTimeRemaining(), TimerUnitSize, true));
        m_vipBadge.Active = Account.Current.IsPremium();
        // The price is computed from the remaining time and the premium state, so it is renewed
        // together with the clock.
        m_hurryPrice.Prepare(CrewController.GetHurryPrice(), ResourceType.Type.HC, overrideColor: true, showZeroAsFree: true);
    }

    /// <summary>If another training is in progress, offers to end it and returns true: there can be only one at a time.</summary>
    private static bool OfferToFinish()
    {
        if (CrewController.CurrentlyTraining() is not { } member)
            return false;
        // Created without a handler, so its button calls HurryTraining directly. The member shown
        // is the one in training, who may differ from the one selected here.
        TalentHurryDialog.Create(CrewRow.Get(member.id)).Show();
        return true;
    }

    public void UpgradeClicked()
    {
        // StartTraining runs only as the callback of Spend, because it expects the price to be
        // subtracted already. At the highest level m_nextLevel is null and the click does nothing.
        if (!OfferToFinish() && m_row is { } row && m_nextLevel is { } next)
            ZorthResources.Spend(() => CrewController.StartTraining(row.ID), null, new Price(next.Currency, next.Price));
    }

    /// <summary>Ends the training for pearls. If the law on payment services applies, asks first.</summary>
    public void HurryClicked()
    {
        if (CrewController.CurrentlyTraining() is not { } member)
            return;
        if (!PaymentServices.IsPaymentServicesActApplicable)
        {
            CrewController.HurryTraining();
            return;
        }
        TalentHurryDialog.Create(CrewRow.Get(member.id), "MB_HURRY", "MI_ARE_YOU_SURE", "MB_HURRY", () =>
        {
            // CloseCurrent doesn't say which dialog it means, so it runs while this one is in
            // front, before HurryTraining can complete the training and show its popup.
            DialogManager.Instance?.CloseCurrent();
            CrewController.HurryTraining();
        }).Show();
    }

    public void QuickTrainClicked()
    {
        if (!OfferToFinish())
            m_quickTrainPanel.Object.Active = true;
    }

    /// <summary>
    /// Decides once whether the button is shown, keeps it disabled during the wait, and then asks
    /// again whether a video is available, since that may have changed meanwhile. The wait is 5
    /// seconds with isAfterAdWatch and 0.2 without.
    /// </summary>
    private IEnumerator UpdateAdWatchButtonState(bool isAfterAdWatch)
    {
        // The button is hidden if the platform has no videos at all.
        var isShown = Ads.HasCrewTrainingAds && m_row != null && CrewController.IsTraining(m_row.ID) && !Account.Current.IsPremium() && CrewController.GetHurryPrice() > 0;
        m_adsWatchTimeSkip.Object.Active = isShown;
        EnableVideo(false);
        yield return Wait.Seconds(isAfterAdWatch ? AfterVideoSeconds : DelaySeconds);
        EnableVideo(Ads.IsCrewTrainingAdAvailable);
        // Lets a later Refresh start the routine again. This comes after the wait, when the
        // assignment that started the routine has long been made and can't overwrite the null.
        m_adWatchButton = null;
    }

    private void EnableVideo(bool allow)
    {
        m_adsWatchTimeSkip.Interactable = allow;
        m_adsWatchTimeSkip.Opacity = allow ? 1 : OffAlpha;
    }

    public void OnSkipTimeForAdsCicked()
    {
        Log.Info("Player Wants to watch an ad to reduce training time");
        // Hidden at once, so that a second click can't request another video. The routine decides
        // afresh whether it returns.
        m_adsWatchTimeSkip.Object.Active = false;
        Ads.Instance?.ShowCrewTrainingAd(OnAdWatched, null);
    }

    public void OnAdWatched(Orvex.Ads.RewardResult result)
    {
        // True only if the video ended the training. With 150 seconds left, taking off 180 leaves
        // less than 1, so it ends; with 400 left, 220 remain and this stays false, as it does
        // without a reward.
        var done = false;
        if (result is Orvex.Ads.RewardResult.RewardCompleted or Orvex.Ads.RewardResult.RewardConfirmed)
            done = CrewController.ReduceTrainingTimeAfterAdWatch();
        else
            Log.Info($"Ad Watch NOT Completed {result}");
        if (IsOn)
            m_adWatchButton ??= StartRoutine(UpdateAdWatchButtonState(!done));
    }

    public void OnAdStateChanged(string placement, Orvex.Ads.State state)
    {
        Log.Info($"Ad Status Changed - Placement: {placement} | State: {state}");
        // Other placements report here too, and they must not enable this button.
        if (state != Orvex.Ads.State.Ready || placement != Ads.AdPlacementCrewTraining)
            return;
        EnableVideo(Ads.IsCrewTrainingAdAvailable);
        // Only now is it known that there are videos.
        if (!m_adsWatchTimeSkip.Object.Active && IsOn)
            m_adWatchButton ??= StartRoutine(UpdateAdWatchButtonState(false));
    }
}
