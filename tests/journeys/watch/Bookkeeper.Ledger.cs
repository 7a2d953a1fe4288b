/*
 * Keeps books on money and things: what the player was promised against what the server's state
 * really gained. OpenLedger notes the amounts, and a later CloseLedger turns the differences into
 * gains and checks prices and level pay on the way. CheckDebts lists all that can be fetched; what
 * has gone from the list since the last call is taken as fetched and becomes owed. IsPaid then
 * looks for matching gains, and what stays unpaid longer than Delivery fails.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Achievements;
using Zorth.Client.Meta.Calendars;
using Zorth.Client.Meta.Shops;
using Zorth.Data;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using State = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Journeys;

// What a price or a reward said against what was paid and what came.
public sealed partial class Bookkeeper
{
    /// <summary>Seconds in which what was claimed comes.</summary>
    private const double Delivery = 1.5;

    /// <summary>Something earned, as the player reads it, or paid out.</summary>
    private sealed record Due(string Name, IReadOnlyList<Price> Money, IReadOnlyList<uint> Things)
    {
        /// <summary>
        /// Set when the due moves from m_earned to m_owed, and the start of its time for delivery.
        /// </summary>
        public double Since;

        /// <summary>Those who did most get more than it says.</summary>
        public bool HasBonus;
    }

    /// <summary>
    /// Amounts at OpenLedger, in the order of s_money.
    /// </summary>
    private readonly int[] m_before = new int[s_money.Length];
    private readonly List<(double At, ResourceType.Type Type, int Amount)> m_gains = [];
    private readonly List<(double At, uint Type)> m_things = [];
    private readonly List<Due> m_owed = [];
    /// <summary>
    /// What could be fetched at the last call, by name. The name alone tells whether a due is still
    /// there, so it must stay the same from call to call and differ between dues.
    /// </summary>
    private Dictionary<string, Due> m_earned = [];
    private Client.Accounts.Account? m_session;
    /// <summary>
    /// The last thing's number and the paid level at OpenLedger; whatever is above them is new.
    /// </summary>
    private uint m_lastId, m_rank;

    private void OpenLedger()
    {
        var amounts = Held.Get<WalletState>().Amounts;
        for (var i = 0; i < s_money.Length; i++)
            m_before[i] = amounts.GetValueOrDefault(s_money[i]);
        (m_lastId, m_rank) = (Held.Get<InventoryState>().LastId, Held.Get<CaptainLevelState>().PaidLevel);
    }

    private void CloseLedger()
    {
        var amounts = Held.Get<WalletState>().Amounts;
        var rank = Held.Get<CaptainLevelState>().PaidLevel;
        for (var i = 0; i < s_money.Length; i++)
        {
            var (type, now) = (s_money[i], amounts.GetValueOrDefault(s_money[i]));
            // A new level pays by itself, without being fetched, so its pay is worked out here and
            // kept apart from the dues.
            var promised = rank > m_rank ? PayOfLevels(m_rank, rank, type) : 0;
            if (now == m_before[i] && promised == 0)
                continue;
            var shown = ZorthResources.Get(type);
            // The client has counted the price off already. What is left of a ship's pieces is taken with it, and paid out.
            var isSwapped = now == 0 && StaticData.Ships.Any(ship => PiecesBar.IsPaidInPieces(ship) && ship.BuyCurrency == type);
            // Before 100, the client shows 80 and the server has 70: the price was 20 and 30 were
            // taken. If the client hasn't counted anything off, no price is known and nothing is
            // said.
            if (now < m_before[i] && shown < m_before[i] && now < shown && IsAtHome && !m_books[0].IsUntold && !isSwapped)
                Fail($"The price was {m_before[i] - shown} {type}, and {m_before[i] - now} were taken.");
            // Counting from the lower amount finds a gain that a purchase hides: with 100 before,
            // 80 shown after the price and 95 now, 15 came in.
            var gain = now - Math.Min(m_before[i], shown);
            if (promised > 0 && gain < promised)
                Fail($"Level {rank} brings {promised} {type}, and {gain} came.");
            // Only what goes beyond the level's pay can settle a due: of 150 with 100 promised, 50
            // are noted.
            if (gain > promised)
                m_gains.Add((Now, type, gain - promised));
        }
        var cargo = Held.Get<InventoryState>();
        // Numbers of things only need comparing when the last one has moved.
        if (cargo.LastId == m_lastId)
            return;
        foreach (var thing in cargo.Items)
        {
            if (thing.Id > m_lastId)
                m_things.Add((Now, thing.Type));
        }
    }

    /// <summary>
    /// The level before is left out and the new one is included: from 4 to 6 pays for 5 and 6. A
    /// level without a bundle adds 0.
    /// </summary>
    private static int PayOfLevels(uint from, uint to, ResourceType.Type type) => StaticData.Captain.Where(row => row.LevelID > from && row.LevelID <= to)
        .Sum(row => StaticData.Bundles.FirstOrDefault(bundle => bundle.BundleID == row.RewardBundleID)?.GetResource(type) ?? 0);

    /// <summary>What waited to be fetched and does so no more has been paid, as it said.</summary>
    private void CheckDebts()
    {
        var earned = new Dictionary<string, Due>();
        foreach (var due in FindEarned().Concat(FindEarnedInGuild()).Concat(FindPresents()))
            earned[due.Name] = due;
        // After a change of account the old list says nothing about what was fetched, so it is
        // only replaced.
        if (m_session == Client.Accounts.Account.Current)
        {
            foreach (var (name, due) in m_earned)
            {
                if (!earned.ContainsKey(name))
                    m_owed.Add(due with { Since = Now });
            }
        }
        (m_session, m_earned) = (Client.Accounts.Account.Current, earned);
        // What was paid together is looked at together.
        var paid = m_owed.FindAll(IsPaid);
        // IsPaid counts the other dues in m_owed, so all are judged before any is removed;
        // otherwise a shared payment would settle the first and leave the second open.
        m_owed.RemoveAll(paid.Contains);
        if (m_owed.Find(due => Now - due.Since > Delivery) is { } unpaid)
            Fail($"{unpaid.Name} said {string.Join(", ", unpaid.Money.Select(price => $"{price.Value} {price.Type}").Concat(unpaid.Things.Select(NameOf)))}; what came: "
                + string.Join(", ", m_gains.Select(gain => $"{gain.Amount} {gain.Type}").Concat(m_things.Select(thing => NameOf(thing.Type)))) + ".");
        // Gains are kept for 3 seconds, twice the delivery time, as they may be booked before the
        // due is seen to be gone.
        m_gains.RemoveAll(gain => Now - gain.At > 2 * Delivery);
        m_things.RemoveAll(thing => Now - thing.At > 2 * Delivery);
    }

    private bool IsPaid(Due due)
    {
        foreach (var price in due.Money)
        {
            // The plain case: one gain of just this amount, or of at least this amount where a
            // bonus is possible.
            if (m_gains.Exists(gain => gain.Type == price.Type && (due.HasBonus ? gain.Amount >= price.Value : gain.Amount == price.Value)))
                continue;
            // A full store takes no more. Several gains may have come at once.
            var isFull = ZorthResources.Cap(price.Type) is { } most && Held.Get<WalletState>().Amounts.GetValueOrDefault(price.Type) >= most;
            // Dues of 30 and 20 paid as one gain of 50 match neither, but 50 covers the 30 while
            // others are owed in the same currency. For a due that stands alone a sum isn't
            // enough.
            var others = m_owed.Where(other => other != due).SelectMany(other => other.Money).Where(other => other.Type == price.Type).Sum(other => other.Value);
            var came = m_gains.Where(gain => gain.Type == price.Type).Sum(gain => gain.Amount);
            if (!isFull && (others == 0 || came < price.Value))
                return false;
        }
        // Pieces are let through without a look at m_things.
        return due.Things.All(type => m_things.Exists(thing => thing.Type == type) || BaseItemRow.GetType(type) == BaseItemRow.ItemCategory.Piece);
    }

    /// <summary>All that is done and not fetched yet, with what the player reads beside it.</summary>
    private static IEnumerable<Due> FindEarned()
    {
        foreach (var quest in QuestsController.All)
        {
            if (QuestsController.IsOnBoard(quest) && QuestsController.IsClaimable(quest))
                yield return Make($"Quest {quest.quest_id}, {QuestRules.RowOf(quest.quest_type_id).Name}", quest.reward);
        }
        foreach (var id in AchievementsController.GetUnclaimedAchievementsIDs())
        {
            // Tiers are claimed in order, so the one that waits is the next after the last
            // claimed.
            var tier = AchievementsController.GetAchievementStatus(id).Claimed + 1;
            if (StaticData.Achievements.FirstOrDefault(row => row.ID == id && row.Tier == tier) is { } row && StaticData.Bundles.FirstOrDefault(bundle => bundle.BundleID == row.Reward) is { } bundle)
                yield return new Due($"Medal {row.IDText} {tier}", bundle.Resources, [.. bundle.Items.Select(item => BaseItemRow.GetRow<BaseItemRow>(item)!.ID)]);
        }
        // This ends the whole list, so the calendar has to stay its last source.
        if (CalendarController.CalendarMsg is not { } calendar || !StaticData.IsUnlocked(Unlock.Bit.CALENDAR, (int)Captain.Level))
            yield break;
        // Today's hatch opens anew after each arrival.
        for (var day = 0; day < calendar.days.Count; day++)
        {
            // With a first day of 40, index 3 is day 43; the date keeps the name the same when the
            // calendar moves on.
            var date = (int)calendar.first_day + day;
            // Opened hatches count on any day, an unopened one only today.
            if (calendar.days[day] is { reward: not null } entry && (entry.state == State.OPENED || day == calendar.current_day && entry.state == State.UNOPENED))
                yield return Make($"The gift of day {date}", [entry.reward]);
        }
    }

    /// <summary>
    /// A reward is either a thing or money, told apart by whether an item number was set. One with
    /// neither is dropped.
    /// </summary>
    private static Due Make(string name, IEnumerable<Reward> rewards) => new(name,
        [.. rewards.Where(reward => !reward.item_idSpecified && reward.resource != null).Select(reward => new Price(reward.resource.type, (int)reward.resource.amount))],
        [.. rewards.Where(reward => reward.item_idSpecified).Select(reward => reward.item_id)]);
}
