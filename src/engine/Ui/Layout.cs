/*
 * Collects changes to the tree in three queues and works them off in Settle, in rounds, until all
 * are empty. Each round tells parents about changed children, then objects about changed sizes,
 * then rebuilds the dirty layouts; each step may queue work for a later step or the next round. A
 * flag on every queued object keeps it from being queued twice and must be cleared whenever it
 * leaves its queue. The queues belong to the main thread, and calls from other threads return
 * without queuing. Layout groups read the wishes of their children through Min, Preferred and
 * Flexible.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Arranges the children of layout groups, once in each frame. It goes over changed parts of the tree four times: to measure widths (children first), set them
/// (parents first), measure heights and set them. So the width of a text is known before its height is needed.
/// </summary>
public static class Layout
{
    /// <summary>
    /// Bounds the rounds of one Settle, since layouts that keep changing each other would otherwise
    /// loop forever.
    /// </summary>
    private const int MostRounds = 30;

    /// <summary>
    /// Of each pair, the first list takes new entries while the second holds the batch being worked
    /// on. A filled batch list also tells RebuildAll that the layout stage is running.
    /// </summary>
    private static readonly List<RectTransform> s_changed = [], s_changing = [], s_dirty = [], s_placing = [];
    private static readonly List<SceneObject> s_parents = [], s_tellingParents = [];
    /// <summary>
    /// Spare lists for Borrow, so that telling components doesn't allocate a new list each time.
    /// </summary>
    private static readonly Stack<List<Component>> s_lists = new();
    private static readonly Comparison<RectTransform> s_byDepth = (a, b) => Depth(a.Object).CompareTo(Depth(b.Object));
    /// <summary>
    /// A counter instead of a flag, because a rebuild may be started within another; the inner one
    /// must not end the outer one's pass.
    /// </summary>
    private static int s_inPass;

    /// <summary>Whether the layout is being computed. Changes that it makes don't mark anything as dirty.</summary>
    public static bool IsPlacing => s_inPass > 0;

    // Scenes are also built on other threads. Changes there are ignored: Woken handles them when the scene is activated.
    internal static void ChildrenChanged(SceneObject parent)
    {
        if (!MainThread.IsHere)
            return;
        if (!parent.ChildrenQueued)
        {
            parent.ChildrenQueued = true;
            s_parents.Add(parent);
        }
        // The queue only leads to OnChildrenChanged; the new arrangement itself needs the layout
        // to be marked too.
        if (parent.Transform is RectTransform)
            MarkDirty(parent);
    }

    internal static void ParentChanged(SceneObject o)
    {
        Woken(o);
        // Graphics remember their canvas, which may be another one under the new parent.
        ForgetCanvases(o);
    }

    /// <summary>Marks an object as dirty that was activated or moved in the tree, with all below it, since sizes may have changed while it was inactive.</summary>
    internal static void Woken(SceneObject o)
    {
        if (o.Transform is not RectTransform rect)
            return;
        // Set before queuing, so it also counts if the rectangle is already in the queue: its
        // pending visit then covers the whole subtree.
        rect.ChangedBelow = true;
        RectChanged(rect);
    }

    private static void ForgetCanvases(SceneObject o)
    {
        foreach (var component in o.ComponentList)
            (component as Graphic)?.ForgetCanvas();
        for (var i = 0; i < o.ChildList.Count; i++)
            ForgetCanvases(o.ChildList[i]);
    }

    internal static void RectChanged(RectTransform rect)
    {
        if (rect.ChangeQueued || !MainThread.IsHere)
            return;
        rect.ChangeQueued = true;
        s_changed.Add(rect);
    }

    /// <summary>Makes the layout that an object belongs to be computed again in this frame's layout stage.</summary>
    public static void MarkDirty(SceneObject o)
    {
        if (o.Missing || o.Transform is not RectTransform rect || !MainThread.IsHere)
            return;
        // Queuing the root is enough, since a rebuild covers everything below it. Many changes in
        // one layout thus cost one rebuild.
        var root = FindRoot(rect);
        if (root == null || root.LayoutQueued)
            return;
        root.LayoutQueued = true;
        s_dirty.Add(root);
    }

    /// <summary>The highest object whose layout depends on this one; null if it belongs to no layout.</summary>
    private static RectTransform? FindRoot(RectTransform rect)
    {
        // The object itself counts with any controller, but a parent only with one that arranges
        // children. For a text in a row in a column on a plain panel, the climb stops at the panel
        // and the column is the root.
        RectTransform? root = Controls(rect.Object, false) ? rect : null;
        for (var above = rect.Object.Parent; above?.Transform is RectTransform parent && Controls(above, true); above = above.Parent)
            root = parent;
        return root;
    }

    private static bool Controls(SceneObject o, bool children)
    {
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            if (o.ComponentList[i] is ILayoutController && o.ComponentList[i] is { Enabled: true, Doomed: false } && (!children || o.ComponentList[i] is not ILayoutSelfController))
                return true;
        }
        return false;
    }

    private static int Depth(SceneObject o)
    {
        var depth = 0;
        for (var above = o.Parent; above != null; above = above.Parent)
            depth++;
        return depth;
    }

    /// <summary>Computes all dirty layouts; the layout stage of a frame.</summary>
    internal static void Settle()
    {
        // Comes first, so that whatever it queues is handled by the rounds below.
        Canvas.FitAll();
        for (var round = 0; s_changed.Count + s_dirty.Count + s_parents.Count > 0; round++)
        {
            if (round == MostRounds)
            {
                // The queues and flags stay as they are, so the next Settle goes on from here.
                Log.Warning($"The layout doesn't come to rest: {(s_dirty.Count > 0 ? s_dirty[0].Object.Path : s_changed.Count > 0 ? s_changed[0].Object.Path : s_parents[0].Path)}");
                return;
            }
            // Size callbacks come before placing, so layouts they mark are placed in the same
            // round. Sizes changed by placing wait for the next round.
            TellParents();
            TellSizes();
            PlaceDirty();
        }
    }

    private static void TellParents()
    {
        // Callbacks may queue parents again, which would break a loop over s_parents itself.
        s_tellingParents.AddRange(s_parents);
        s_parents.Clear();
        foreach (var parent in s_tellingParents)
        {
            // Cleared before the callbacks, so that a change made by one of them queues the parent
            // anew.
            parent.ChildrenQueued = false;
            if (!parent.ActiveInScene || parent.Doomed)
                continue;
            // Works on a copy, because a callback may add or remove components.
            var components = Borrow(parent);
            foreach (var component in components)
            {
                if (component is Behaviour { OnEnableCalled: true, Doomed: false } who && TypeFacts.Of(who.GetType()).HasChildrenChanged)
                    Call(who, b => b.OnChildrenChanged());
            }
            Return(components);
        }
        s_tellingParents.Clear();
    }

    private static void TellSizes()
    {
        s_changing.AddRange(s_changed);
        s_changed.Clear();
        // All flags are cleared before the first callback. Otherwise a callback that resizes a
        // later rectangle of this batch couldn't queue it again.
        foreach (var rect in s_changing)
            rect.ChangeQueued = false;
        foreach (var rect in s_changing)
        {
            if (rect.Missing || !rect.Object.ActiveInScene)
                continue;
            TellSize(rect, true, rect.ChangedBelow);
            rect.ChangedBelow = false;
        }
        s_changing.Clear();
    }

    /// <summary>
    /// Compares the size with the one last told and walks down. Below the queued rectangle (first),
    /// a branch ends at the first unchanged size, unless all is set. So a child that still measures
    /// 100 by 40 normally spares its whole subtree.
    /// </summary>
    private static void TellSize(RectTransform rect, bool first, bool all)
    {
        var o = rect.Object;
        var size = rect.Size;
        if (size != rect.NotifiedSize)
        {
            // Stored before the callbacks, so the same size isn't told again if one of them leads
            // back here.
            rect.NotifiedSize = size;
            MarkDirty(o);
            var components = Borrow(o);
            foreach (var component in components)
            {
                if (component is Behaviour { OnEnableCalled: true, Doomed: false } who && TypeFacts.Of(who.GetType()).HasRectChanged)
                    Call(who, b => b.OnRectChanged());
            }
            Return(components);
        }
        else if (!first && !all)
        {
            return;
        }
        for (var i = 0; i < o.ChildList.Count; i++)
        {
            if (o.ChildList[i].Active && o.ChildList[i].Transform is RectTransform child)
                TellSize(child, false, all);
        }
    }

    private static void Call(Behaviour who, Action<Behaviour> what)
    {
        // An exception in one component is logged, and the others are still told.
        try { what(who); }
        catch (Exception e) { Log.Exception(e, who); }
    }

    private static void PlaceDirty()
    {
        if (s_dirty.Count == 0)
            return;
        s_placing.AddRange(s_dirty);
        s_dirty.Clear();
        foreach (var rect in s_placing)
            rect.LayoutQueued = false;
        // Outer layouts come first, since they may set the sizes that inner ones have to work
        // with.
        s_placing.Sort(s_byDepth);
        foreach (var rect in s_placing)
        {
            // An entry may have been destroyed or deactivated since it was queued; it is dropped,
            // and activation marks it again through Woken.
            if (!rect.Missing && rect.Object.ActiveInScene)
                Rebuild(rect.Object);
        }
        s_placing.Clear();
    }

    private static void Rebuild(SceneObject o)
    {
        s_inPass++;
        try
        {
            Measure(o, 0);
            Place(o, 0);
            Measure(o, 1);
            Place(o, 1);
        }
        finally
        {
            s_inPass--;
        }
    }

    private static void Measure(SceneObject o, int axis)
    {
        // Children come first, because a group's own wish can depend on theirs.
        for (var i = 0; i < o.ChildList.Count; i++)
        {
            if (o.ChildList[i].Active && o.ChildList[i].Transform is RectTransform)
                Measure(o.ChildList[i], axis);
        }
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            if (o.ComponentList[i] is not ILayoutElement element || o.ComponentList[i] is not { Enabled: true, Doomed: false })
                continue;
            // Caught for each element, so that a failing one doesn't stop the rest of the pass.
            try
            {
                if (axis == 0)
                    element.MeasureAcross();
                else
                    element.MeasureDown();
            }
            catch (Exception e)
            {
                Log.Exception(e, element);
            }
        }
    }

    private static void Place(SceneObject o, int axis)
    {
        // Controllers that size their own object run first, so that those arranging the children
        // find its final size on this axis. Only then come the children's own controllers.
        Place(o, axis, true);
        Place(o, axis, false);
        for (var i = 0; i < o.ChildList.Count; i++)
        {
            if (o.ChildList[i].Active && o.ChildList[i].Transform is RectTransform)
                Place(o.ChildList[i], axis);
        }
    }

    private static void Place(SceneObject o, int axis, bool itself)
    {
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            if (o.ComponentList[i] is not ILayoutController controller || controller is ILayoutSelfController != itself || o.ComponentList[i] is not { Enabled: true, Doomed: false })
                continue;
            try
            {
                if (axis == 0)
                    controller.PlaceAcross();
                else
                    controller.PlaceDown();
            }
            catch (Exception e)
            {
                Log.Exception(e, controller);
            }
        }
    }

    /// <summary>Computes the layout of an object and all below it immediately.</summary>
    public static void RebuildNow(SceneObject o)
    {
        if (o.Missing || o.Transform is not RectTransform)
            return;
        // Starts at this object, not at its root, so layouts above it aren't computed. Its queue
        // entries stay and are handled later.
        Rebuild(o);
    }

    public static void RebuildNow(RectTransform rect) => RebuildNow(rect.Object);

    /// <summary>Computes all dirty layouts immediately.</summary>
    public static void RebuildAll()
    {
        // All batch lists are empty only outside the steps of Settle. A second Settle within one
        // would change the list that the outer loop is going over.
        if (s_changing.Count == 0 && s_placing.Count == 0 && s_tellingParents.Count == 0)
        {
            Settle();
            return;
        }
        // Called within the layout stage: its lists are in use, so compute the layouts directly.
        foreach (var canvas in Canvas.All.ToArray())
        {
            if (canvas.IsRoot)
                Rebuild(canvas.Object);
        }
    }

    /// <summary>Whether any component of an object requests a size on an axis.</summary>
    internal static bool HasWish(SceneObject o, int axis)
    {
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            // A negative minimum or preferred size means no wish, while 0 is one. A flexible size
            // counts only above 0.
            if (o.ComponentList[i] is ILayoutElement element && o.ComponentList[i] is { Enabled: true, Doomed: false }
                && (axis == 0 ? element.MinWidth >= 0 || element.PreferredWidth >= 0 || element.FlexibleWidth > 0
                    : element.MinHeight >= 0 || element.PreferredHeight >= 0 || element.FlexibleHeight > 0))
                return true;
        }
        return false;
    }

    /// <summary>The minimum width (axis 0) or height (axis 1) that an object requests; 0 if it requests none.</summary>
    public static float Min(SceneObject o, int axis) => Ask(o, axis, 0);

    /// <summary>
    /// Never less than the minimum: a minimum of 80 and a preferred width of 50 give 80.
    /// </summary>
    public static float Preferred(SceneObject o, int axis) => Math.Max(Ask(o, axis, 0), Ask(o, axis, 1));

    public static float Flexible(SceneObject o, int axis) => Ask(o, axis, 2);

    /// <summary>
    /// Takes the value with the highest priority, and the largest among equals; what is 0 for
    /// minimum, 1 for preferred, 2 for flexible. Wishes of 100 and 120 at priority 0 give 120, but
    /// a further one of 60 at priority 1 gives 60.
    /// </summary>
    private static float Ask(SceneObject o, int axis, int what)
    {
        var answer = 0f;
        var priority = int.MinValue;
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            if (o.ComponentList[i] is not ILayoutElement element || o.ComponentList[i] is not { Enabled: true, Doomed: false } || element.LayoutPriority < priority)
                continue;
            var value = (axis, what) switch
            {
                (0, 0) => element.MinWidth,
                (0, 1) => element.PreferredWidth,
                (0, _) => element.FlexibleWidth,
                (_, 0) => element.MinHeight,
                (_, 1) => element.PreferredHeight,
                _ => element.FlexibleHeight,
            };
            // Skipped before the priority is raised, so an element without a wish doesn't hide
            // those of lower priority.
            if (value < 0)
                continue;
            answer = element.LayoutPriority > priority ? value : Math.Max(answer, value);
            priority = element.LayoutPriority;
        }
        return answer;
    }

    internal static bool IsIgnored(SceneObject o)
    {
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            if (o.ComponentList[i] is ILayoutIgnorer { IgnoresLayout: true } && o.ComponentList[i].Enabled)
                return true;
        }
        return false;
    }

    /// <summary>
    /// The caller must hand the list back with Return and not use it afterwards.
    /// </summary>
    private static List<Component> Borrow(SceneObject o)
    {
        var list = s_lists.TryPop(out var old) ? old : [];
        list.AddRange(o.ComponentList);
        return list;
    }

    private static void Return(List<Component> list)
    {
        // Emptied at once, so that the pool doesn't keep components alive.
        list.Clear();
        s_lists.Push(list);
    }

    internal static void Reset()
    {
        // The flags have to go with the entries: an object that kept its flag could never be
        // queued again.
        foreach (var rect in s_changed)
            rect.ChangeQueued = false;
        foreach (var rect in s_dirty)
            rect.LayoutQueued = false;
        foreach (var parent in s_parents)
            parent.ChildrenQueued = false;
        s_changed.Clear();
        s_dirty.Clear();
        s_parents.Clear();
        Canvas.Reset();
    }

    /// <summary>
    /// Axis 0 is X and any other value Y, which lets one piece of code serve both directions.
    /// </summary>
    internal static Vector2 With(this Vector2 vector, int axis, float value) => axis == 0 ? vector with { X = value } : vector with { Y = value };

    internal static float On(this Vector2 vector, int axis) => axis == 0 ? vector.X : vector.Y;
}
