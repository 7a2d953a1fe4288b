using System.Globalization;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>Keeps the timed events that the server announces, and sends requests about them.</summary>
[UpdateOrder(UpdateOrders.Offers)]
public sealed class EventController : SingletonBehaviour<EventController>
{
    public static readonly ZorthEvent<TimedEvent> EventAdded = new();
    public static readonly ZorthEvent<TimedEvent> EventUpdated = new();
    /// <summary>Raised with the event's id.</summary>
    public static readonly ZorthEvent<uint> EventRemoved = new();

    public Dictionary<uint, TimedEvent> Events { get; } = [];

    protected override void OnEnable()
    {
        this.Listen<AddEvent>(OnAddEvent);
        this.Listen<UpdateEvent>(OnUpdateEvent);
        this.Listen<RemoveEvent>(OnRemoveEvent);
        this.Listen<TicketTimer>(OnTicketTimer);
        this.Listen<EventBigKeyRewardProgress>(OnEventBigKeyRewardProgress);
        this.Listen(LocalNotifications.OnGather, AddEventLocalNotificatinsToQueue);
    }

    private void OnAddEvent(AddEvent msg)
    {
        if (Events.ContainsKey(msg.event_id))
        {
            Log.Error($"AddEvent received for event {msg.event_id} that already exists!");
            return;
        }
        var added = new TimedEvent(msg);
        // The texts are loaded before listeners hear of the event.
        LoadLocalisationCSV(added.ClientData.localisations);
        LoadLocalisationCSV(added.ClientData.game_mode_data?.localisation_csv);
        LoadLocalisationCSV(added.ClientData.progression_data?.localisation_csv);
        LoadLocalisationCSV(added.ClientData.spending_data?.localisation_csv);
        Events[added.EventID] = added;
        EventAdded.Invoke(added);
    }

    /// <summary>Finds the event that a message is about; if there is none, logs that with the message's name and returns null.</summary>
    private TimedEvent? Find(uint id, string message)
    {
        if (Events.TryGetValue(id, out var found))
            return found;
        Log.Error($"{message} received for event {id} that doesn't exist!");
        return null;
    }

    private void OnUpdateEvent(UpdateEvent msg)
    {
        if (Find(msg.event_id, nameof(UpdateEvent)) is not { } existing)
            return;
        (existing.State, existing.StateEndFrame) = (msg.state, msg.state_end_frame);
        EventUpdated.Invoke(existing);
    }

    private void OnRemoveEvent(RemoveEvent msg)
    {
        if (Find(msg.event_id, nameof(RemoveEvent)) == null)
            return;
        Events.Remove(msg.event_id);
        EventRemoved.Invoke(msg.event_id);
    }

    private void OnTicketTimer(TicketTimer msg)
    {
        if (Find(msg.event_id, nameof(TicketTimer)) is not { } existing)
            return;
        existing.TicketTimerFrame = msg.frame;
        EventUpdated.Invoke(existing);
    }

    private void OnEventBigKeyRewardProgress(EventBigKeyRewardProgress msg)
    {
        if (Find(msg.event_id, nameof(EventBigKeyRewardProgress)) is not { } existing)
            return;
        existing.BigKeyRewardProgress = msg.progress;
        EventUpdated.Invoke(existing);
    }

    public static void LoadLocalisationCSV(string? text)
    {
        if (!string.IsNullOrWhiteSpace(text))
            Localization.Instance.Load(Guid.NewGuid().ToString(), _ => text, true);
    }

    private static string SeenKey(TimedEvent e) => string.Create(CultureInfo.InvariantCulture, $"events.event_{e.EventID}_seen");

    /// <summary>Whether the player has seen the event's information pages.</summary>
    public static bool InfoSeen(TimedEvent e) => ZorthPrefs.GetInt(SeenKey(e)) == 1;

    public static void SetInfoSeen(TimedEvent e) => ZorthPrefs.SetInt(SeenKey(e), 1);

    /// <summary>Returns a quest of the event whose reward can be claimed; null if there is none.</summary>
    public static Quest? FindClaimableQuest(TimedEvent e) => e.ClientData.progression_data?.quest_progression != true ? null
        : QuestsController.EventQuests.Find(quest => quest.event_id == e.EventID && QuestsController.IsClaimable(quest));

    /// <summary>Whether the player has spent enough keys for the event's big reward.</summary>
    public static bool IsBigRewardReady(TimedEvent e) =>
        e is { State: not EventState.State.ANNOUNCED, ClientData.progression_data.key_progression: { } keys } && e.BigKeyRewardProgress >= keys.big_reward.key_req;

    public static bool HasClaimableRewards(TimedEvent e) => FindClaimableQuest(e) != null || IsBigRewardReady(e);

    /// <summary>Buys one of the event's rewards for keys.</summary>
    /// <param name="bought">Called when the player had enough keys.</param>
    public static void BuyEventKeyReward(TimedEvent e, int rewardIndex, Action bought)
    {
        var keys = e.ClientData.progression_data!.key_progression;
        var need = keys.rewards[rewardIndex].key_req;
        ZorthResources.Spend(() =>
        {
            bought();
            RealtimeConnection.Send(new BuyEventKeyReward { event_id = e.EventID, reward_index = (uint)rewardIndex });
            // Spent keys also count towards the big reward.
            e.BigKeyRewardProgress += need;
            EventUpdated.Invoke(e);
        }, null, new Price(keys.key_resource, need));
    }

    public static void ClaimEventBigKeyReward(TimedEvent e)
    {
        AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
        RealtimeConnection.Send(new ClaimEventBigKeyReward { event_id = e.EventID });
        e.BigKeyRewardProgress -= e.ClientData.progression_data!.key_progression.big_reward.key_req;
        EventUpdated.Invoke(e);
    }

    /// <summary>Adds reminders of events that begin or end, and of tickets that are full, while the player is away.</summary>
    public void AddEventLocalNotificatinsToQueue()
    {
        if (RealtimeConnection.Instance is not { } connection || !ZorthOptions.GetBool("notifications.events"))
            return;
        var now = GameTime.LocalNow.DateTime;
        void Enqueue(string id, DateTime at)
        {
            if (at > now)
                LocalNotifications.Enqueue(LocalNotifications.TextFor(id), at);
        }
        foreach (var e in Events.Values)
        {
            var end = now.AddSeconds(Math.Ceiling(connection.SecondsTo(e.StateEndFrame)));
            if (e.State == EventState.State.ANNOUNCED)
                Enqueue("LOCAL_NOTIFICATION_EVENT_STARTED", end);
            if (e.State != EventState.State.ACTIVE)
                continue;
            Enqueue("LOCAL_NOTIFICATION_EVENT_ENDING_2H", end.AddHours(-2));
            if (SecondsToFullTickets(e, connection) is { } wait && now.AddSeconds(Math.Ceiling(wait)) is var full && full < end)
                Enqueue("LOCAL_NOTIFICATION_EVENT_TICKETS_FULL", full);
        }
    }

    private static double? SecondsToFullTickets(TimedEvent e, RealtimeConnection connection)
    {
        if (e.ClientData.spending_data?.ticket_spending is not { } tickets || tickets.free_timer == 0)
            return null;
        var missing = (int)tickets.free_cap - ZorthResources.Get(tickets.ticket_resource);
        if (missing < 1)
            return null;
        double wait = e.TicketTimerFrame is { } frame ? connection.SecondsTo(frame) : 0;
        if (wait < 0 && missing == 1)
            wait = tickets.free_timer;
        return missing >= 2 ? wait + (missing - 1) * tickets.free_timer : wait;
    }

    /// <summary>Asks the server for a bundle of tickets. The caller has already changed the balances.</summary>
    public static void BuyTickets(uint eventID, uint bundle) => RealtimeConnection.Send(new BuyEventTickets { event_id = eventID, bundle_index = bundle });
}
