/*
 * Moves the server's clock day by day and compares the wallet and the cargo before and after
 * calendar claims. Both week-long tests first go forward to a day whose number divides by seven
 * and set the calendar's first day there, so that the seven days they play through share one
 * weekly gift. The last test sends its claims before the player has arrived and expects no chest
 * from them.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Practice.Tests;

/// <summary>Days are counted by the clock, paid once, and a missed one can be bought.</summary>
public sealed class CalendarTests
{
    [Fact]
    public void AMissedDayIsBoughtAndMakesTheWeekWhole()
    {
        using var player = new Player().InHarbour();
        var session = player.Session;
        session.Account.Get<ProfileState>().Xp = 5000;
        // From a Monday on, with the fourth day missing.
        Proto.Calendar days;
        // Day numbers count from 0, so a number divisible by 7 opens a week. The loop goes forward
        // at least one day, as it needs a calendar message to read the number from.
        do
            days = player.NextDay();
        while (days.current_day % 7 != 0);
        session.Account.Get<CalendarState>().FirstDay = GameDates.DayOf(session.Server.Clock.GetUtcNow());
        var wallet = session.Get<Wallet>();
        int Pearls() => wallet[ResourceType.Type.HC];
        for (var day = 0; day < 7; day++)
        {
            if (day > 0)
                days = player.NextDay();
            if (day == 3)
            {
                // Without its entry in OpenDays the fourth day counts as one on which the player
                // did not come; the claim is skipped as well.
                session.Account.Get<CalendarState>().OpenDays.Remove(GameDates.DayOf(session.Server.Clock.GetUtcNow()));
                continue;
            }
            var before = Pearls();
            player.Ask<Resources>(new ClaimCalendarDailyReward { day = days.current_day });
            var reward = days.days[(int)days.current_day].reward.resource;
            // The gift may be another resource, and then the pearls must stay as they were.
            Assert.Equal(before + (reward.type == ResourceType.Type.HC ? (int)reward.amount : 0), Pearls());
        }
        // After the loop the current day is the seventh of the week, so three back is the fourth:
        // with days 0 to 6, 6 - 3 = 3. The day before it was claimed normally.
        var missed = days.current_day - 3;
        Assert.Equal((State.UNOPENED_FORCE_VISIBLE, State.CLAIMED), (days.days[(int)missed].state, days.days[(int)missed - 1].state));

        // Nothing is given for what isn't open, twice, or out of the list.
        foreach (var request in new object[]
        {
            new ClaimCalendarDailyReward { day = missed }, new ClaimCalendarDailyReward { day = days.current_day }, new ClaimCalendarDailyReward { day = uint.MaxValue },
            new ClaimCalendarWeeklyReward { week = 0 }, new ClaimCalendarWeeklyReward { week = uint.MaxValue },
            new OpenCalendarDailyReward { day = days.current_day + 1 }, new OpenCalendarDailyReward { day = missed, is_ad_view = true },
        })
        {
            // Pearls and cargo are measured anew for each request, so a gift slipping through is
            // pinned to the request that caused it. A refusal is answered with the calendar.
            var (pearls, things) = (Pearls(), session.Account.Get<InventoryState>().Items.Count);
            player.Ask<Proto.Calendar>(request);
            Assert.Equal((pearls, things), (Pearls(), session.Account.Get<InventoryState>().Items.Count));
        }

        // The added pearls cover the price of the missed day, whatever the wallet held before.
        wallet.Add(ResourceType.Type.HC, 100);
        var rich = Pearls();
        player.Ask<Resources>(new OpenCalendarDailyReward { day = missed });
        Assert.Equal(rich - 10, Pearls());
        // Whole-number division turns a day into its week, for example day 10 into week 1. The
        // claim works now because the bought day was the last one lacking.
        player.Ask<AddInventory>(new ClaimCalendarWeeklyReward { week = missed / 7 });
    }

    /// <summary>What lies open and wasn't fetched is paid when its week goes out of sight.</summary>
    [Fact]
    public void AGiftThatWasForgottenIsNotLost()
    {
        using var player = new Player().InHarbour();
        (player.Session.Account.Get<ProfileState>().Xp, player.Session.Account.Get<CaptainLevelState>().PaidLevel) = (5000, 30);
        var gifts = new Dictionary<ResourceType.Type, int>();
        Proto.Calendar days;
        do
            days = player.NextDay();
        while (days.current_day % 7 != 0);
        player.Session.Account.Get<CalendarState>().FirstDay = GameDates.DayOf(player.Server.Clock.GetUtcNow());
        for (var day = 0; day < 7; day++)
        {
            if (day > 0)
                days = player.NextDay();
            var gift = days.days[(int)days.current_day].reward.resource;
            // Two days may give the same resource, so amounts are summed by type and later
            // compared with the wallet's growth by type.
            gifts[gift.type] = gifts.GetValueOrDefault(gift.type) + (int)gift.amount;
        }
        var chests = player.Session.Account.Get<InventoryState>().Items.Count;
        // Taken after the seventh day has begun and before the skip, so the differences below hold
        // nothing but what the skip itself pays.
        var before = gifts.Keys.ToDictionary(type => type, type => player.Session.Get<Wallet>()[type]);
        // Eight days from the seventh day lie beyond the whole following week, and no claim was
        // sent in between.
        player.Skip(TimeSpan.FromDays(8));
        Assert.Equal(gifts, before.ToDictionary(had => had.Key, had => player.Session.Get<Wallet>()[had.Key] - had.Value));
        // The one additional item is the chest for the complete week.
        Assert.Equal(chests + 1, player.Session.Account.Get<InventoryState>().Items.Count);
    }

    [Fact]
    public void NothingIsGivenBeforeTheHarbourStands()
    {
        using var player = new Player();
        (player.Server.Account.Get<ProfileState>().Xp, player.Server.Account.Get<CaptainLevelState>().PaidLevel) = (5000, 30);
        // The callback has to be set before InHarbour is called, since that call brings the player
        // in and runs it on the way.
        player.BeforeArrival = () =>
        {
            for (var week = 0u; week < 4; week++)
                player.Send(new ClaimCalendarWeeklyReward { week = week });
            // Gives the server a moment to handle the four claims while the harbour is not there
            // yet.
            player.Run(0.2);
        };
        player.InHarbour();
        // A thing counts as a chest when its type has a row among the item boxes.
        Assert.DoesNotContain(player.Server.Account.Get<InventoryState>().Items, thing => BaseItemRow.GetRow<ItemBoxRow>(thing.Type) != null);
    }
}
