/*
 * Shows one of two raffles as a ring of prizes and plays the draw. Prepare builds the ring and
 * passes the raffle to Use, which makes it current. Draw pays, starts AnimateRaffle and sends the
 * request; the reply sets m_raffleStopIndex, for which the routine watches while the light runs.
 * New raffle data that comes during a draw is noted in m_isStateNew and applied by EndSpin.
 * Entries, slots and the server's slot number share one index, so their order must stay the same.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Social.Guilds;

/// <summary>The page with the guild's raffle: a light runs from prize to prize and stops at the one that the server names. After enough draws there is a free one in the bonus raffle.</summary>
public sealed class GuildRaffle : ViewGuildTab
{
    /// <summary>In seconds: the light's shortest and additional longest stay at a prize, and the time for which the won one blinks.</summary>
    private const float Step = 0.045f, Slowest = 0.35f, Blink = 0.075f;

    /// <summary>The radius of the circle on which the prizes are placed.</summary>
    private const float Radius = 500;

    /// <summary>Seconds after which the light stops if the server hasn't replied.</summary>
    private const float Timeout = 10;

    [Bound] private SceneObject m_raffleEntryPrefab = null!;
    [Bound] private SceneObject m_raffleEntryLayout = null!;
    [Bound] private SceneObject m_wheel = null!;
    [Bound] private SceneObject m_golden = null!;
    [Bound] private PriceLabel m_drawButtonPriceLabel = null!;
    [Bound] private Gauge m_bonusRoundProgress = null!;
    [Bound] private Label m_bonusRoundCount = null!;
    [Bound] private ControlGroup m_drawButton = null!;
    [Bound] private SceneObject m_drawButtonNotification = null!;
    [Bound] private CountdownTimer m_expirationTime = null!;
    [Bound] private ControlGroup m_bonusPrizesButton = null!;
    [Bound] private TextLocalizer m_freeBonusRoundInfo = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    private readonly List<GuildRaffleEntry> m_raffleEntries = [];
    private RaffleState.Raffle? m_raffle;
    private RaffleBoardRow? m_primaryRaffle, m_secondaryRaffle, m_currentRaffle;
    /// <summary>
    /// -1 while the server's reply is outstanding.
    /// </summary>
    private int m_raffleStopIndex = -1;
    private bool m_isSpinning, m_isStateNew;
    private Reward? m_prize;

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(ZorthResources.OnChanged, _ => OnResourcesChanged());
        this.Listen(RaffleController.OnRaffleChanged, () =>
        {
            // Not during a draw: the light would stop at another prize than the won one.
            m_isStateNew = m_isSpinning;
            if (!m_isSpinning)
                Prepare();
        });
        this.Listen(RaffleController.OnRaffleResult, result =>
        {
            // A slot without an entry is refused. The index then stays -1, and the draw ends
            // through the timeout rather than with an index out of range.
            if (result.slot < m_raffleEntries.Count)
                m_raffleStopIndex = (int)result.slot;
            else
                Log.Error($"The raffle stopped at {result.slot}, where no prize lies");
        });
        GuildUI.ClearRaffleNotification();
        Prepare();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        // A draw cut short by closing the page may not get to EndSpin. BlockNotifications belongs
        // to the account and would otherwise stay set beyond this page.
        m_isSpinning = Account.Current.BlockNotifications = false;
    }

    /// <summary>
    /// False as long as the second raffle's row is unknown, so Prepare has to set m_secondaryRaffle
    /// before it chooses a board.
    /// </summary>
    private bool HasBonus => m_secondaryRaffle is { } golden && ZorthResources.Get(golden.UseCurrency) >= golden.UsePrice;

    private void Prepare()
    {
        m_isStateNew = false;
        // Exactly two raffles are expected: the ordinary one first, the bonus raffle second.
        var isKnown = RaffleController.Raffle is { raffles.Count: 2 };
        m_loadingSpinner.Active = !isKnown;
        if (!isKnown)
        {
            m_freeBonusRoundInfo.SetTextAndArguments("MI_RAFFLE_BONUS_IN", "?");
            (m_bonusRoundProgress.Value, m_bonusRoundCount.Text) = (0, "0 / ?");
            EnableDraw(false);
            UIUtils.SetInteractable(m_bonusPrizesButton, false);
            return;
        }
        var boards = RaffleController.Raffle!.raffles;
        (m_primaryRaffle, m_secondaryRaffle) = (RaffleController.RowOf(boards[0]), RaffleController.RowOf(boards[1]));
        var board = boards[HasBonus ? 1 : 0];
        m_raffleEntryLayout.DestroyChildren();
        m_raffleEntries.Clear();
        for (var i = 0; i < board.slots.Count; i++)
        {
            var entry = m_raffleEntryPrefab.Copy(m_raffleEntryLayout).Require<GuildRaffleEntry>();
            entry.Object.Active = true;
            // Sine is x and cosine is y, so entry 0 lies at (0, 500) and, with eight prizes, entry
            // 2 at (500, 0).
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / board.slots.Count);
            entry.Object.Rect.AnchoredPosition = Radius * new Vector2(sin, cos);
            entry.Prepare(board.slots[i], HasBonus);
            m_raffleEntries.Add(entry);
        }
        Use(board);
    }

    /// <summary>Makes a raffle the one that the next draw uses.</summary>
    private void Use(RaffleState.Raffle board)
    {
        m_raffle = board;
        m_currentRaffle = RaffleController.RowOf(board);
        m_expirationTime.TargetFrame = board.reset_time;
        // Also serves as the record of which raffle is on show: AnimateRaffle compares it with
        // HasBonus to see whether to switch.
        m_golden.Active = m_currentRaffle == m_secondaryRaffle;
        UIUtils.SetInteractable(m_bonusPrizesButton, !m_golden.Active);
        // Has to come last, since it reads m_currentRaffle and m_golden.
        OnResourcesChanged();
    }

    /// <summary>
    /// A currency with a conversion ratio above 0 allows a draw even if the balance is too low.
    /// Others need the full price in hand.
    /// </summary>
    private bool CanDraw => m_currentRaffle is { } row && !m_isSpinning
        && (StaticData.Resources.Single(resource => resource.ResourceID == row.UseCurrency).ConversionRatio > 0 || ZorthResources.Get(row.UseCurrency) >= row.UsePrice);

    private void OnResourcesChanged()
    {
        if (m_currentRaffle is not { } row || m_secondaryRaffle is not { } golden)
            return;
        // The bonus raffle's price is shown as free, though Draw still spends UsePrice of its own
        // currency.
        if (row.UseCurrency == ResourceType.Type.SC_GUILD_BONUS)
            m_drawButtonPriceLabel.Prepare(0, ResourceType.Type.SC_ITEM, overrideColor: true, showZeroAsFree: true);
        else
            m_drawButtonPriceLabel.Prepare(row.UsePrice, row.UseCurrency, overrideColor: true, showZeroAsFree: true);
        // Capped at the price, so the gauge never passes its end. With a price of 10, a balance of
        // 4 gives 0.4 and 6 left, 9 gives the text for the next draw, and 12 counts as 10 with 0
        // left.
        var have = Math.Min(ZorthResources.Get(golden.UseCurrency), golden.UsePrice);
        m_bonusRoundProgress.Value = have / (float)golden.UsePrice;
        m_bonusRoundCount.Text = $"{have} / {golden.UsePrice}";
        var left = golden.UsePrice - have;
        m_freeBonusRoundInfo.SetTextAndArguments(m_golden.Active ? "MI_RAFFLE_BONUS_NOW" : left == 1 ? "MI_RAFFLE_BONUS_NEXT" : "MI_RAFFLE_BONUS_IN", left);
        // Paying for a draw changes the balance and leads here. The button must not come back
        // while the light runs; EndSpin enables it later.
        if (!Account.Current.BlockNotifications)
            EnableDraw(CanDraw);
    }

    private void EnableDraw(bool can)
    {
        UIUtils.SetInteractable(m_drawButton, can);
        m_drawButtonNotification.Active = can;
    }

    public void ShowBonusRoundInfo()
    {
        if (RaffleController.Raffle is { raffles: [_, var golden] })
            BonusRaffleDialog.Create(golden, true).Show();
    }

    public void Draw()
    {
        if (m_isSpinning || m_currentRaffle is not { } row || m_raffle is not { } raffle || InventoryController.Instance is not { } inventory)
            return;
        // Nothing is animated or requested until the inventory check and the payment have both
        // called back.
        inventory.OutOfInventoryCheck(1, () => ZorthResources.Spend(() =>
        {
            EnableDraw(false);
            // Started before the request, because the routine resets m_raffleStopIndex and would
            // wipe out a reply taken earlier. The prizes are collected now, so later changes to
            // the slots don't alter what is shown as won.
            StartRoutine(AnimateRaffle([.. raffle.slots.Select(GuildRaffleEntry.RewardOf)]));
            RaffleController.UseRaffle(raffle.raffle_id);
        }, null, new Price(row.UseCurrency, row.UsePrice)), null);
    }

    private IEnumerator AnimateRaffle(Reward?[] prizes)
    {
        // An index of -1 makes the first move land on entry 0. A negative left means that the stop
        // isn't known yet; later it counts the moves still to go, out of all.
        var (index, left, all, waited) = (-1, -1, -1, 0f);
        m_raffleStopIndex = -1;
        m_isSpinning = Account.Current.BlockNotifications = true;
        m_raffleEntries.ForEach(entry => entry.EnableHighlight(false));
        while (left != 0)
        {
            if (index >= 0)
                m_raffleEntries[index].EnableHighlight(false);
            index = (index + 1) % m_raffleEntries.Count;
            m_raffleEntries[index].EnableHighlight(true);
            // Turning (0, Radius) by this negative angle gives just the place that Prepare
            // computed for the entry, so wheel and light agree.
            m_wheel.Transform.LocalRotation = System.Numerics.Quaternion.CreateFromAxisAngle(System.Numerics.Vector3.UnitZ, -index * MathF.Tau / m_raffleEntries.Count);
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.RaffleMoveEvent);
            // Constant until the stop is known, then slower towards the end. The fourth power
            // keeps most of the way quick: halfway the stay is 0.35 / 16 + 0.045, about 0.067
            // seconds, and near the end it approaches 0.395.
            var wait = left < 0 ? Step : Slowest * MathF.Pow(1 - left / (float)all, 4) + Step;
            yield return Wait.Seconds(wait);
            waited += wait;
            // The two extra rounds leave room to slow down wherever the light is. With 8 prizes,
            // the light at 5 and the stop at 2, 2 + 16 - 5 = 13 moves remain, and (5 + 13) % 8 =
            // 2. A reply is tested before the timeout, so it wins if both are due.
            if (left < 0 && m_raffleStopIndex >= 0)
                left = all = m_raffleStopIndex + 2 * m_raffleEntries.Count - index;
            else if (left < 0 && waited > Timeout)
                break;
            else if (left > 0)
                left--;
        }
        if (m_raffleStopIndex < 0)
        {
            m_raffleEntries[index].EnableHighlight(false);
            EndSpin();
            yield break;
        }
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.RaffleStopEvent);
        var won = m_raffleEntries[m_raffleStopIndex];
        for (var i = 0; i < 8; i++)
        {
            // Lit at 1, 3 and 5: three flashes in eight steps. The last step is odd too, so it is
            // excluded to leave the entry dark.
            won.EnableHighlight(i % 2 == 1 && i < 7);
            yield return Wait.Seconds(Blink);
        }
        m_prize = prizes[m_raffleStopIndex];
        // Null for a prize that can't be shown. The dialog is then skipped, but the entry still
        // turns over.
        if (m_prize != null)
        {
            var dialog = RewardDialog.Create(won.RewardRoot, m_prize);
            dialog.Show();
            // Also ends if there is no DialogManager, so the routine can't hang here.
            yield return Wait.Until(() => DialogManager.Instance?.HasDialog(dialog.Object) != true);
        }
        won.Flip(m_raffle!.slots[m_raffleStopIndex]);
        yield return Wait.Seconds(0.5f);
        // Lets balance changes reach the button again, but m_isSpinning is still set, so CanDraw
        // stays false until EndSpin.
        Account.Current.BlockNotifications = false;
        // The draw has either completed the count for the bonus raffle or used it up, so the
        // entries turn over to the other one. If new data waits, EndSpin rebuilds the whole ring
        // and this is skipped.
        if (HasBonus != m_golden.Active && !m_isStateNew)
        {
            var board = RaffleController.Raffle!.raffles[HasBonus ? 1 : 0];
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.RaffleTurnEvent);
            // The raffles may differ in size, so no index may pass the end of either list.
            for (var i = 0; i < Math.Min(board.slots.Count, m_raffleEntries.Count); i++)
            {
                m_raffleEntries[i].Flip(board.slots[i], HasBonus);
                yield return Wait.Seconds(0.05f);
            }
            Use(board);
        }
        EndSpin();
    }

    private void EndSpin()
    {
        // Both flags must be cleared first, because the calls below use them to decide whether the
        // draw button comes back.
        m_isSpinning = Account.Current.BlockNotifications = false;
        if (m_isStateNew)
            Prepare();
        else
            OnResourcesChanged();
    }
}
