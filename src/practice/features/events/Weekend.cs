using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Phase = Zorth.Proto.EventState.State;

namespace Zorth.Practice;

/// <summary>Runs the event from Friday to Sunday: it is announced a day before, and rewards can be claimed for a day after it.</summary>
[HubOrder(HubStep.Weekend)]
public sealed class Weekend : Feature
{
    private const ResourceType.Type KeyResource = ResourceType.Type.EVENT_TOKEN;
    private const ResourceType.Type TicketResource = ResourceType.Type.SC_EVENT_TICKET;

    /// <summary>Added to an item's id where the client expects the id of a bundle.</summary>
    private const uint ItemBundleOffset = 10_000_000;

    /// <summary>How long before its start the event is announced, and how long after its end it is still shown.</summary>
    private static readonly TimeSpan s_margin = TimeSpan.FromDays(1);

    /// <summary>Pages that explain the event, with the text id of each one's title.</summary>
    private static readonly (string Icon, string TitleId)[] s_pages = [("resources/event_key", "EVENT_KEYS"), ("models/hoard", "EVENT_HOARD"), ("signs/calendar", "EVENT_WEEKEND")];

    /// <summary>Icons of the store's key packs, from the smallest on.</summary>
    private static readonly string[] s_keyPackIcons = ["resources/event_keys_few", "resources/event_keys_many", "resources/event_keys_chest"];

    /// <summary>A start with a clock that is ahead may finish two events: the present one, and one that the wrong time brings.</summary>
    private const int MaxFinished = 2;

    /// <summary>The event and phase that the client was last sent.</summary>
    private (uint Id, Phase Phase)? m_sent;

    private WeekendState State => Account.Get<WeekendState>();

    private Wallet Wallet => Get<Wallet>();

    private bool IsUnlocked => CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp) >= WeekendEvent.FirstCaptainLevel;

    private static Phase PhaseAt(WeekendEvent weekend, DateTimeOffset time) =>
        time < weekend.Start ? Phase.ANNOUNCED : time < weekend.End ? Phase.ACTIVE : Phase.ENDED;

    /// <summary>The event that is shown now, from its announcement to a day after its end; null from Tuesday to Wednesday.</summary>
    private WeekendEvent? Current
    {
        get
        {
            var weekend = WeekendEvent.OfWeek(UtcNow - s_margin);
            return UtcNow >= weekend.Start - s_margin && UtcNow < weekend.End + s_margin ? weekend : null;
        }
    }

    /// <summary>The event with this id if its battles can be fought now; else null.</summary>
    private WeekendEvent? FindRunning(uint id) => Current is { } weekend && weekend.Id == id && IsUnlocked && weekend.IsOpenAt(UtcNow) ? weekend : null;

    protected internal override void Start()
    {
        On<BuyEventTickets>(BuyTickets);
        On<BuyEventKeyReward>(BuyPrize);
        On<ClaimEventBigKeyReward>(message =>
        {
            if (message.event_id == State.Id && State.SpentKeys >= WeekendEvent.GreatPrizeKeys)
            {
                State.SpentKeys -= WeekendEvent.GreatPrizeKeys;
                GiveGreatPrize();
            }
            SendProgress();
        });
    }

    protected internal override void EnterHub()
    {
        m_sent = null;
        Advance(isEntering: true);
    }

    /// <summary>Gives the quests of an event that has begun since: who goes from battle to battle over midnight fights for them at once. All else waits for the harbour.</summary>
    protected internal override void EnterBattle()
    {
        if (!IsUnlocked || Current is not { Mode: null } weekend || State.Id != weekend.Id || State.IsStarted || !weekend.IsOpenAt(UtcNow))
            return;
        GiveQuestsOrTickets(weekend);
        Get<Quests>().SendQuests();
    }

    protected internal override void Step()
    {
        if (Session.IsInHarbour)
            Advance(isEntering: false);
    }

    /// <summary>Begins and ends the event by the clock, adds tickets that are due, and sends the client what has changed.</summary>
    /// <param name="isEntering">True if the player is just entering the harbour.</param>
    private void Advance(bool isEntering)
    {
        var weekend = IsUnlocked ? Current : null;
        if (State.Id != 0 && State.Id != weekend?.Id)
            Finish();
        if (weekend == null)
            return;
        var phase = PhaseAt(weekend, UtcNow);
        State.Id = weekend.Id;
        if (phase == Phase.ACTIVE && !State.IsStarted)
        {
            GiveQuestsOrTickets(weekend);
            // On entering the harbour the quests are sent anyway.
            if (!isEntering)
                Get<Quests>().SendQuests();
        }
        var mustSendTickets = phase == Phase.ACTIVE && weekend.Mode != null && AddDueTickets();
        if (m_sent == null)
        {
            m_sent = (weekend.Id, phase);
            Send(Describe(weekend, phase));
            SendProgress();
            mustSendTickets = true;
        }
        else if (m_sent.Value.Phase != phase)
        {
            m_sent = (weekend.Id, phase);
            Send(new UpdateEvent { event_id = weekend.Id, state = phase, state_end_frame = EndFrameOf(weekend, phase) });
            if (phase == Phase.ENDED)
                Get<Quests>().SendQuests();
            mustSendTickets = true;
        }
        if (mustSendTickets && weekend.Mode != null && phase == Phase.ACTIVE)
            SendTickets();
    }

    /// <summary>Starts the event for the player: gives its quests or, if it has battles of its own, a full set of tickets.</summary>
    private void GiveQuestsOrTickets(WeekendEvent weekend)
    {
        State.IsStarted = true;
        if (State.Finished.Remove(weekend.Id, out var quests))
            Get<Quests>().ReturnEventQuests(quests);
        else if (weekend.Mode == null)
            Get<Quests>().AddEventQuests(weekend.Id, World.Quests.OfCategory(QuestCategory.Category.EVENT_QUEST));
        else if (WeekendEvent.MaxTickets - Wallet[TicketResource] is > 0 and var missing)
            Wallet.Add(TicketResource, missing);
        State.TicketsSince = UtcNow;
    }

    /// <summary>Ends the player's event: gives the rewards that weren't claimed, and removes its quests.</summary>
    private void Finish()
    {
        var id = State.Id;
        var quests = Get<Quests>().RemoveEventQuests(id);
        if (State.IsStarted)
            State.Finished[id] = quests;
        foreach (var old in State.Finished.Keys.OrderDescending().Skip(MaxFinished).ToArray())
            State.Finished.Remove(old);
        // The player may have earned it more than once. Keys beyond that count towards the next one: few can spend enough in one event.
        for (; State.SpentKeys >= WeekendEvent.GreatPrizeKeys; State.SpentKeys -= WeekendEvent.GreatPrizeKeys)
            GiveGreatPrize();
        (State.Id, State.IsStarted) = (0, false);
        if (m_sent?.Id == id)
            Send(new RemoveEvent { event_id = id });
        m_sent = null;
        Wallet.SendBalances();
    }

    private void GiveGreatPrize() => Get<PlayerInventory>().Give(BaseItemRow.GetRow<BaseItemRow>(WeekendEvent.GreatPrize)!.ID);

    /// <summary>Adds the free tickets that are due. Returns true if there were any.</summary>
    private bool AddDueTickets()
    {
        var (tickets, since) = WeekendEvent.TicketsAt(Wallet[TicketResource], State.TicketsSince, UtcNow);
        State.TicketsSince = since;
        if (tickets <= Wallet[TicketResource])
            return false;
        Wallet.Add(TicketResource, tickets - Wallet[TicketResource]);
        return true;
    }

    private void SendTickets()
    {
        Wallet.SendBalances();
        if (Wallet[TicketResource] < WeekendEvent.MaxTickets)
            Send(new TicketTimer { event_id = State.Id, frame = Session.FrameAt(State.TicketsSince + WeekendEvent.TicketInterval) });
    }

    private void SendProgress()
    {
        if (m_sent != null)
            Send(new EventBigKeyRewardProgress { event_id = State.Id, progress = State.SpentKeys });
        Wallet.SendBalances();
    }

    /// <summary>Returns the frame in which a phase of the event ends.</summary>
    private uint EndFrameOf(WeekendEvent weekend, Phase phase) => Session.FrameAt(phase switch
    {
        Phase.ANNOUNCED => weekend.Start,
        Phase.ACTIVE => weekend.End,
        _ => weekend.End + s_margin,
    });

    private static ArenaRules RulesOf(WeekendEvent weekend)
    {
        var rules = weekend.Mode switch
        {
            "point" => BattleRules.PointControl(),
            "flags" => BattleRules.CaptureTheFlag,
            _ => BattleRules.Deathmatch,
        };
        if (weekend.Mode == null)
            return rules;
        // Makes the results show the keys beside the usual rewards.
        rules.rewards.AddRange(rules.Rewards());
        rules.rewards.Add(new ArenaRules.Reward
        {
            source_formula = ArenaRules.Reward.SourceFormula.CONTRIB,
            resource = KeyResource,
            multiplier = 1,
            display_location = ArenaRules.Reward.DisplayLocation.CENTER_SPINNER,
        });
        return rules;
    }

    /// <summary>Returns the rules of the event's battles; null if no event with this id is running.</summary>
    public ArenaRules? RulesOf(uint id) => FindRunning(id) is { } weekend ? RulesOf(weekend) : null;

    /// <summary>Whether the player has the ticket that a battle of this event costs. True for events without tickets.</summary>
    public bool CanFight(uint id)
    {
        if (FindRunning(id) is not { Mode: not null })
            return true;
        AddDueTickets();
        return Wallet[TicketResource] > 0;
    }

    /// <summary>Takes the ticket that a battle of this event costs, if any. Called once the player is in the battle, so that one that never loads costs nothing.</summary>
    public void PayTicket(uint id)
    {
        if (FindRunning(id) is not { Mode: not null })
            return;
        AddDueTickets();
        // While the player had all tickets, none was due; the wait for the next one begins now.
        if (Wallet[TicketResource] >= WeekendEvent.MaxTickets)
            State.TicketsSince = UtcNow;
        Wallet.Add(TicketResource, -1);
    }

    /// <summary>Returns the number of keys that a battle of this event gives; 0 for other battles.</summary>
    public int KeysFor(uint? id, bool hasWon) => id is { } eventId && eventId == State.Id && WeekendEvent.OfWeek(UtcNow - s_margin) is { Mode: not null } weekend && weekend.Id == eventId
        ? hasWon ? WeekendEvent.KeysForVictory : WeekendEvent.KeysForDefeat : 0;

    private void BuyTickets(BuyEventTickets message)
    {
        if (m_sent?.Id == message.event_id && message.bundle_index < WeekendEvent.Shop.Count && WeekendEvent.Shop[(int)message.bundle_index] is var offer
            && (offer.Type == KeyResource || FindRunning(message.event_id) is { Mode: not null }) && Wallet.HasRoom(offer.Type) && Wallet.Pay(ResourceType.Type.HC, offer.Pearls))
            Wallet.AddReward(offer.Type, offer.Amount);
        Wallet.SendBalances();
    }

    private void BuyPrize(BuyEventKeyReward message)
    {
        if (m_sent is { Phase: not Phase.ANNOUNCED } sent && sent.Id == message.event_id && message.reward_index < WeekendEvent.Prizes.Count
            && WeekendEvent.Prizes[(int)message.reward_index] is var prize && Wallet[KeyResource] >= prize.Keys)
        {
            Wallet.Add(KeyResource, -prize.Keys);
            State.SpentKeys += (uint)prize.Keys;
            // A stack of a resource is paid out at once, not stored as a chest.
            if (BaseItemRow.GetRow<ItemBoxRow>(prize.Item) is { IsResourceStack: true } stack)
                Get<PlayerInventory>().GiveLoot(ChestContents.Draw(World.Tables, stack.ContentDescription, Get<PlayerInventory>().Progress, Session.Random), [], []);
            else
                Get<PlayerInventory>().Give(BaseItemRow.GetRow<BaseItemRow>(prize.Item)!.ID);
        }
        SendProgress();
    }

    private AddEvent Describe(WeekendEvent weekend, Phase state)
    {
        var rules = RulesOf(weekend);
        var mode = BattleRules.ModeOf(rules);
        var data = new EventClientData
        {
            event_name = weekend.Mode == null ? "MT_TIDE_OF_KEYS" : "MT_WEEKEND_REGATTA",
            event_game_mode_info = mode switch { "point" => "GAME_MODE_POINT_CONTROL", "flags" => "GAME_MODE_CAPTURE_THE_FLAG", _ => "GAME_MODE_TEAM_DEATHMATCH" },
            event_icon = "resources/event_key",
            top_background = mode switch { "point" => "modes/point", "flags" => "modes/flags", _ => "modes/sink" },
            bottom_background = "",
            gradient = "",
            info_available_announcement = true,
            banner_text = weekend.Mode == null ? "MT_TIDE_OF_KEYS" : "MT_WEEKEND_REGATTA",
            banner_background_image = "",
            show_in_battle_menu = true,
            direct_to_queue = false,
            use_top_rewards_dialog = true,
            min_level = WeekendEvent.FirstCaptainLevel,
            game_mode_data = new EventClientData.GameModeModuleClientData
            {
                arena_rules = rules,
                description = mode switch { "point" => "MI_POINT_CONTROL_INFO", "flags" => "MI_CAPTURE_THE_FLAG_INFO", _ => "MI_DEATHMATCH_INFO" },
                fleeting = true,
            },
            progression_data = new EventClientData.ProgressionModuleClientData
            {
                quest_progression = weekend.Mode == null,
                key_progression = new EventClientData.KeyProgression
                {
                    key_resource = KeyResource,
                    big_reward = MakeReward(WeekendEvent.GreatPrizeKeys, WeekendEvent.GreatPrize, "MT_LOST_HOARD"),
                    big_reward_icon = "models/hoard",
                    fluff_text = "MT_LOST_HOARD",
                    progress_text = "MI_KEYS_COUNT",
                },
            },
            spending_data = new EventClientData.SpendingModuleClientData
            {
                key_spending = new EventClientData.KeySpending { key_resource = KeyResource, shop_title = "MT_MORE_KEYS", shop_fluff = "MI_MORE_KEYS" },
            },
        };
        data.rewards.AddRange(WeekendEvent.Prizes.Select(prize => prize.Item).Append(WeekendEvent.GreatPrize).Reverse().Take(4).Select(item => new EventClientData.Reward { reward = item }));
        data.banner_modes.AddRange([Phase.ANNOUNCED, Phase.ACTIVE, Phase.ENDED]);
        data.event_info.AddRange(s_pages.Select(page => new EventClientData.EventInfo { icon = page.Icon, title = page.TitleId, description = page.TitleId + "_TEXT" }));
        data.game_mode_data.map_rotation.AddRange(Get<Events>().MapsFor(rules).Select(map => map.ID));
        data.progression_data.key_progression.rewards.AddRange(WeekendEvent.Prizes.Select(prize => MakeReward(prize.Keys, prize.Item, null)));
        if (weekend.Mode != null)
        {
            data.spending_data.ticket_spending = new EventClientData.TicketSpending
            {
                ticket_resource = TicketResource,
                free_cap = WeekendEvent.MaxTickets,
                free_timer = (uint)WeekendEvent.TicketInterval.TotalSeconds,
                shop_title = "MT_MORE_TICKETS",
                shop_fluff = "MI_MORE_TICKETS",
                shop_next_free_text = "MI_NEXT_TICKET",
            };
            data.spending_data.ticket_spending.purchasables.AddRange(MakeOffers(TicketResource));
        }
        data.spending_data.key_spending.purchasables.AddRange(MakeOffers(KeyResource));
        // The store for real money has packs with keys too.
        foreach (var (pack, icon) in StaticData.IAPs.Where(row => StaticData.Bundles.FirstOrDefault(bundle => bundle.BundleID == row.BundleID)?.GetResource(KeyResource) > 0).Zip(s_keyPackIcons))
            data.spending_data.key_spending.purchasables.Add(new EventClientData.Purchasable { iap_id = pack.ID, icon = icon, glow_colour = 0xFFE08AFF });
        return new AddEvent { event_id = weekend.Id, state = state, state_end_frame = EndFrameOf(weekend, state), client_data = data };
    }

    private static EventClientData.KeyProgression.Reward MakeReward(int keys, string item, string? label) =>
        new() { key_req = (uint)keys, bundle_id = ItemBundleOffset + BaseItemRow.GetRow<BaseItemRow>(item)!.ID, label = label };

    /// <summary>Makes the shop's offers of keys or of tickets.</summary>
    private static IEnumerable<EventClientData.Purchasable> MakeOffers(ResourceType.Type type)
    {
        foreach (var (i, offer) in WeekendEvent.Shop.Index())
        {
            if (offer.Type != type)
                continue;
            yield return new EventClientData.Purchasable
            {
                icon = type == KeyResource ? "resources/event_key_offer" : offer.Amount > 1 ? "resources/event_tickets_many" : "resources/event_ticket_offer",
                glow_colour = 0xFFE08AFF,
                bundle_index = (uint)i,
                ticket_amount = (uint)offer.Amount,
                cost_currency = ResourceType.Type.HC,
                cost = (uint)offer.Pearls,
                icon_scale = offer.Amount > 1 ? 1 : 0.8f,
            };
        }
    }
}
