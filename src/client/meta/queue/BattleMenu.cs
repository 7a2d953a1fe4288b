/*
 * Keeps one entry per listed event in a dictionary keyed by event id, in step with the event
 * controller. OnStart subscribes and then passes the events that already exist through AddEvent,
 * so early and late events are handled alike. Adding an entry only gives it a place; RefreshShown
 * decides whether it is visible, so an event can have an entry that stays hidden until an update,
 * a new day or a new captain level.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Queues;

/// <summary>The menu of battles: ranked ones, custom ones, and an entry for each event.</summary>
public sealed class BattleMenu : Dialog
{
    public const string CasualEventButtonName = "CasualBattleEventEntry";

    private const float Margin = 60;

    [Bound] private SceneObject m_modes = null!;
    [Bound] private SceneObject m_eventPrefab = null!;
    private readonly Dictionary<uint, BattleMenuEntryEvent> m_events = [];

    [Door("battle-menu")]
    private static void Open() => Create().Show();

    public static BattleMenu Create() => GetInstance<BattleMenu>(DialogAssets.Require("BattleMenu"));

    protected override void OnStart()
    {
        this.Listen(EventController.EventAdded, AddEvent);
        this.Listen(EventController.EventRemoved, RemoveEvent);
        this.Listen(EventController.EventUpdated, EventUpdated);
        this.Listen(Account.Current.OnNewDay, RefreshShown);
        this.Listen(Captain.OnCaptainLevelChanged, RefreshShown);
        foreach (var e in EventController.Instance?.Events.Values.ToList() ?? [])
            AddEvent(e);
        RefreshShown();
    }

    protected override void OnLateUpdate()
    {
        // Shrinks the row of entries to fit between the margins but never enlarges it: a dialog
        // 1000 wide and a row of 1100 give (1000 - 120) / 1100 = 0.8. The inner Max avoids a
        // division by zero while the row has no width.
        var scale = Math.Min(1, (Object.Rect.Width - 2 * Margin) / Math.Max(m_modes.Rect.Width, 1));
        m_modes.Transform.LocalScale = new System.Numerics.Vector3(scale, scale, 1);
    }

    private void EventUpdated(TimedEvent e) => RefreshShown();

    private void AddEvent(TimedEvent e)
    {
        if (!TodaysBattles.IsListed(e))
            return;
        var entry = m_eventPrefab.Copy(m_modes).Require<BattleMenuEntryEvent>();
        // An event that is added again replaces its earlier entry instead of standing in the menu
        // twice.
        if (m_events.Remove(e.EventID, out var old))
            old.Object.Destroy();
        m_events[e.EventID] = entry;
        entry.Prepare(e);
        if (e.IsRegular)
        {
            if (entry.IsCasual)
                entry.Object.Name = CasualEventButtonName;
            // A regular event takes the place of the ranked entry and so pushes it back by one.
            // Without a ranked entry it goes to the last place but one.
            var ranked = m_modes.GetInChildren<BattleMenuEntryRanked>(true)?.Object;
            entry.Object.SiblingIndex = ranked != null ? ranked.SiblingIndex : m_modes.Children.Count - 2;
        }
        else
        {
            // Sorted by id, the highest first, whatever the order in which the events came.
            entry.Object.SiblingIndex = m_events.Values.Count(other => other.Event is { IsRegular: false } special && special.EventID > e.EventID);
        }
        RefreshShown();
    }

    private void RemoveEvent(uint id)
    {
        if (m_events.Remove(id, out var entry))
            entry.Object.Destroy();
        RefreshShown();
    }

    private void RefreshShown()
    {
        // The event is null until Prepare has run, so AddEvent must prepare an entry before it
        // gets here.
        foreach (var entry in m_events.Values)
            entry.Object.Active = TodaysBattles.IsOffered(entry.Event!);
    }
}
