using System.Collections;

namespace Zorth.Engine;

/// <summary>Runs all routines: continues each one when its wait is over.</summary>
internal static class Routines
{
    private static readonly List<Routine> s_all = [];
    private static int s_pass;
    private static bool s_running;

    public static int Count => s_all.Count;

    public static Routine Start(Behaviour owner, IEnumerator steps)
    {
        var routine = new Routine(owner, steps);
        var rests = !owner.Missing && !owner.Doomed && owner.Object.IsAtRest;
        if (!rests && (owner.Missing || owner.Doomed || !owner.Object.ActiveInScene))
        {
            // An object that is being destroyed may still get callbacks that start routines: that is no fault.
            if (!owner.Missing && !owner.Doomed)
                Log.Error($"{owner}: a routine can't start on an inactive object");
            routine.Stop();
            return routine;
        }
        (owner.Object.Routines ??= []).Add(routine);
        s_all.Add(routine);
        routine.Rests = rests;
        if (rests)
            return routine;
        routine.SteppedIn = s_pass;
        routine.Step();
        return routine;
    }

    public static void Ended(Routine routine)
    {
        if (routine.Owner.HasObject)
            routine.Owner.Object.Routines?.Remove(routine);
        if (!s_running)
            s_all.Remove(routine);
    }

    public static void StopAll(Behaviour owner)
    {
        if (owner.Object.Routines is not { Count: > 0 } routines)
            return;
        foreach (var routine in routines.ToArray())
        {
            if (routine.Owner == owner)
                routine.Stop();
        }
    }

    /// <param name="rests">Whether the object is only suspended: then only routines from OnEnable are stopped, which will start them again.</param>
    public static void StopAll(SceneObject o, bool rests = false)
    {
        if (o.Routines is not { Count: > 0 } routines)
            return;
        foreach (var routine in routines.ToArray())
        {
            if (rests && !routine.BeginsAnew)
                routine.Rests = true;
            else
                routine.Stop();
        }
    }

    public static void Resume(SceneObject o)
    {
        foreach (var routine in o.Routines!.ToArray())
        {
            if (routine.Rests && !o.ActiveInScene)
                routine.Stop();
            routine.Rests = false;
        }
    }

    /// <summary>Runs the due routines of a stage, each once. If a routine ends, those that waited for it go on in the same stage.</summary>
    public static void Run(RoutineStage stage)
    {
        if (s_all.Count == 0)
            return;
        s_pass++;
        s_running = true;
        bool again;
        do
        {
            again = false;
            for (var i = 0; i < s_all.Count; i++)
            {
                var routine = s_all[i];
                if (routine.HasEnded || routine.Rests || routine.SteppedIn == s_pass || routine.Stage != stage || routine.Owner.Doomed)
                    continue;
                bool due;
                try { due = routine.IsDue; }
                catch (Exception e)
                {
                    Log.Exception(e, routine.Owner);
                    routine.Stop();
                    continue;
                }
                if (!due)
                    continue;
                routine.SteppedIn = s_pass;
                routine.Step();
                again |= routine.HasEnded;
            }
        }
        while (again);
        s_running = false;
        s_all.RemoveAll(static r => r.HasEnded);
    }

    public static void Reset()
    {
        foreach (var routine in s_all.ToArray())
            routine.Stop();
        s_all.Clear();
        s_running = false;
    }
}
