namespace Zorth.Engine;

/// <summary>Sends pointer events to the components that handle them.</summary>
public static class PointerEvents
{
    private static readonly Stack<List<Component>> s_lists = new();

    internal static bool IsHandler(Component component) =>
        component is IPointerPress or IPointerRelease or IPointerClick or IPointerEnter or IPointerLeave or IDrag or IBeginDrag or IEndDrag or IDrop or IScroll or IPotentialDrag;

    /// <summary>Finds the nearest object, from this one upwards, with an enabled handler.</summary>
    public static SceneObject? FindHandler<T>(SceneObject? from) where T : class
    {
        for (var o = from; o != null; o = o.Parent)
        {
            if (Has<T>(o))
                return o;
        }
        return null;
    }

    private static bool Has<T>(SceneObject o) where T : class
    {
        for (var i = 0; i < o.ComponentList.Count; i++)
        {
            if (o.ComponentList[i] is T and Component { Enabled: true, Doomed: false })
                return true;
        }
        return false;
    }

    /// <summary>Calls the handlers of the nearest object, from this one upwards, that has any; and of further ones if the event is passed on. Returns the first object that handled it.</summary>
    public static SceneObject? Send<T>(SceneObject? from, PointerEvent e, Action<T, PointerEvent> call) where T : class
    {
        SceneObject? taker = null;
        for (var o = FindHandler<T>(from); o != null; o = FindHandler<T>(o.Parent))
        {
            taker ??= o;
            e.PassedOn = false;
            SendTo(o, e, call);
            if (!e.PassedOn || o.Missing)
                break;
        }
        return taker;
    }

    /// <summary>Calls the handlers of one object, even if it has been hidden.</summary>
    public static void SendTo<T>(SceneObject? to, PointerEvent e, Action<T, PointerEvent> call) where T : class
    {
        if (to == null || to.Missing || to.Doomed)
            return;
        var list = s_lists.TryPop(out var old) ? old : [];
        list.AddRange(to.ComponentList);
        foreach (var component in list)
        {
            if (component is not T handler || component is not { Enabled: true, Doomed: false, Missing: false })
                continue;
            try { call(handler, e); }
            catch (Exception exception) { Log.Exception(exception, component); }
        }
        list.Clear();
        s_lists.Push(list);
    }

    /// <summary>Passes an event from a handler on to another object.</summary>
    public static void Forward<T>(SceneObject? to, PointerEvent e, Action<T, PointerEvent> call) where T : class => Send(to, e, call);
}
