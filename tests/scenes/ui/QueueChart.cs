/*
 * Follows the waiting chart through a casual event, a ranked queue and the flight to a battle.
 * Play drives MatchMakingView with its two GoToMatchmaking forms and tells fleet and queue states
 * in between, which decide the notes at the foot and whether the chart may open at all. The mate
 * who joins midway stays for the steps after, so the same casual event that opened at first is
 * refused later.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>The chart while a captain waits: for an event's battle, for a ranked one, and when the map has come.</summary>
public sealed class QueueChart : GameScene
{
    /// <summary>
    /// A map's parts are switched separately, so a map may show neither Unlocked nor Locked.
    /// </summary>
    private bool Shows(string map, string part) => Find($"MatchMaking/Chart/{map}/{part}").Active;

    // It flies past while the chart closes in.
    internal override string[] MeantSo => ["/Chart/"];

    protected override void Play()
    {
        (Captain.Level, Captain.Infamy) = (6, 320);
        Connect();
        Listen<FleetController>();
        var chart = Add("MatchMaking");
        var view = chart.Require<MatchMakingView>();
        // The view is fetched first and the chart put away, so that GoToMatchmaking has to bring
        // it up itself.
        chart.Active = false;
        var data = new EventClientData
        {
            game_mode_data = new EventClientData.GameModeModuleClientData
            {
                arena_rules = new ArenaRules { match_type = Data.MatchType.Type.CASUAL },
                description = "MI_FREE_FOR_ALL_INFO"
            }
        };
        // The event's maps come from this rotation, not from the captain's infamy.
        data.game_mode_data.map_rotation.AddRange([2, 3]);

        var alone = new TimedEvent(new AddEvent { event_id = 1, state = EventState.State.ACTIVE, client_data = data });
        Then("queue for a casual battle", () => view.GoToMatchmaking(alone), 1);
        // Starfish is outside the rotation, yet it isn't marked as locked: that mark belongs to
        // the ranked chart, where the next check finds it.
        ThenSee("only its maps are open", () => Shows("two-mouths", "Unlocked") && !Shows("windmill", "Unlocked") && !Shows("starfish", "Locked"));
        Then("back", () => chart.Active = false);
        // Passed as a method without arguments, this picks the form for ranked battles; the one
        // above takes an event.
        Then("queue for a ranked one", view.GoToMatchmaking, 1);
        ThenSee("the rating opens maps", () => Shows("windmill", "Unlocked") && Shows("silt-delta", "Locked") && Shows("starfish", "Locked"));
        Then("a mate comes along", () =>
        {
            // Both messages are needed: the first gives the captain a mate, the second says that
            // the queue still waits for the fleet.
            Tell(new FleetState { fleet_peer = 77, fleet_peer_info = new MemberInfo { id = 77, name = "Keelson" } });
            Tell(new QueueState { state = QueueState.State.WAITING_FOR_FLEET });
        }, 0.3f);
        ThenSee("who isn't there yet", () => Find("MatchMaking/Foot/Notes/Mate").Active && !Find("MatchMaking/Foot/Notes/ForTwo").Active);
        Then("is there", () =>
        {
            // The outlier mark brings the Far note, and the average wait told next goes with the
            // time at the foot.
            Tell(new QueueState { state = QueueState.State.IN_QUEUE, have_outlier_attribute = true });
            Tell(new MatchmakingStats { average_wait_time = 14 });
        }, 0.3f);
        ThenSee("what there is to say", () => Find("MatchMaking/Foot/Notes/Far").Active && Find("MatchMaking/Foot/Notes/ForTwo").Active && Find("MatchMaking/Foot/Time").Active);
        Then("to where no mate may come along", () =>
        {
            // The chart is put away first, so that finding it inactive afterwards shows that the
            // event was refused.
            chart.Active = false;
            view.GoToMatchmaking(alone);
        }, 0.3f);
        ThenSee("it says so", () => !chart.Active && Manager.TopMostDialog is ConfirmationDialog);
        ThenEscape();
        // The mate now waits in event 9, so going to a ranked battle ends in a dialog instead of
        // the chart.
        Then("the mate waits for another battle", () => Tell(new QueueState { state = QueueState.State.WAITING_FOR_YOU, event_id = 9 }));
        Then("to a ranked one", view.GoToMatchmaking, 0.3f);
        ThenSee("what to do", () => !chart.Active && Manager.TopMostDialog is ConfirmationDialog);
        ThenEscape();
        // Clears the wait for event 9, without which the next step would be refused again.
        Then("the mate has left that queue", () => Tell(new QueueState { state = QueueState.State.NONE, event_id = 9 }));
        Then("together again", view.GoToMatchmaking, 1);
        Then("the battle is there", () => Find<MatchMakingPOI>("MatchMaking/Chart/windmill").GoToBattle(), 0.8f);
        Then("the chart closes in on it", () => { }, 1.2f);
        // "is var" matches whatever it gets and just names the position. The distances across and
        // up are added: 12 and 7 pass with 19, 12 and 9 fail with 21.
        ThenSee("it ends in the middle", () => Find("MatchMaking/Chart/windmill").Transform.ToWorld(default) is var at
            && Math.Abs(at.X - Canvas.Transform.Position.X) + Math.Abs(at.Y - Canvas.Transform.Position.Y) < 20);
    }
}
