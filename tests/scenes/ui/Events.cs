/*
 * Follows an event from the battle menu to its end: a mate's waiting mark, the explanation that
 * comes first, the event's own page later, then the end and the removal. Play puts a handmade
 * event straight into the controller and keeps it in a local that the later steps read and change.
 * Fleet and queue news arrive as server messages through Tell, while the event's end and removal
 * are raised by hand on the controller. A second event, without mode data, closes the scene.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Events;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Social.Fleets;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>An event of one day: explained first, then entered.</summary>
public sealed class Events : GameScene
{
    protected override void Play()
    {
        var events = SceneObject.Create("Events").AddComponent<EventController>();
        var data = new EventClientData
        {
            event_name = "GAME_MODE_TEAM_DEATHMATCH",
            event_game_mode_info = "MI_DEATHMATCH_INFO",
            event_icon = "signs/sink",
            top_background = "modes/sink",
            bottom_background = "",
            gradient = "",
            direct_to_queue = false,
            game_mode_data = new EventClientData.GameModeModuleClientData
            {
                arena_rules = new ArenaRules { match_type = Data.MatchType.Type.EVENT, respawns = true, kill_limit = 6 },
                description = "MI_DEATHMATCH_INFO"
            },
        };
        // One key serves twice: EVENT_PAY is the title and EVENT_PAY_TEXT the description.
        foreach (var (icon, text) in new[] { ("life-ring", "EVENT_RETURN"), ("models/coins", "EVENT_PAY"), ("signs/calendar", "EVENT_TODAY") })
            data.event_info.Add(new EventClientData.EventInfo { icon = icon, title = text, description = text + "_TEXT" });
        Captain.Level = 9;
        var today = new TimedEvent(new AddEvent { event_id = 77, state = EventState.State.ACTIVE, state_end_frame = 30 * 7200, client_data = data });
        // The key has to be the event's own id, as the queue message and the removal below name
        // the event by 77 alone.
        events.Events[77] = today;

        // The fleet controller has to hang on the line before the first Tell, or nobody would hear
        // the mate's messages.
        Listen<FleetController>();
        Then("the battle menu", () => BattleMenu.Create().Show(), 0.5f);
        Then("a mate waits for a ranked battle", () =>
        {
            // This 77 is the mate's player id, given alike as peer and in the member info; it has
            // nothing to do with event 77.
            Tell(new FleetState { fleet_peer = 77, fleet_peer_info = new MemberInfo { id = 77, name = "Keelson" } });
            // Without an event id the wait counts for the ranked battle, so the event's entry must
            // stay unmarked.
            Tell(new QueueState { state = QueueState.State.WAITING_FOR_YOU });
        }, 0.2f);
        ThenSee("only there", () => Manager.TopMostDialog!.Object.Find("Modes/Ranked/Mate")!.Active
            && !Manager.TopMostDialog!.Object.GetInChildren<BattleMenuEntryEvent>()!.Object.Find("Mate")!.Active);
        Then("then for the event's", () =>
        {
            // The ranked wait is taken back first; the second message differs from the earlier one
            // only by its event id, and that alone moves the mark.
            Tell(new QueueState { state = QueueState.State.NONE });
            Tell(new QueueState { state = QueueState.State.WAITING_FOR_YOU, event_id = 77 });
        }, 0.2f);
        ThenSee("there", () => !Manager.TopMostDialog!.Object.Find("Modes/Ranked/Mate")!.Active && Manager.TopMostDialog!.Object.GetInChildren<BattleMenuEntryEvent>()!.Object.Find("Mate")!.Active);
        Then("choose the event", () => Manager.TopMostDialog!.Object.GetInChildren<BattleMenuEntryEvent>()!.OnClick(), 0.5f);
        // Opening the explanation doesn't yet count as having seen it. Only after Start does
        // InfoSeen turn true, and then the same click on the entry leads to the event's page.
        ThenSee("it is explained", () => Manager.TopMostDialog is EventInfoDialog && !EventController.InfoSeen(today));
        ThenTap("EventInfoDialog/Start", 0.5f);
        ThenSee("it leads to battle", () => Manager.TopMostDialog == null && EventController.InfoSeen(today));
        Then("the next time", () => BattleMenu.Create().Show(), 0.5f);
        Then("choose it again", () => Manager.TopMostDialog!.Object.GetInChildren<BattleMenuEntryEvent>()!.OnClick(), 0.5f);
        ThenSee("here is its page", () => Manager.TopMostDialog is EventDialog);
        ThenTap("EventDialog/Top/Row/Info", 0.5f);
        ThenSee("the pages have no way in any more", () => !Dialogs.Find("EventInfoDialog/Start")!.Active);
        ThenEscape();
        Then("it ends", () =>
        {
            // The state changes before the event is raised, so that listeners find it ended when
            // they look.
            today.State = EventState.State.ENDED;
            EventController.EventUpdated.Invoke(today);
        });
        ThenSee("no more battles", () => !Dialogs.Find("EventDialog/Page/Right/Foot/Battle")!.Active && Dialogs.Find("EventDialog/Top/Row/Timer/Over")!.Active);
        Then("it is gone", () => EventController.EventRemoved.Invoke(77));
        // The battle menu stayed in the stack below the page, so it is on top again once the page
        // goes.
        ThenSee("so is its page", () => Manager.TopMostDialog is BattleMenu);
        Then("one without a mode of its own", () =>
        {
            // It has no game_mode_data, so the dialogs must do without rules and a description of
            // the mode.
            var quests = new EventClientData
            {
                event_name = "MT_TIDE_OF_KEYS",
                event_icon = "resources/event_key",
                top_background = "modes/sink",
                bottom_background = "",
                gradient = "",
                direct_to_queue = false,
            };
            quests.event_info.AddRange(data.event_info);
            events.Events[78] = new TimedEvent(new AddEvent { event_id = 78, state = EventState.State.ACTIVE, state_end_frame = 30 * 7200, client_data = quests });
            EventInfoDialog.Create(events.Events[78]).Show();
        }, 0.5f);
        // The wanted text is looked up by the event's own key, so the check holds whatever the
        // table says.
        ThenSee("it tells its name", () =>
            Manager.TopMostDialog is EventInfoDialog && Dialogs.Find("EventInfoDialog/Mode/Name")!.Require<Label>().Text == Localization.Instance.Get("MT_TIDE_OF_KEYS"));
        Then("its page", () => EventDialog.Create(events.Events[78]).Show(), 0.5f);
    }
}
