/*
 * Plays a login calendar of three weeks through the hands of a captain who missed a day. Play
 * builds the calendar, tells it to the controller and opens the dialog, then claims, buys and
 * looks while checking states and resources. The controller counts days and weeks from zero, the
 * dialog's paths from one, so Week2/Days/Day3 is day 7 + 2 = 9. TakeAtOnce runs beside the steps
 * to catch the moment in which today's hatch opens. The last steps change the calendar in place
 * and raise OnChanged themselves.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Calendars;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Entry = Zorth.Proto.Calendar.Entry;
using State = Zorth.Proto.Calendar.Entry.State;

namespace Zorth.Scenes;

/// <summary>The calendar in its second week: one day was missed, today's hatch opens, and a week becomes whole.</summary>
public sealed class LoginCalendarScreen : GameScene
{
    private const string Weeks = "CalendarDialog/Hull/Weeks/";

    private static Entry Day(State state, ResourceType.Type type = ResourceType.Type.SC_ITEM, uint amount = 150) =>
        new() { state = state, reward = new Reward { resource = new Proto.Resource { type = type, amount = amount } } };

    private static Entry Box(State state, string box) => new() { state = state, reward = new Reward { item_id = BaseItemRow.GetRow<BaseItemRow>(box)!.ID } };

    /// <summary>
    /// Waits for the hatch to open by itself and taps at the first chance, while the opening may
    /// still be running. The check that follows wants CLAIMED, so the end of the opening must not
    /// set the day back to OPENED.
    /// </summary>
    private IEnumerator TakeAtOnce()
    {
        yield return Wait.Until(() => CalendarController.Day(9)!.state == State.OPENED);
        Tap(Dialogs.Find(Weeks + "Week2/Days/Day3/Claim")!);
    }

    protected override void Play()
    {
        Listen<CalendarController>();
        Account.Current.IsMapShown = true;
        foreach (var (type, amount) in new[] { (ResourceType.Type.SC_ITEM, 12870), (ResourceType.Type.SC_CREW, 6300), (ResourceType.Type.HC, 1240) })
            ZorthResources.Set(type, amount);
        (Captain.Level, Captain.Infamy) = (17, 1284);
        // The 14th of December 2026 is a Monday.
        var calendar = new Proto.Calendar { first_day = 4365, current_day = 9 };
        for (var i = 0; i < 21; i++)
        {
            // Single days stand before the ranges, because < 9 would otherwise take 3 and 8 as
            // well. Days 0 to 2 lie before the start, 3 was missed, 4 to 7 are claimed, 8 is
            // yesterday's open box and 9 is today. Of the later days, 11 and 12 show what they
            // hold and the rest don't.
            calendar.days.Add(i switch
            {
                3 => Day(State.UNOPENED_FORCE_VISIBLE, ResourceType.Type.SC_UPGRADE_R2, 3),
                9 => Day(State.UNOPENED, ResourceType.Type.HC, 30),
                11 => Day(State.UNOPENED_FORCE_VISIBLE, ResourceType.Type.HC, 15),
                8 => Box(State.OPENED, "BOX_UNCOMMON"),
                12 => Box(State.UNOPENED_FORCE_VISIBLE, "BOX_RARE"),
                // The captain came on a Thursday.
                < 3 => new Entry { state = State.BEFORE_START },
                < 9 => Day(State.CLAIMED),
                _ => new Entry { state = State.UNOPENED },
            });
        }
        calendar.weeks.AddRange([Box(State.UNOPENED, "BOX_UNCOMMON"), Box(State.UNOPENED, "BOX_RARE"), Box(State.UNOPENED, "BOX_UNCOMMON")]);
        Then("the days come", () =>
        {
            Tell(calendar);
            // Twelve days after first_day, which is three days past today.
            Tell(new SubscriptionDays { end_day = 4365 + 12 });
        });
        Then("open the calendar", () => CalendarDialog.Create().Show(), 0.5f);
        // Day 9 waits behind its hatch and day 8 is open but not taken. The missed day 3 and the
        // three weekly prizes don't count.
        ThenSee("today's gift counts, and yesterday's", () => CalendarController.CountUnclaimedRewards() == 2);
        Then("a chest of days to come", () => Dialogs.Find(Weeks + "Week2/Days/Day6")!.GetInChildren<BoxIcon>()!.Click(), 0.5f);
        ThenSee("says when", () => Dialogs.Find("GachaBoxInfoDialog/Left/Calendar/When")!.Active && Manager.TopMostDialog is BoxInfoDialog);
        ThenEscape();
        Then("today's hatch opens, and its gift is taken at once", () => Manager.StartRoutine(TakeAtOnce()), 2.5f);
        ThenSee("it doesn't come back", () => CalendarController.Day(9)!.state == State.CLAIMED);
        Then("the week's chest", () => Dialogs.Find(Weeks + "Week2/Prize")!.GetInChildren<BoxIcon>()!.Click(), 0.5f);
        ThenEscape();
        // For a box, this first tap only opens its description. The Claim in there takes it, and
        // the calendar must then be on top again.
        ThenTap(Weeks + "Week2/Days/Day2/Claim", 0.5f);
        ThenTap("GachaBoxInfoDialog/Left/Calendar/Claim", 0.5f);
        ThenSee("it is taken where it is looked at", () => CalendarController.Day(8)!.state == State.CLAIMED && Manager.TopMostDialog is CalendarDialog);
        ThenTap(Weeks + "Week1/Days/Day4/Buy");
        ThenTap("ConfirmationDialog/Foot/Ok", 1.2f);
        // Days 4 to 7 were claimed, and those before the start don't stand in the way, so day 3
        // was the last one wanting. 1240 and today's 30 make 1270, and anything less shows that
        // the day was paid for.
        ThenSee("the missed day makes the week whole", () => CalendarController.Week(0)!.state == State.OPENED && ZorthResources.Get(ResourceType.Type.HC) < 1240 + 30);
        ThenSee("its day has filled the bar", () => Dialogs.Find(Weeks + "Week1/Prize")!.GetInChildren<Gauge>(true)!.Value == 1);
        ThenTap(Weeks + "Week1/Days/Day4/Claim");
        // Does nothing but give the prize time to open before it is tapped.
        Then("the week's prize opens", () => { }, 0.7f);
        ThenTap(Weeks + "Week1/Prize/Claim", 0.6f);
        ThenSee("nothing is left", () => CalendarController.CountUnclaimedRewards() == 0);
        Then("another look", () =>
        {
            DialogManager.Instance!.PopAllDialogs();
            CalendarDialog.Create().Show();
        }, 0.5f);
        // With the first week taken off the front, today moves from 9 to 9 - 7 = 2, and what was
        // the second week is now week 0, its prize still unopened.
        ThenSee("the finished week has gone", () => CalendarController.CalendarMsg!.current_day == 2 && CalendarController.Week(0)!.state == State.UNOPENED);
        Then("on a season's first day", () =>
        {
            // Changed in the scene's own object and not told again, so the event has to be raised
            // by hand for the dialog to take notice.
            calendar.current_day = 0;
            CalendarController.OnChanged.Invoke();
        });
        ThenSee("its league is shown", () => Dialogs.Find(Weeks + "Week1/Days/Day1/SeasonToday")!.Active);
        // OPENED means there is a Claim button on the first day, so the league must be shown in
        // its other place, SeasonToday, though that day is past.
        Then("a day later, with its gift still to be claimed", () =>
        {
            (calendar.current_day, calendar.days[0].state) = (1, State.OPENED);
            CalendarController.OnChanged.Invoke();
        });
        ThenSee("the league isn't under the button", () => Dialogs.Find(Weeks + "Week1/Days/Day1") is var day && day!.Find("SeasonToday")!.Active && !day.Find("Season")!.Active);
    }
}
