/*
 * Keeps the entries in order of priority and plays their animations one after another. AddEntry
 * only queues an entry; UpdateState moves the queue into the visible list, prepares the new
 * entries and starts AnimateAll. It runs once the map is shown, when the harbour becomes visible
 * again or when the last dialog closes, while a hidden harbour or a new dialog stops the
 * animations.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>The harbour's list of things that wait for the player. Features add entries; these appear as soon as nothing covers the harbour.</summary>
public sealed class TodoController : SingletonBehaviour<TodoController>
{
    [Bound] private RectTransform m_list = null!;
    private readonly List<TodoEntry> m_entries = [];
    private readonly List<TodoEntry> m_entriesToBeAdded = [];

    private static bool IsMapShown => Account.Current.IsMapShown;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen(HubView.OnHubVisibilityChanged, visible =>
        {
            if (visible)
                UpdateState();
            else
                StopAnimations();
        });
        this.Listen(DialogManager.OnAllDialogsPopped, () =>
        {
            if (IsOn)
                UpdateState();
        });
        this.Listen(DialogManager.OnDialogPushed, () =>
        {
            if (IsOn)
                StopAnimations();
        });
    }

    protected override void OnStart() => StartRoutine(WaitForMap());

    private IEnumerator WaitForMap()
    {
        yield return Wait.Until(() => IsMapShown);
        UpdateState();
    }

    public void AddEntry(TodoEntry entry)
    {
        m_entriesToBeAdded.Add(entry);
        ShowNews();
    }

    /// <summary>Shows new entries and lets all of them animate their changes: now, or as soon as nothing covers the harbour.</summary>
    public void ShowNews()
    {
        if (IsOn && DialogManager.Instance is not { DialogsInStack: > 0 } && IsMapShown)
            UpdateState();
    }

    public void RemoveEntry(TodoEntry entry)
    {
        // The entry may be shown or still queued, so both lists are cleared of it before its
        // object goes.
        m_entries.Remove(entry);
        m_entriesToBeAdded.Remove(entry);
        if (entry.IsAlive())
            entry.Object.Destroy();
    }

    private void UpdateState()
    {
        // The batch is kept in an array because Prepare needs it again after the layout, when the
        // queue is already empty.
        var added = m_entriesToBeAdded.ToArray();
        m_entriesToBeAdded.Clear();
        foreach (var entry in added)
        {
            // An entry goes before the first one with a higher number, so equal priorities keep
            // the order in which they were added. With 1, 3, 5 shown, another 3 gets index 2. The
            // object gets the same index under m_list.
            var index = m_entries.FindIndex(shown => shown.Priority > entry.Priority);
            if (index < 0)
                index = m_entries.Count;
            m_entries.Insert(index, entry);
            entry.Object.SetParent(m_list.Object, index: index);
            entry.Object.Active = true;
        }
        Layout.RebuildNow(m_list.Object);
        foreach (var entry in added)
            entry.Prepare();
        StopAnimations();
        if (IsOn)
            StartRoutine(AnimateAll());
    }

    private IEnumerator AnimateAll()
    {
        // Iterates over a copy, since entries can be added or removed while this waits for an
        // animation.
        foreach (var entry in m_entries.ToArray())
        {
            if (entry is { IsOn: true })
                yield return entry.StartRoutine(entry.AnimateProgress());
        }
    }

    private void StopAnimations()
    {
        // AnimateAll runs on this object but each AnimateProgress on its entry, so both have to be
        // stopped.
        StopAllRoutines();
        foreach (var entry in m_entries)
            entry.StopAllRoutines();
    }
}
