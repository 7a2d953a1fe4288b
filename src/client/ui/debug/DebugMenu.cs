using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>
/// Switches and actions for developers. Any object can add its own here; those of a behaviour are removed when it is destroyed. The panel in the developers'
/// console lists them by name.
/// </summary>
public sealed class DebugMenu : Behaviour
{
    public delegate void DebugAction(bool enabled);

    private sealed class Entry(object context, string name, Func<bool, bool> action, bool defaultState)
    {
        public readonly object Context = context;
        public string Name = name;

        /// <summary>Takes the requested state and returns the one to show.</summary>
        public readonly Func<bool, bool> Action = action;
        public readonly bool DefaultState = defaultState;

        /// <summary>Made when the panel is next shown.</summary>
        public DebugButton? Button;

        public bool Is(object context, string? name) => ReferenceEquals(Context, context) && (name == null || Name == name);
    }

    private static readonly List<Entry> s_objects = [];

    /// <summary>Raised before an action opens something in the console's place: the console closes.</summary>
    public static readonly ZorthEvent OnRoomWanted = new();

    [Bound] private SceneObject m_buttonPrefab = null!;

    public static void AddToggle(object context, string name, bool defaultState, DebugAction action) => Add(new Entry(context, name, state =>
    {
        action(state);
        return state;
    }, defaultState));

    /// <param name="wantsRoom">Whether the console closes first.</param>
    public static void AddAction(object context, string name, Action action, bool wantsRoom = false) => Add(new Entry(context, name, _ =>
    {
        if (wantsRoom)
            OnRoomWanted.Invoke();
        action();
        return true;
    }, true));

    private static void Add(Entry entry)
    {
        s_objects.Add(entry);
        (entry.Context as Behaviour)?.AtEnd(() => RemoveWhere(e => e == entry));
    }

    /// <summary>Removes an object's entries: all of them, or only those of that name.</summary>
    public static void Remove(object context, string? name = null) => RemoveWhere(entry => entry.Is(context, name));

    public static void RemoveAll() => RemoveWhere(_ => true);

    private static void RemoveWhere(Predicate<Entry> goes)
    {
        for (var i = s_objects.Count - 1; i >= 0; i--)
        {
            var entry = s_objects[i];
            if (!goes(entry))
                continue;
            s_objects.RemoveAt(i);
            if (entry.Button.IsAlive())
                entry.Button.Object.Destroy();
        }
    }

    public static bool Has(object context, string? name = null) => s_objects.Exists(entry => entry.Is(context, name));

    /// <summary>Changes the state that a switch shows, without running its action.</summary>
    public static void SetToggled(string name, bool toggled)
    {
        if (s_objects.Find(entry => entry.Name == name)?.Button is { } button)
            button.ActiveState = toggled;
    }

    public static void Rename(object context, string oldName, string newName)
    {
        if (s_objects.FindLast(entry => entry.Is(context, oldName)) is not { } found)
            return;
        found.Name = newName;
        found.Button?.Name = newName;
    }

    /// <summary>Shows only the entries whose names contain the text.</summary>
    public static void Filter(string text)
    {
        foreach (var entry in s_objects)
        {
            if (entry.Button.IsAlive())
                entry.Button.Object.Active = entry.Name.Contains(text, StringComparison.CurrentCultureIgnoreCase);
        }
    }

    /// <summary>If exactly one entry is shown, presses it and returns its name; otherwise returns null.</summary>
    public static string? PressOnly()
    {
        if (s_objects.Where(entry => entry.Button.IsAlive() && entry.Button.Object.Active).Take(2).ToList() is not [var only])
            return null;
        only.Button!.OnClick();
        return only.Name;
    }

    protected override void OnEnable()
    {
        RemoveWhere(entry => !entry.Context.IsAlive());
        s_objects.Sort((a, b) => string.Compare(b.Name, a.Name, StringComparison.CurrentCulture));
        for (var i = s_objects.Count - 1; i >= 0; i--)
        {
            var entry = s_objects[i];
            if (!entry.Button.IsAlive())
            {
                var made = m_buttonPrefab.CopyDetached(entry.Name);
                made.Active = true;
                entry.Button = made.Require<DebugButton>();
                entry.Button.Prepare(entry.Name, entry.Action, entry.DefaultState);
            }
            entry.Button.Object.SetParent(Object);
            entry.Button.Object.MoveLast();
        }
    }
}
