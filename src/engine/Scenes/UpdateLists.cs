namespace Zorth.Engine;

internal static class UpdateLists
{
    public static readonly UpdateList Updates = new(1, f => f.HasUpdate);
    public static readonly UpdateList Fixed = new(2, f => f.HasFixedUpdate);
    public static readonly UpdateList Late = new(4, f => f.HasLateUpdate);
    public static readonly UpdateList Notified = new(8, f => f.HasPause || f.HasFocus || f.HasQuit);
    private static readonly UpdateList[] s_all = [Updates, Fixed, Late, Notified];

    /// <summary>The stage of the frame that is running.</summary>
    public static FrameStage Stage { get; set; }

    private static readonly List<Behaviour> s_toStart = [];
    private static readonly List<Behaviour> s_starting = [];
    private static readonly Comparison<Behaviour> s_startOrder = (a, b) =>
    {
        var (x, y) = (TypeFacts.Of(a.GetType()).Order, TypeFacts.Of(b.GetType()).Order);
        return x != y ? x.CompareTo(y) : a.WakeIndex.CompareTo(b.WakeIndex);
    };

    public static void Add(Behaviour who)
    {
        var facts = TypeFacts.Of(who.GetType());
        // A behaviour that is activated in the middle of a frame gets its first update in the next one: so the click that opens a tooltip can't close it too.
        who.FirstUpdateFrame = Stage <= FrameStage.Starts ? GameTime.Frame : GameTime.Frame + 1;
        if (!who.Started)
        {
            if (!facts.HasStart)
            {
                who.Started = true;
            }
            else if (!who.StartQueued)
            {
                who.StartQueued = true;
                s_toStart.Add(who);
            }
        }
        foreach (var list in s_all)
        {
            if (list.Wants(facts))
                list.Add(who, facts.Order);
        }
    }

    public static void Remove(Behaviour who)
    {
        if (who.ListMarks == 0)
            return;
        foreach (var list in s_all)
            list.MarkRemoved();
    }

    /// <summary>Calls OnStart of all behaviours that have been activated and not started, until none is left.</summary>
    public static void RunStarts()
    {
        for (var rounds = 0; s_toStart.Count > 0; rounds++)
        {
            if (rounds == 1000)
            {
                Log.Error("Objects keep starting others without end; the rest starts in the next frame");
                return;
            }
            s_starting.AddRange(s_toStart);
            s_toStart.Clear();
            s_starting.Sort(s_startOrder);
            foreach (var who in s_starting)
            {
                who.StartQueued = false;
                if (!who.OnEnableCalled || who.Doomed || who.Started)
                    continue;
                who.Started = true;
                try { who.OnStart(); }
                catch (Exception e) { Log.Exception(e, who); }
            }
            s_starting.Clear();
        }
    }

    /// <summary>Updates all lists, so that those which are seldom run don't keep destroyed behaviours.</summary>
    public static void ApplyChanges()
    {
        foreach (var list in s_all)
            list.ApplyChanges();
    }

    public static void Reset()
    {
        foreach (var list in s_all)
            list.Reset();
        s_toStart.Clear();
    }
}
