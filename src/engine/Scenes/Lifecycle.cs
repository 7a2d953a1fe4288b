/*
 * Moves components through creation, enabling, disabling and their end, with flags on each that
 * make repeated calls harmless. Switching an object on or off enters through ActiveChanged, which
 * leads to Wake or Sleep; these first collect the components into a borrowed list, so callbacks
 * can change the tree meanwhile. Destroy merely detaches, marks and queues, and EndDoomed does the
 * rest later, while DestroyNow goes through all steps at once. Between the mark and the end,
 * Create and Enable refuse the component.
 */
namespace Zorth.Engine;

/// <summary>
/// Activates, deactivates and destroys objects and calls the callbacks of their components. Activating an object goes over it and all below it twice,
/// parents first: for every OnCreate that hasn't been called, then for every OnEnable.
/// </summary>
internal static class Lifecycle
{
    private static readonly Stack<List<Component>> s_lists = new();
    private static readonly List<object> s_doomed = [];
    /// <summary>
    /// In no order of time; EndDoomed looks at each entry.
    /// </summary>
    private static readonly List<(SceneObject Object, double At)> s_later = [];
    private static int s_wakeIndex;

    public static void ActiveChanged(SceneObject o)
    {
        if (o.Active)
        {
            var rested = o.Rests;
            o.Rests = false;
            if (o.ActiveInScene)
            {
                Placing.Woken(o);
                Wake(o);
            }
            // Must follow Wake: Resume ends every component that isn't enabled by then, which
            // before Wake would be all of them.
            if (rested)
                Resume(o);
        }
        else if (o.Parent?.ActiveInScene ?? o.RootOf != null)
        {
            // The object itself is inactive by now, so the condition asks its parent, or its place
            // among the roots, whether it was active before. Wake compares this time to notice a
            // quick switch off and on.
            o.HiddenAt = GameTime.SeenTime;
            Sleep(o, o.Rests);
        }
        if (o.Parent != null)
            Placing.ChildrenChanged(o.Parent);
    }

    public static void Wake(SceneObject o)
    {
        if (!o.ActiveInScene)
            return;
        // An object that was switched off and on again within one frame has been visible all the time.
        if (o.HiddenAt != GameTime.SeenTime)
            o.ShownAt = GameTime.SeenTime;
        var all = Borrow();
        Collect(o, all);
        Wake(all);
        Return(all);
    }

    /// <summary>
    /// Wakes several roots as one group: OnCreate runs for the components of all of them before the
    /// first OnEnable, so roots can rely on each other there.
    /// </summary>
    public static void Wake(IReadOnlyList<SceneObject> roots)
    {
        var all = Borrow();
        foreach (var root in roots)
        {
            root.ShownAt = GameTime.SeenTime;
            Collect(root, all);
        }
        Wake(all);
        Return(all);
    }

    public static void Wake(Component component)
    {
        Create(component);
        Enable(component);
    }

    /// <summary>
    /// The list is a snapshot, and an earlier callback may have switched off or destroyed a later
    /// component. Create and Enable therefore check each one again.
    /// </summary>
    private static void Wake(List<Component> all)
    {
        foreach (var component in all)
            Create(component);
        foreach (var component in all)
            Enable(component);
    }

    private static void Collect(SceneObject o, List<Component> into)
    {
        if (!o.Active)
            return;
        into.AddRange(o.ComponentList);
        for (var i = 0; i < o.ChildList.Count; i++)
            Collect(o.ChildList[i], into);
    }

    /// <summary>
    /// Doesn't ask whether the component is enabled: one that is switched off still gets OnCreate
    /// when its object becomes active.
    /// </summary>
    private static void Create(Component component)
    {
        if (component.Created || component.Missing || component.Doomed || !component.Object.ActiveInScene || component.Object.Doomed)
            return;
        // Set before the callback, so that OnCreate isn't called twice if it causes another Wake
        // of the same object.
        component.Created = true;
        component.WakeIndex = ++s_wakeIndex;
        if (component is Behaviour behaviour)
        {
            try { behaviour.OnCreate(); }
            catch (Exception e) { Log.Exception(e, behaviour); }
        }
    }

    private static void Enable(Component component)
    {
        if (!component.Created || component.OnEnableCalled || component.Doomed || !component.IsOn || component.Object.Doomed)
            return;
        component.OnEnableCalled = true;
        if (component is not Behaviour behaviour)
            return;
        // Comes before OnEnable, which may switch the component off again: Disable then takes it
        // out of the lists. In the other order it would stay in them.
        UpdateLists.Add(behaviour);
        behaviour.Enable();
    }

    private static void Disable(Component component, bool rests = false)
    {
        // Pairs each OnDisable with one OnEnable. TellDisabled and End can thus both call this for
        // the same component, and the second call does nothing.
        if (!component.OnEnableCalled)
            return;
        component.OnEnableCalled = false;
        if (component is not Behaviour behaviour)
            return;
        UpdateLists.Remove(behaviour);
        behaviour.Disable(rests);
    }

    public static void ComponentSwitched(Component component)
    {
        if (component.Enabled)
        {
            // If an OnCreate switches on a component whose own OnCreate is still to come, the
            // second pass of Wake enables it.
            if (component.Created)
                Enable(component);
        }
        else
        {
            Disable(component);
        }
    }

    /// <summary>Disables the components of an object and all below it. Their routines end, or are suspended if <paramref name="rests"/> is true.</summary>
    public static void Sleep(SceneObject o, bool rests = false)
    {
        var all = Borrow();
        Collect(o, all, false);
        foreach (var component in all)
        {
            // Callbacks may have switched some components on again.
            if (!component.IsOn)
                Disable(component, rests);
        }
        Return(all);
        EndRoutines(o, rests);
    }

    private static void EndRoutines(SceneObject o, bool rests)
    {
        // A callback of Sleep may have activated the object again; its routines then go on.
        if (o.ActiveInScene)
            return;
        if (o.Routines != null)
            Routines.StopAll(o, rests);
        for (var i = 0; i < o.ChildList.Count; i++)
            EndRoutines(o.ChildList[i], rests);
    }

    /// <summary>Resumes routines after a suspension. Components that were switched off meanwhile end for good.</summary>
    private static void Resume(SceneObject o)
    {
        if (o.Routines != null)
            Routines.Resume(o);
        foreach (var component in o.ComponentList)
        {
            if (!component.OnEnableCalled)
                (component as Behaviour)?.EndRest();
        }
        for (var i = 0; i < o.ChildList.Count; i++)
            Resume(o.ChildList[i]);
    }

    /// <summary>Ends a suspension without activating the object again: its components and routines end.</summary>
    public static void EndRest(SceneObject o)
    {
        o.Rests = false;
        var all = Borrow();
        Collect(o, all, false);
        // OnDisable was already called when the suspension began, so just the actions that were
        // kept through it remain to run.
        foreach (var component in all)
            (component as Behaviour)?.EndRest();
        Return(all);
        EndRoutines(o, false);
    }

    /// <summary>
    /// If onlyActive is false, inactive branches are included, since destroying and ending a
    /// suspension concern them too.
    /// </summary>
    private static void Collect(SceneObject o, List<Component> into, bool onlyActive)
    {
        into.AddRange(o.ComponentList);
        for (var i = 0; i < o.ChildList.Count; i++)
        {
            if (!onlyActive || o.ChildList[i].Active)
                Collect(o.ChildList[i], into, onlyActive);
        }
    }

    public static void Destroy(SceneObject o)
    {
        var parent = o.Parent;
        // Read before Detach, which takes the object from its place. DoomedInScene keeps the
        // answer until End clears it.
        var inScene = o.ActiveInScene;
        o.Detach();
        o.DoomedInScene = inScene;
        Doom(o);
        s_doomed.Add(o);
        if (parent != null)
            Placing.ChildrenChanged(parent);
    }

    private static void Doom(SceneObject o)
    {
        o.Doomed = true;
        foreach (var component in o.ComponentList)
            component.Doomed = true;
        for (var i = 0; i < o.ChildList.Count; i++)
            Doom(o.ChildList[i]);
    }

    /// <summary>
    /// A transform can't be destroyed apart from its object. The mark also keeps a component from
    /// being queued twice.
    /// </summary>
    public static void Destroy(Component component)
    {
        if (component.Doomed || component.Missing || component is Transform)
            return;
        component.Doomed = true;
        s_doomed.Add(component);
    }

    /// <summary>
    /// Counts in game time: with 2 seconds at time 10, the object is due in the first EndDoomed at
    /// time 12 or later.
    /// </summary>
    public static void DestroyLater(SceneObject o, float seconds) => s_later.Add((o, GameTime.Time + seconds));

    public static void DestroyNow(SceneObject o) => DestroyNow([o]);

    public static void DestroyNow(IReadOnlyList<SceneObject> all)
    {
        foreach (var o in all)
        {
            // An object that Destroy has queued is already detached and marked, but the loops
            // below still end it now. EndDoomed later finds it missing and does nothing more.
            if (o.Missing || o.Doomed)
                continue;
            var parent = o.Parent;
            var inScene = o.ActiveInScene;
            o.Detach();
            o.DoomedInScene = inScene;
            Doom(o);
            if (parent != null)
                Placing.ChildrenChanged(parent);
        }
        // Every OnDisable in the group comes before the first OnDestroy, so no object is ended
        // while another one is still enabled.
        foreach (var o in all)
            TellDisabled(o);
        foreach (var o in all)
            End(o);
    }

    private static void TellDisabled(SceneObject o)
    {
        var list = Borrow();
        Collect(o, list, false);
        foreach (var component in list)
            Disable(component);
        Return(list);
    }

    private static void End(SceneObject o)
    {
        if (o.Missing)
            return;
        if (o.Routines != null)
            Routines.StopAll(o);
        // Loops over copies of both lists, since OnDestroy may change them.
        foreach (var component in o.ComponentList.ToArray())
            End(component);
        foreach (var child in o.ChildList.ToArray())
            End(child);
        o.DoomedInScene = false;
        o.Missing = true;
    }

    private static void End(Component component)
    {
        if (component.Missing)
            return;
        // Needed for a component that is destroyed alone, as no TellDisabled has preceded it.
        Disable(component);
        // Without an OnCreate there is no OnDestroy, as for a component whose object was never
        // active.
        if (component.Created && component is Behaviour behaviour)
        {
            Routines.StopAll(behaviour);
            behaviour.End();
        }
        // Set last, so the component doesn't count as missing during its own OnDestroy.
        component.Missing = true;
    }

    /// <summary>Destroys all objects and components that were marked for it in this frame.</summary>
    public static void EndDoomed()
    {
        // Runs backwards, so that removing an entry doesn't shift those still to be checked.
        for (var i = s_later.Count - 1; i >= 0; i--)
        {
            if (s_later[i].At > GameTime.Time && !s_later[i].Object.Missing)
                continue;
            var o = s_later[i].Object;
            s_later.RemoveAt(i);
            o.Destroy();
        }
        // Callbacks may destroy more objects; the list then grows and they are handled too.
        for (var i = 0; i < s_doomed.Count; i++)
        {
            if (s_doomed[i] is SceneObject o)
            {
                TellDisabled(o);
                End(o);
            }
            else if (s_doomed[i] is Component component && !component.Missing)
            {
                End(component);
                // The object lives on, so it must drop the component. Until here the component
                // stays in its list, marked as doomed.
                component.Object.ComponentList.Remove(component);
            }
        }
        s_doomed.Clear();
    }

    /// <summary>
    /// A callback may start another walk while a list is still being read, so each walk takes its
    /// own list from the stack.
    /// </summary>
    private static List<Component> Borrow() => s_lists.TryPop(out var list) ? list : [];

    private static void Return(List<Component> list)
    {
        // Emptied so that the pool doesn't keep destroyed components in memory.
        list.Clear();
        s_lists.Push(list);
    }

    /// <summary>
    /// Ends what is already marked or due, then forgets the delayed destructions that are still to
    /// come.
    /// </summary>
    public static void Reset()
    {
        EndDoomed();
        s_later.Clear();
    }
}
