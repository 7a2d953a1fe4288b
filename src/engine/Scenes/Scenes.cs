namespace Zorth.Engine;

/// <summary>The current scene, objects that survive scene changes, and the changes themselves.</summary>
public static class Scenes
{
    private static SceneLoad? s_asked;
    private static (string Name, Task<IReadOnlyList<SceneObject>> Work)? s_ahead;

    /// <summary>The function that builds the root objects of a scene by its name, on any thread. Set by the templates.</summary>
    public static Func<string, IReadOnlyList<SceneObject>> Reader { get; set; } = name => throw new InvalidOperationException($"Nothing reads the scene {name}");

    public static Scene Current { get; private set; } = new("");

    internal static Scene Kept { get; private set; } = new("(kept)");

    public static string ActiveName => Current.Name;

    /// <summary>Raised with the new scene's name when its objects have been activated.</summary>
    public static event Action<string>? Loaded;

    /// <summary>Raised before the objects of the old scene are deactivated.</summary>
    public static event Action<string>? Leaving;

    public static bool IsChanging => s_asked != null;

    /// <summary>All root objects, those that survive scene changes first.</summary>
    public static IEnumerable<SceneObject> Roots => Kept.RootList.Concat(Current.RootList);

    /// <summary>Requests a scene. The change happens at the end of the frame.</summary>
    public static SceneLoad Load(string name)
    {
        Drop();
        return s_asked = new SceneLoad(name) { Work = TakeAhead(name) };
    }

    public static SceneLoad LoadInBackground(string name)
    {
        Drop();
        return s_asked = new SceneLoad(name) { Work = TakeAhead(name) ?? Read(name) };
    }

    /// <summary>Begins to read a scene that will be requested soon.</summary>
    public static void ReadAhead(string name) => s_ahead = (name, Read(name));

    private static Task<IReadOnlyList<SceneObject>>? TakeAhead(string name)
    {
        if (s_ahead?.Name != name)
            return null;
        var work = s_ahead.Value.Work;
        s_ahead = null;
        return work;
    }

    private static Task<IReadOnlyList<SceneObject>> Read(string name)
    {
        var reader = Reader;
        return Task.Run(() => reader(name));
    }

    private static void Drop()
    {
        if (s_asked != null)
            s_asked.IsDropped = true;
        s_asked = null;
    }

    public static void Add(SceneObject detached) => detached.SetParent(null);

    internal static void Keep(SceneObject o)
    {
        if (o.Parent != null)
            o.SetParent(null, true);
        o.RootOf?.RootList.Remove(o);
        Kept.Attach(o);
    }

    /// <summary>Changes to the requested scene, if there is one and it has been read.</summary>
    internal static void ChangeIfAsked()
    {
        if (s_asked is not { } load)
            return;
        if (load.Work is { } work && !SideWork.IsOver(work))
        {
            load.Shown += (0.9f - load.Shown) * 0.15f;
            load.Progress = load.Shown;
            return;
        }
        IReadOnlyList<SceneObject> roots;
        try
        {
            roots = load.Work != null ? load.Work.GetAwaiter().GetResult() : Reader(load.Name);
        }
        catch (Exception e)
        {
            Log.Error($"Scene \"{load.Name}\" can't be loaded: {e.Message}");
            s_asked = null;
            load.IsDropped = load.HasFailed = true;
            return;
        }
        load.Progress = 0.9f;
        Call(Leaving, load.Name);
        Lifecycle.DestroyNow(Current.RootList.ToArray());
        s_asked = null;
        Current = new Scene(load.Name);
        GameTime.SceneLoaded();
        foreach (var root in roots)
            Current.Attach(root);
        Lifecycle.Wake(roots);
        load.Progress = 1;
        load.IsDone = true;
        Call(Loaded, load.Name);
    }

    private static void Call(Action<string>? listeners, string name)
    {
        foreach (var listener in listeners?.GetInvocationList() ?? [])
        {
            try { ((Action<string>)listener)(name); }
            catch (Exception e) { Log.Exception(e, "A scene listener"); }
        }
    }

    /// <summary>Finds an object by its path from a root, also if it is inactive.</summary>
    public static SceneObject? Find(string path)
    {
        var slash = path.IndexOf('/');
        var first = slash < 0 ? path : path[..slash];
        foreach (var root in Roots)
        {
            if (root.Name == first && (slash < 0 ? root : root.Find(path[(slash + 1)..])) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>Finds an active object by its name.</summary>
    public static SceneObject? FindNamed(string name) => FindActive(o => o.Name == name);

    public static SceneObject? FindTagged(string tag) => FindActive(o => o.Tag == tag);

    private static SceneObject? FindActive(Func<SceneObject, bool> test) => AllActive().FirstOrDefault(test);

    private static IEnumerable<SceneObject> AllActive()
    {
        var stack = new Stack<SceneObject>(Roots.Reverse());
        while (stack.TryPop(out var o))
        {
            if (!o.Active)
                continue;
            yield return o;
            for (var i = o.ChildList.Count - 1; i >= 0; i--)
                stack.Push(o.ChildList[i]);
        }
    }

    /// <summary>Finds the first component of a class or interface in all scenes.</summary>
    public static T? FindOne<T>(bool inactive = false) where T : class
    {
        foreach (var root in Roots)
        {
            if ((inactive || root.Active) && root.GetInChildren<T>(inactive) is { } found)
                return found;
        }
        return null;
    }

    public static List<T> FindAll<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var root in Roots)
        {
            if (inactive || root.Active)
                root.CollectInChildren(found, inactive);
        }
        return found;
    }

    /// <summary>Destroys all objects, before the next test or at the end of the program.</summary>
    internal static void Reset()
    {
        Drop();
        s_ahead = null;
        Lifecycle.DestroyNow(Roots.ToArray());
        Current = new Scene("");
        Kept = new Scene("(kept)");
        Loaded = null;
        Leaving = null;
    }
}
