using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Events;

/// <summary>Adds the banners of events to the harbour's list, and removes them again.</summary>
public sealed class EventTodos : Behaviour
{
    private readonly Dictionary<uint, EventTodoEntry> m_eventTodoEntries = [];

    private static bool IsUnlocked => StaticData.IsUnlocked(CaptainRow.ClientUnlock.EVENTS, (int)Captain.Level);

    private static bool HasBanner(TimedEvent e) => e.ClientData.banner_modes.Contains(e.State);

    protected override void OnCreate()
    {
        this.Listen(EventController.EventAdded, Update);
        this.Listen(EventController.EventUpdated, Update);
        this.Listen(EventController.EventRemoved, Remove);
        this.Listen(QuestsController.OnQuestChanged, quest =>
        {
            // A quest change only refreshes a banner that is already there; it doesn't create one.
            if (m_eventTodoEntries.ContainsKey(quest.event_id) && EventController.Instance?.Events.GetValueOrDefault(quest.event_id) is { } e)
                Update(e);
        });
        this.Listen(Captain.OnCaptainLevelChanged, () =>
        {
            // The loop runs over a copy, so it stays valid if the events change meanwhile.
            foreach (var e in EventController.Instance?.Events.Values.ToArray() ?? [])
            {
                if (!m_eventTodoEntries.ContainsKey(e.EventID))
                    Update(e);
            }
        });
    }

    private void Update(TimedEvent e)
    {
        if (!IsUnlocked || !HasBanner(e))
            Remove(e.EventID);
        else if (m_eventTodoEntries.TryGetValue(e.EventID, out var entry))
            entry.Refresh(e);
        else
            TodoController.Instance?.AddEntry(m_eventTodoEntries[e.EventID] = EventTodoEntry.Create(e));
    }

    private void Remove(uint id)
    {
        // An ID without an entry is ignored, so Update can call this for events that never had a
        // banner.
        if (m_eventTodoEntries.Remove(id, out var entry))
            TodoController.Instance?.RemoveEntry(entry);
    }
}
