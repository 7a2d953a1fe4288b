/*
 * Runs a weekend event from its start to its removal, with server messages made by hand. MakeEvent
 * builds the event and Make its quests, tied together by event id 1003. Play tells of them, then
 * claims a quest, spends keys on a prize, fills and fetches the great prize, and buys keys for
 * pearls. A second event with id 1004 covers tickets, and the first is then ended and removed. The
 * balances carry through all steps, so a changed price or start value shifts the sums checked
 * later.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Meta.Events;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Category = Zorth.Data.QuestCategory.Category;

namespace Zorth.Scenes;

/// <summary>A weekend's event: a quest pays its keys, keys buy a chest and fill the great prize, and pearls buy more of them.</summary>
public sealed class WeekendEvents : GameScene
{
    private const ResourceType.Type Key = ResourceType.Type.EVENT_TOKEN;

    /// <summary>
    /// The bundle's id is the item's row ID plus 10,000,000. An item name without a row throws
    /// here.
    /// </summary>
    private static EventClientData.KeyProgression.Reward Prize(uint keys, string item) => new() { key_req = keys, bundle_id = 10_000_000 + BaseItemRow.GetRow<BaseItemRow>(item)!.ID };

    /// <summary>
    /// The event_id must match that of MakeEvent, or the quest doesn't belong to the event.
    /// </summary>
    private static Quest Make(uint id, string type, uint progress, uint keys)
    {
        var quest = QuestsInHarbour.Make(id, type, Category.EVENT_QUEST, [progress], Key, keys);
        quest.event_id = 1003;
        return quest;
    }

    /// <summary>With quests, keys and a shop.</summary>
    internal static AddEvent MakeEvent()
    {
        // Built anew on each call, so the regatta below can change its own event without touching
        // this one.
        var data = new EventClientData
        {
            event_name = "MT_TIDE_OF_KEYS",
            event_game_mode_info = "GAME_MODE_TEAM_DEATHMATCH",
            event_icon = "resources/event_key",
            banner_text = "MT_TIDE_OF_KEYS",
            banner_background_image = "",
            top_background = "modes/sink",
            bottom_background = "",
            gradient = "",
            use_top_rewards_dialog = true,
            game_mode_data = new EventClientData.GameModeModuleClientData
            {
                arena_rules = new ArenaRules { match_type = Data.MatchType.Type.EVENT, respawns = true, kill_limit = 6 },
                description = "MI_DEATHMATCH_INFO",
            },
            progression_data = new EventClientData.ProgressionModuleClientData
            {
                quest_progression = true,
                key_progression = new EventClientData.KeyProgression
                {
                    key_resource = Key,
                    big_reward = Prize(40, "BOX_EPIC"),
                    big_reward_icon = "models/hoard",
                    fluff_text = "MT_LOST_HOARD",
                    progress_text = "MI_KEYS_COUNT",
                },
            },
            spending_data = new EventClientData.SpendingModuleClientData
            {
                key_spending = new EventClientData.KeySpending { key_resource = Key, shop_title = "MT_MORE_KEYS", shop_fluff = "MI_MORE_KEYS" },
            },
        };
        data.top_rewards.AddRange(["BOX_EPIC", "BOX_RARE"]);
        // The cards on the page count from 1: Reward1 costs 5 keys, Reward2 costs 10 and Reward3
        // is a chest for 15. Moving an entry changes what the taps in Play buy.
        data.progression_data.key_progression.rewards.AddRange([Prize(5, "STACK_SC_ITEM_200"), Prize(10, "STACK_SC_EVOLVE_R3_5"), Prize(15, "BOX_UNCOMMON"), Prize(25, "BOX_RARE")]);
        // The offer for pearls, 5 keys for 75, comes first in the list; Play finds it as the first
        // of the shop's goods.
        data.spending_data.key_spending.purchasables.Add(new EventClientData.Purchasable
        {
            icon = "resources/event_key_offer",
            glow_colour = 0xFFE08AFF,
            bundle_index = 2,
            ticket_amount = 5,
            cost_currency = ResourceType.Type.HC,
            cost = 75,
        });
        // Offers for money carry an iap_id in place of a cost. The one with id 41 lands at index
        // 1, behind the offer for pearls.
        foreach (var (id, icon) in new[] { (41u, "few"), (42u, "many"), (43u, "chest") })
            data.spending_data.key_spending.purchasables.Add(new EventClientData.Purchasable { iap_id = id, icon = "resources/event_keys_" + icon, glow_colour = 0xFFE08AFF });
        data.banner_modes.AddRange([EventState.State.ACTIVE, EventState.State.ENDED]);
        return new AddEvent { event_id = 1003, state = EventState.State.ACTIVE, state_end_frame = 30 * 186_000, client_data = data };
    }

    protected override void Play()
    {
        Listen<EventController>();
        Listen<QuestsController>();
        Account.Current.IsMapShown = true;
        ZorthResources.Set(Key, 12);
        ZorthResources.Set(ResourceType.Type.HC, 1240);
        Captain.Level = 17;
        // Kept in a local because a later step refills the same message and tells it again.
        var book = new QuestState();
        book.quests.AddRange([Make(1, "EVENT_BATTLES", 2, 1), Make(2, "EVENT_SINK", 1, 2), Make(3, "EVENT_LOCKED", 0, 2), Make(4, "EVENT_DAMAGE", 8000, 3)]);
        // Looks the event up on each call, since it exists only between the step that adds it and
        // the one that removes it.
        TimedEvent Event() => EventController.Instance!.Events[1003];
        SceneObject On(string path) => Dialogs.Find("EventDialog/" + path)!;

        // The progress names event 1003 and so is told after the event itself.
        Then("it begins", () =>
        {
            Tell(book);
            Tell(MakeEvent());
            Tell(new EventBigKeyRewardProgress { event_id = 1003, progress = 34 });
        });
        Then("open its page", () => EventDialog.Create(Event()).Show(), 0.6f);
        ThenSee("a quest waits", () => On("Page/Right/Foot/Claim").Active && !On("Page/Right/Foot/Battle").Active);
        // The short wait leaves the reward in mid-flight, so the next check finds it more than 10
        // away from its goal. After the empty step it must be exactly there.
        ThenTap("EventDialog/Page/Right/Foot/Claim", 0.25f);
        ThenSee("its keys are on their way", () => Dialogs.Find("RewardDialog/Stage/Flight/Thing")!.Rect.AnchoredPosition.Length() > 10);
        Then("wait for them", () => { }, 1.5f);
        ThenSee("its keys have come", () => Dialogs.Find("RewardDialog/Stage/Flight/Thing")!.Rect.AnchoredPosition == default);
        ThenTap("RewardDialog/Info", 0.4f);
        ThenSee("they tell", () => Manager.TopMostDialog is ResourceInfoDialog);
        ThenEscape();
        Then("tap beside it", () => ((RewardDialog)Manager.TopMostDialog!).SkipToEnd(), 0.4f);
        ThenSee("on to battle", () => On("Page/Right/Foot/Battle").Active && Manager.TopMostDialog is EventDialog);
        ThenTap("EventDialog/Top/Row/Info", 0.4f);
        ThenTap("EventInfoDialog/Mode/Prizes", 0.5f);
        ThenSee("the best prizes", () => Manager.TopMostDialog is EventTopRewardsDialog);
        ThenEscape();
        ThenEscape();
        // This prize is a chest, so Buy shows what is in it and asks for nothing yet; escaping
        // spends no keys.
        ThenTap("EventDialog/Page/Right/Keys/Cards/Reward3/Buy", 0.5f);
        ThenSee("a chest is looked at first", () => Manager.TopMostDialog is BoxInfoDialog);
        ThenEscape();
        Then("tap the great prize", () => Tap(On("Page/Stage/Keys/Look").GetInChildren<BoxIcon>()!.Object), 0.5f);
        ThenSee("so is the great prize", () => Manager.TopMostDialog is BoxInfoDialog);
        ThenEscape();
        // This one isn't a chest, so a plain confirmation comes and Ok spends 10 keys.
        ThenTap("EventDialog/Page/Right/Keys/Cards/Reward2/Buy", 0.6f);
        ThenTap("ConfirmationDialog/Foot/Ok", 0.1f);
        // Covers the page a moment after the purchase. The bar must hold still meanwhile, so it
        // reads 34 right after the dialog closes and fills during the empty step.
        Then("a chest covers the page", () => EventTopRewardsDialog.Create(Event()).Show(), 0.5f);
        ThenEscape();
        ThenSee("only now the keys go in", () => On("Page/Stage/Keys/Bar/Count").Require<Label>().Text == "34 / 40");
        Then("one after the other", () => { }, 2);
        // 34 + 10 = 44 of the 40 needed, and 12 - 10 = 2 keys left. The claimed quest's keys are
        // not in that balance.
        ThenSee("the great prize is full", () => Event().BigKeyRewardProgress == 44 && ZorthResources.Get(Key) == 2 && On("Page/Right/Foot/Claim").Active);
        ThenTap("EventDialog/Page/Right/Foot/Claim", 0.6f);
        // 44 - 40 = 4: what went beyond the prize counts towards the next one.
        ThenSee("and fetched", () => Event().BigKeyRewardProgress == 4);
        // Costs 5 keys with 2 at hand, so after the confirmation the event's shop opens instead.
        ThenTap("EventDialog/Page/Right/Keys/Cards/Reward1/Buy", 0.4f);
        ThenTap("ConfirmationDialog/Foot/Ok", 0.5f);
        ThenSee("the shop has some", () => Manager.TopMostDialog is EventShopDialog);
        // Written by the callback of the planned purchase below, to show that Ok reached it.
        uint asked = 0;
        // The store is initialised just now, so everything above ran without it.
        Then("the store opens", () => Listen<IAPController>().Initialize(new Orvex.Session(new Orvex.IdentitySessionParameters())), 0.2f);
        // Index 1 is the offer with iap_id 41, whose price is asked for in the checks.
        Then("buy for money", () => Dialogs.Find("EventShopDialog/Goods")!.GetAllInChildren<EventShopPurchasable>()[1].BuyClicked(), 0.3f);
        // While the purchase is open its price is null, which keeps it from being bought twice;
        // calling it off brings the price back.
        ThenSee("the store asks", () => Manager.TopMostDialog is GenericConfirmationDialog && StoreFront.PriceOf(41) == null);
        Then("rather not", () => DialogManager.Instance!.CloseCurrent(), 0.3f);
        ThenSee("it can be had again", () => StoreFront.PriceOf(41) != null);
        // Takes the first of the goods, the offer for pearls.
        Then("buy five", () => Dialogs.Find("EventShopDialog/Goods")!.GetInChildren<EventShopPurchasable>()!.BuyClicked(), 0.5f);
        // 2 + 5 = 7 keys and 1240 - 75 = 1165 pearls, without a server message in between.
        ThenSee("they are there, and seen to come", () => ZorthResources.Get(Key) == 7 && ZorthResources.Get(ResourceType.Type.HC) == 1165
            && Dialogs.Find("EventShopDialog/Balance/Row/Gain")!.Require<Label>().Text == "+5");
        // The callback here just notes the 75, so no balance moves; what counts is that Ok runs it
        // and that the shop is on top again.
        Then("where the law wants a second look", () =>
            Doors.Open("purchase", new PlannedPurchase("MT_BUY_BATTLE_COINS", new Price(Key, 5), new Price(ResourceType.Type.HC, 75), () => asked = 75)), 0.5f);
        ThenTap("BuyMissingCurrencyDialog/Ok", 0.4f);
        ThenSee("it is bought after that", () => asked == 75 && Manager.TopMostDialog is EventShopDialog);
        ThenEscape();
        ThenEscape();
        // Takes the same event under another id and adds tickets to it. The timer names event
        // 1004, so it is told after the event.
        Then("tickets for a regatta", () =>
        {
            var regatta = MakeEvent();
            regatta.event_id = 1004;
            var tickets = new EventClientData.TicketSpending
            {
                ticket_resource = ResourceType.Type.SC_EVENT_TICKET,
                free_cap = 5,
                shop_title = "MT_MORE_TICKETS",
                shop_fluff = "MI_MORE_TICKETS",
                shop_next_free_text = "MI_NEXT_TICKET",
            };
            // Two offers: 1 ticket for 10 pearls and 5 for 40. Amounts above 1 get the other icon.
            foreach (var (amount, price) in new[] { (1u, 10u), (5u, 40u) })
                tickets.purchasables.Add(new EventClientData.Purchasable
                {
                    icon = amount > 1 ? "resources/event_tickets_many" : "resources/event_ticket_offer",
                    glow_colour = 0xFFE08AFF,
                    ticket_amount = amount,
                    cost_currency = ResourceType.Type.HC,
                    cost = price
                });
            regatta.client_data!.spending_data!.ticket_spending = tickets;
            Tell(regatta);
            Tell(new TicketTimer { event_id = 1004, frame = 30 * 12_000 });
        });
        Then("its shop", () => EventShopDialog.Create(EventController.Instance!.Events[1004]).Show(), 0.5f);
        ThenEscape();
        Then("its page", () => EventDialog.Create(EventController.Instance!.Events[1004]).Show(), 0.6f);
        ThenEscape();
        Then("tickets are only refilled", () => EventShopDialog.CreateRefill(EventController.Instance!.Events[1004]).Show(), 0.5f);
        ThenEscape();
        // Finds a part of the event's card in the dialog on top. The menu may list the regatta as
        // well, hence the filter; Single throws unless exactly one card is for this event, so the
        // battle menu must be on top.
        SceneObject Card(string part) => Manager.TopMostDialog!.GetAllInChildren<BattleMenuEntryEvent>().Single(entry => entry.Event == Event()).Object.Find("Foot/" + part)!;
        Then("the great prize waits again", () =>
        {
            // Lifts the progress from 4 back to 44, above the 40 needed, so the prize can be
            // claimed from the menu.
            Tell(new EventBigKeyRewardProgress { event_id = 1003, progress = 44 });
            BattleMenu.Create().Show();
        }, 0.5f);
        ThenSee("beside the way in", () => Card("Claim").Active && Card("Enter").Active && Card("End").Active);
        // Changes state and end alone; the event's content stays as MakeEvent gave it.
        Then("it is over", () => Tell(new UpdateEvent { event_id = 1003, state = EventState.State.ENDED, state_end_frame = 30 * 280_000 }));
        Then("a quest was missed", () =>
        {
            // Cleared first, so that quests 1 and 4 don't stand in the message twice. Index 1 is
            // then quest 4, the one that has run out.
            book.quests.Clear();
            book.quests.AddRange([Make(1, "EVENT_BATTLES", 2, 1), Make(4, "EVENT_DAMAGE", 8000, 3)]);
            book.quests[1].state = Quest.State.EXPIRED;
            Tell(book);
            EventDialog.Create(Event()).Show();
        }, 0.5f);
        // Single also checks that no other quest is shown as expired. The label is compared with
        // the localised text, whatever the language.
        ThenSee("it is over too", () => Manager.TopMostDialog!.GetAllInChildren<EventQuest>().Single(row => row.Quest!.state == Quest.State.EXPIRED).Object
            .GetAllInChildren<Label>().Exists(label => label.Text == Localization.Instance.Get("MI_EVENT_OVER")));
        // Closes the event's page so that the battle menu is on top again, where Card looks.
        ThenEscape();
        // Once the event has ended, Over is shown and the way in is gone, but a prize already
        // filled can still be claimed.
        ThenSee("and the prize still there", () => Card("Claim").Active && Card("Over").Active && !Card("Enter").Active);
        // Comes last, because Event and Card need the event to be there.
        Then("it is gone", () => Tell(new RemoveEvent { event_id = 1003 }));
    }
}
