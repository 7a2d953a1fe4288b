/*
 * Draws the dive from the state that TreasureDiveController holds, and turns the player's clicks
 * into requests to the server. OnEnable subscribes to the controller's two events, lets Prepare
 * redraw the whole screen and then plays a result that is still waiting. A click sets m_isBusy and
 * sends a request; a result then starts Reveal or Fail, while a state leads to ContinueDive after
 * a payment or video, or else to Prepare. Prepare is also what clears the flags that block input,
 * so a path that sets them has to end there or in Leave.
 */
using System.Collections;
using System.Globalization;
using Zorth.Client.Adverts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Shops;

/// <summary>
/// The treasure dive's screen. Each level has a row of chests, of which the player opens one: one contains a mine, the others rewards. Shows the state
/// that the server last sent, and the contents of the last chest.
/// </summary>
public sealed partial class TreasureDive : Behaviour, IPointerPress, IPointerRelease
{
    private const string KeyTreasureDiveTime = "treasuredive.ad.watch.sec";

    /// <summary>Up to this price in pearls the player can watch a video instead.</summary>
    private const int MaxPriceForVideo = 99;

    /// <summary>The number of chests in a level. With fewer the mine is already gone.</summary>
    private const int FullRow = 5;

    private static readonly Colour s_deep = Colour.Parse("#4C6E9E"), s_rich = Colour.Parse("#FFF6DC");

    /// <summary>
    /// Prepare shows either this view or m_reEntryView and hides m_finalRewardsView, which replaces
    /// this one when ClaimButtonClicked runs.
    /// </summary>
    [Bound] private SceneObject m_activeView = null!;
    [Bound] private SceneObject m_reEntryView = null!;
    [Bound] private SceneObject m_finalRewardsView = null!;
    [Bound] private Graphic m_backgroundImage = null!;
    [Bound] private SceneObject m_wait = null!;
    [Bound] private CountdownTimer m_reEntryTimer = null!;
    [Bound] private PriceLabel m_reEntryPrice = null!;
    [Bound] private SceneObject m_freeVipEntryText = null!;
    [Bound] private ScrollView m_rewardsScroll = null!;
    [Bound] private SceneObject m_rewardsContainer = null!;
    [Bound] private SceneObject m_nothing = null!;
    [Bound] private SceneObject m_finalRewardsContainer = null!;
    [Bound] private SceneObject m_rewardTemplate = null!;
    [Bound] private SceneObject m_lootTable = null!;
    [Bound] private SceneObject m_lootTableContainer = null!;
    [Bound] private SceneObject m_lootLevelRowTemplate = null!;
    [Bound] private SceneObject m_row = null!;
    [Bound] private SceneObject m_chestTemplate = null!;
    [Bound] private SceneObject m_failure = null!;
    [Bound] private Transform m_failMine = null!;
    [Bound] private Graphic m_dimming = null!;
    [Bound] private TextLocalizer m_question = null!;
    [Bound] private SceneObject m_bottom = null!;
    [Bound] private SceneObject m_claimButton = null!;
    [Bound] private SceneObject m_giveUpButton = null!;
    [Bound] private SceneObject m_watchTreasureAdButton = null!;
    [Bound] private SceneObject m_reviveButton = null!;
    [Bound] private PriceLabel m_revivePrice = null!;
    /// <summary>
    /// A chest's position in this list equals its Index, and TreasureDiveController.Opened is used
    /// as an index into it.
    /// </summary>
    private readonly List<DiveChest> m_chests = [];
    /// <summary>
    /// The level drawn last, or null after opening, so that ShowDepth then draws the level without
    /// an animation.
    /// </summary>
    private uint? m_oldLevel;

    /// <summary>Whether the player has started the dive.</summary>
    private bool m_isChestViewActive;

    /// <summary>Whether the server's reply is awaited or an animation is playing, so that the player can't choose.</summary>
    private bool m_isBusy;
    /// <summary>
    /// Set when a result starts to play and cleared by Prepare. Unlike m_isBusy it stays false
    /// while only a reply is awaited, so that a state sent instead of a result is still drawn.
    /// </summary>
    private bool m_isMoving;
    /// <summary>
    /// Set by WaitForState; the next state clears it and goes to ContinueDive instead of Prepare.
    /// </summary>
    private bool m_waitingForTOFState;

    /// <summary>
    /// Only switches the object on; OnEnable does the rest.
    /// </summary>
    [Door("dive")]
    private static void Open() => Scenes.FindOne<TreasureDive>(true)?.Object.Active = true;

    /// <summary>
    /// Relies on the check in OnEnable, which leaves the screen while there is no state.
    /// </summary>
    private static TOFState State => TreasureDiveController.TOFState!;

    private static ShopBackButton? ShopsWayBack => Scenes.FindOne<IAPShopDialog>(true)?.GetInChildren<ShopBackButton>(true);

    protected override void OnEnable()
    {
        if (TreasureDiveController.TOFState == null)
        {
            StartRoutine(LeaveSoon());
            return;
        }
        // The handlers read flags that are reset below, and m_isChestViewActive isn't among them:
        // it outlasts closing the screen, so a VIP dive that was started reopens at its chests.
        this.Listen(TreasureDiveController.OnTOFState, OnTOFState);
        this.Listen(TreasureDiveController.OnTOFResult, _ => OnTOFResult());
        (m_waitingForTOFState, m_isMoving, m_oldLevel) = (false, false, null);
        // If the player buys pearls in the shop, its back button returns to the dive.
        ShopsWayBack?.PreviousView = Object;
        // ShowLoot creates rows only if the container is empty, so without this the rows of an
        // earlier dive would stay.
        m_lootTableContainer.DestroyChildren();
        // Must come before OnTOFResult: Prepare clears m_isBusy and m_isMoving, which a waiting
        // result sets again for its animation.
        Prepare();
        OnTOFResult();
    }

    /// <summary>
    /// Waits a frame, so that the object isn't switched off while OnEnable is still running because
    /// it was switched on.
    /// </summary>
    private IEnumerator LeaveSoon()
    {
        yield return null;
        Object.Active = false;
    }

    /// <summary>Returns to the harbour. The player can go on with the dive later.</summary>
    public void ResetShipButtonAndExit()
    {
        ShopsWayBack?.PreviousView = null;
        Object.Active = false;
    }

    /// <summary>
    /// While a result is playing, the new state isn't drawn, as Prepare would replace the chests
    /// under the animation. The controller has stored it already, so the next Prepare uses it.
    /// </summary>
    private void OnTOFState(TOFState state)
    {
        if (m_waitingForTOFState)
        {
            m_waitingForTOFState = false;
            StartRoutine(ContinueDive(state));
        }
        else if (!m_isMoving)
        {
            // The server also sends the state if it has refused a request.
            Prepare();
        }
    }

    /// <summary>
    /// Takes the result from the controller rather than from the event, so that one which arrived
    /// while the screen was closed is played on opening, and played only once.
    /// </summary>
    private void OnTOFResult()
    {
        if (TreasureDiveController.TakeResult() is not { } result)
            return;
        WaitForSecondsResultsScreen.timeScale = 1;
        // Claiming ends the dive, so this result has no chest to show.
        if (result.claimed)
        {
            Leave();
            return;
        }
        // m_isBusy is usually set by the click already, but not for a result that OnEnable picks
        // up after Prepare.
        m_isBusy = m_isMoving = true;
        // For a mine the controller has already changed the state through PredictMine before this
        // event, so Fail starts with failed set and one chest fewer.
        StartRoutine(result.success ? Reveal(result) : Fail());
    }

    /// <summary>Closes the screen after the end of the dive.</summary>
    private void Leave()
    {
        // Makes the next VIP dive begin with the entry view again.
        m_isChestViewActive = false;
        DialogManager.Instance?.PopAllDialogs();
        ResetShipButtonAndExit();
    }

    /// <summary>Shows the current state of the dive.</summary>
    private void Prepare()
    {
        var state = State;
        (m_isBusy, m_isMoving, WaitForSecondsResultsScreen.timeScale) = (false, false, 1);
        m_finalRewardsView.Active = false;
        var mustWait = state.next_available > 0;
        // The entry view appears while the next dive isn't available, or for a VIP dive that the
        // player hasn't started. With next_available 0 and for_vip false, the chests appear at
        // once.
        var isEntry = mustWait || !m_isChestViewActive && state.for_vip;
        m_reEntryView.Active = isEntry;
        m_activeView.Active = !isEntry;
        if (isEntry)
        {
            ShowEntry(mustWait, state);
            return;
        }
        ShowLoot(state);
        ShowDepth(state);
        ShowChests(state);
        ShowCatch(m_rewardsContainer);
        m_dimming.Colour = m_dimming.Colour with { A = state.failed ? 0.6f : 0 };
        m_failure.Active = state.failed;
        (m_failMine.LocalPosition, m_failMine.LocalScale) = (Vector3.Zero, Vector3.One);
        m_question.Object.Active = !state.failed && state.slot_count > 0;
        // With 5 chests left the usual question is shown, with 4 the text that there is no mine.
        m_question.TextID = state.slot_count < FullRow ? "MI_DIVE_NO_MINE" : "MI_TREASURE_DIVE";
        m_bottom.Active = !state.failed && state.slot_count == 0;
        // On level 1 there is nothing to claim yet, so the button needs level 2 or deeper and no
        // mine.
        m_claimButton.Active = state is { level: > 1, failed: false };
        ShowChoices(state.failed);
    }

    private void ShowEntry(bool mustWait, TOFState state)
    {
        m_backgroundImage.Colour = Colour.White;
        m_dimming.Colour = m_dimming.Colour with { A = 0 };
        m_wait.Active = mustWait;
        m_freeVipEntryText.Active = !mustWait;
        // Without a wait the price is 0, which the label shows as free; ReEntryButtonClicked then
        // asks for no payment.
        m_reEntryPrice.Prepare(mustWait ? TreasureDiveController.Price : new Price(Data.ResourceType.Type.HC, 0), overrideColor: true, showZeroAsFree: true);
        if (mustWait)
            m_reEntryTimer.TargetFrame = (uint)state.next_available;
    }

    /// <summary>Shows the buttons after a mine: give up, or go on for pearls or a video.</summary>
    private void ShowChoices(bool areShown)
    {
        // A price of 99 offers the video, 100 the payment. At 0 the revive button appears, showing
        // that it is free, since nobody needs a video for that. The two buttons exclude each
        // other.
        var isForVideo = Ads.IsTreasureDiveAdAvailable && TreasureDiveController.Price.Value is > 0 and <= MaxPriceForVideo;
        m_giveUpButton.Active = areShown;
        m_watchTreasureAdButton.Active = areShown && isForVideo;
        m_reviveButton.Active = areShown && !isForVideo;
        m_revivePrice.Prepare(TreasureDiveController.Price, overrideColor: true, showZeroAsFree: true);
    }

    private void ShowLoot(TOFState state)
    {
        m_lootTable.Active = state.loot_levels.Count > 0;
        // The rows are built once per opening, the deepest level first. Later calls only update
        // their highlight and opacity for the current level.
        if (m_lootTableContainer.Children.Count == 0)
        {
            foreach (var rich in state.loot_levels.OrderByDescending(rich => rich.level))
            {
                var row = m_lootLevelRowTemplate.Copy(m_lootTableContainer);
                row.Active = true;
                row.Require<TreasureDiveLootLevelRow>().Prepare(rich.level, rich.rarities);
            }
        }
        foreach (var row in m_lootTableContainer.GetAllInChildren<TreasureDiveLootLevelRow>())
            row.ShowAt(state.level);
    }

    private static bool IsRich(TOFState state) => state.loot_levels.Exists(rich => rich.level == state.level);

    /// <summary>The water's colour, which is darker on deeper levels.</summary>
    internal static Colour WaterAt(TOFState state)
    {
        // Runs from 0 on level 1 to 1 on the deepest: with max_level 11, level 6 gives 5 / 10 =
        // 0.5. The check avoids dividing by zero if there is just one level.
        var depth = state.max_level > 1 ? Math.Clamp((state.level - 1f) / (state.max_level - 1f), 0, 1) : 0;
        // A level in the loot table gets the light colour, whatever its depth.
        return IsRich(state) ? s_rich : Colour.Mix(Colour.White, s_deep, depth);
    }

    private void ShowDepth(TOFState state)
    {
        // Going from level 3 to 4 is animated. The first drawing after opening, an unchanged level
        // and a new dive on level 1 are drawn directly.
        if (m_oldLevel is { } before && before != state.level && state.level > 1)
        {
            StartRoutine(AnimateLevelGauge(state));
        }
        else
        {
            m_backgroundImage.Colour = WaterAt(state);
            GenerateLevelNumbers(state);
        }
        m_oldLevel = state.level;
    }

    private void ShowChests(TOFState state)
    {
        // After a mine its chest leaves a gap.
        var count = (int)state.slot_count + (state.failed ? 1 : 0);
        // After a mine in a row of 5, slot_count is 4 and count is 5 again, so PrepareRow keeps
        // the existing chests and their indices still match Opened.
        PrepareRow(count);
        foreach (var chest in m_chests)
            chest.ShowClosed(IsRich(state), state.failed);
        m_road.DestroyChildren();
        // The chest is scaled to nothing instead of removed, which keeps the others in place. The
        // range check covers Opened being -1 or belonging to a longer row.
        if (state.failed && TreasureDiveController.Opened is var hit && hit >= 0 && hit < count)
            m_chests[hit].Body.LocalScale = Vector3.Zero;
        // Has to follow PrepareRow, which lets the chests take pointers again.
        if (state.failed)
            m_chests.ForEach(chest => chest.Require<ControlGroup>().TakesPointers = false);
    }

    private void PrepareRow(int count)
    {
        // Rebuilds the whole row when the number differs, so that the indices run from 0 without a
        // gap.
        if (m_chests.Count != count)
        {
            m_row.DestroyChildren();
            m_chests.Clear();
            for (var i = 0; i < count; i++)
            {
                var chest = m_chestTemplate.Copy(m_row).Require<DiveChest>();
                (chest.Object.Active, chest.Index) = (true, i);
                m_chests.Add(chest);
            }
        }
        // Also needed for reused chests, which ShowChests disables after a mine.
        m_chests.ForEach(chest => chest.Require<ControlGroup>().TakesPointers = true);
    }

    /// <summary>
    /// Creates one entry per kind, since the controller has already added up equal finds. Serves
    /// both the list during the dive and the overview at the end.
    /// </summary>
    private List<TreasureDiveItemReward> ShowCatch(SceneObject container)
    {
        container.DestroyImmediateChildren();
        m_nothing.Active = TreasureDiveController.Catch.Count == 0;
        var entries = new List<TreasureDiveItemReward>();
        foreach (var found in TreasureDiveController.Catch)
        {
            var entry = m_rewardTemplate.Copy(container).Require<TreasureDiveItemReward>();
            entry.Object.Active = true;
            entry.Prepare(found);
            entries.Add(entry);
        }
        return entries;
    }

    /// <summary>
    /// Blocks further choices until Prepare runs again, either after the animation or because the
    /// server answered with a state only.
    /// </summary>
    public void ChestButtonClicked(int chestIndex)
    {
        if (m_isBusy || State.failed)
            return;
        m_isBusy = true;
        m_isChestViewActive = true;
        m_claimButton.Active = false;
        // The controller remembers the index, and uses it to pick the reward from the result.
        TreasureDiveController.Open(chestIndex);
    }

    /// <summary>Shows all rewards before the player claims them.</summary>
    public void ClaimButtonClicked()
    {
        if (m_isBusy)
            return;
        // Sends nothing yet: the claim goes out with FinalClaimButtonClicked, and a Prepare before
        // that returns to the chests.
        ShowCatch(m_finalRewardsContainer).ForEach(found => found.Shine());
        m_activeView.Active = false;
        m_finalRewardsView.Active = true;
    }

    public void FinalClaimButtonClicked()
    {
        // Uses the entries that ClaimButtonClicked created. The screen stays open until the result
        // with claimed set arrives and OnTOFResult calls Leave.
        m_finalRewardsContainer.GetAllInChildren<TreasureDiveItemReward>().ForEach(found => found.Fly());
        TreasureDiveController.Claim();
    }

    public void GiveUpButtonClicked()
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_GIVE_UP");
        dialog.SetText("MI_GIVE_UP_WARNING");
        dialog.SetButtonText("MB_GIVE_UP");
        dialog.SetOk(() =>
        {
            dialog.Pop();
            TreasureDiveController.GiveUp();
            // Leaves without waiting for a reply.
            Leave();
        });
        dialog.Show();
    }

    /// <summary>
    /// Calls pay at once, or only after the player confirms if the payment rules apply. The text
    /// serves as both title and button, and the price is taken from the label that was clicked.
    /// </summary>
    private void AskIfNeeded(string textId, PriceLabel price, Action pay)
    {
        if (!PaymentServices.IsPaymentServicesActApplicable)
        {
            pay();
            return;
        }
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle(textId);
        dialog.SetText("MI_ARE_YOU_SURE");
        dialog.SetButtonText(textId);
        dialog.Price?.Prepare(price);
        dialog.ShowPrice(true);
        dialog.SetOk(() =>
        {
            dialog.Close();
            pay();
        });
        dialog.Show();
    }

    /// <summary>
    /// Must run before the request is sent, or a quick reply would be drawn by Prepare instead of
    /// continuing the dive.
    /// </summary>
    private void WaitForState()
    {
        (m_waitingForTOFState, m_isBusy, m_isChestViewActive) = (true, true, true);
        ShowChoices(false);
    }

    public void ReviveButtonClicked()
    {
        if (!m_isBusy)
            AskIfNeeded("MB_PLAY_ON", m_revivePrice, () => TreasureDiveController.PayAndDive(WaitForState));
    }

    public void WatchTreasureAdButton()
    {
        // Stores the local time of the click in whole seconds since DateTime.MinValue, so one day
        // later is 86400 more. It is written before the video starts, whatever its outcome.
        ZorthPrefs.SetString(KeyTreasureDiveTime, ((long)(GameTime.LocalNow.DateTime - DateTime.MinValue).TotalSeconds).ToString(CultureInfo.InvariantCulture));
        m_watchTreasureAdButton.Active = false;
        Ads.Instance?.WatchTreasureAd(result =>
        {
            // Any other outcome sends no request and leaves the flags as they are.
            if (result is not (Orvex.Ads.RewardResult.RewardCompleted or Orvex.Ads.RewardResult.RewardConfirmed))
                return;
            WaitForState();
            TreasureDiveController.DiveForVideo();
        }, null);
        Log.Info("Treasure ad shown");
    }

    /// <summary>Starts the dive, or buys another one if the next free dive isn't available yet.</summary>
    public void ReEntryButtonClicked()
    {
        // A free dive needs no request: setting the flag makes Prepare choose the chests instead
        // of the entry view.
        if (State.next_available < 1)
        {
            m_isChestViewActive = true;
            Prepare();
            return;
        }
        if (!m_isBusy)
            AskIfNeeded("MB_DIVE_IN", m_reEntryPrice, () => TreasureDiveController.PayAndDive(WaitForState));
    }
}
