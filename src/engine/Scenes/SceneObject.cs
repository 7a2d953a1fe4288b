using System.Diagnostics.CodeAnalysis;

namespace Zorth.Engine;

/// <summary>An object of a scene, or of a template that belongs to no scene: a node in a tree, with a transform and other components.</summary>
public sealed class SceneObject
{
    internal readonly List<SceneObject> ChildList = [];
    internal readonly List<Component> ComponentList = [];
    internal Scene? RootOf;

    /// <summary>It has been destroyed.</summary>
    internal bool Missing;

    /// <summary>It will be destroyed at the end of the frame.</summary>
    internal bool Doomed;
    internal bool ChildrenQueued;

    /// <summary>When it was last activated and deactivated, in <see cref="GameTime.SeenTime"/>.</summary>
    internal double ShownAt = double.NegativeInfinity, HiddenAt = double.NegativeInfinity;
    internal List<Routine>? Routines;

    private string m_name;
    private bool m_active = true;
    private SceneObject? m_parent;

    /// <summary>Makes an object that belongs to no scene. <see cref="SetParent"/> or <see cref="Scenes.Add"/> adds it to the scene and activates it.</summary>
    public SceneObject(string name = "Object", bool rect = false)
    {
        m_name = name;
        Transform = rect ? new RectTransform() : new Transform();
        Transform.Attach(this);
        ComponentList.Add(Transform);
    }

    /// <summary>Makes an object in the current scene, below the given parent or as a root.</summary>
    public static SceneObject Create(string name, SceneObject? parent = null, bool? rect = null)
    {
        var created = new SceneObject(name, rect ?? parent?.Transform is RectTransform);
        if (parent != null)
            created.SetParent(parent);
        else
            Scenes.Add(created);
        return created;
    }

    public string Name
    {
        get => m_name;
        set => m_name = value;
    }

    public string Tag { get; set; } = "";

    public int Layer { get; set; }

    public Transform Transform { get; private set; }

    /// <summary>The transform of an object on a canvas; throws for others.</summary>
    public RectTransform Rect => Transform as RectTransform ?? throw new InvalidOperationException($"{Path} has no rectangle");

    public SceneObject? Parent => m_parent;

    public IReadOnlyList<SceneObject> Children => ChildList;

    public IReadOnlyList<Component> Components => ComponentList;

    /// <summary>Whether the object itself is switched on; see <see cref="ActiveInScene"/>.</summary>
    public bool Active
    {
        get => m_active;
        set
        {
            ThrowIfMissing();
            if (m_active == value)
            {
                if (Rests)
                    Lifecycle.EndRest(this);
                return;
            }
            m_active = value;
            Lifecycle.ActiveChanged(this);
        }
    }

    /// <summary>Whether it was switched off by <see cref="Rest"/>.</summary>
    internal bool Rests;

    /// <summary>
    /// Suspends the object: switches it off until <see cref="Active"/> is set again. Meanwhile its listeners are still called, and its routines are paused and
    /// then go on. Setting <see cref="Active"/> to false ends the suspension for good.
    /// </summary>
    public void Rest()
    {
        ThrowIfMissing();
        if (!m_active)
            return;
        m_active = false;
        Rests = true;
        Lifecycle.ActiveChanged(this);
    }

    /// <summary>Whether it is inactive only because it or a parent was suspended by <see cref="Rest"/>.</summary>
    internal bool IsAtRest
    {
        get
        {
            var rests = false;
            for (var node = this; node != null; node = node.m_parent)
            {
                if (!node.m_active && !node.Rests)
                    return false;
                rests |= node.Rests;
            }
            return rests;
        }
    }

    /// <summary>Whether it is in a scene and it and all its parents are switched on.</summary>
    public bool ActiveInScene
    {
        get
        {
            if (Missing)
                return false;
            var node = this;
            while (true)
            {
                if (!node.m_active)
                    return false;
                if (node.m_parent == null)
                    return node.RootOf != null || node.DoomedInScene;
                node = node.m_parent;
            }
        }
    }

    /// <summary>Whether it was active in the scene when Destroy was called, so that its components still need OnDisable.</summary>
    internal bool DoomedInScene;

    /// <summary>The names from the root down to this object, separated by slashes.</summary>
    public string Path => m_parent == null ? m_name : m_parent.Path + "/" + m_name;

    public int SiblingIndex
    {
        get => SiblingList is { } list ? list.IndexOf(this) : 0;
        set
        {
            if (SiblingList is not { } list)
                return;
            var old = list.IndexOf(this);
            value = Math.Clamp(value, 0, list.Count - 1);
            if (old < 0 || old == value)
                return;
            list.RemoveAt(old);
            list.Insert(value, this);
            if (m_parent != null)
                Placing.ChildrenChanged(m_parent);
        }
    }

    private List<SceneObject>? SiblingList => m_parent?.ChildList ?? RootOf?.RootList;

    public void MoveFirst() => SiblingIndex = 0;

    public void MoveLast() => SiblingIndex = int.MaxValue;

    /// <summary>Moves the object below another parent, or makes it a root of the current scene. Its position in the world changes, unless <paramref name="keepWorld"/> is true.</summary>
    public void SetParent(SceneObject? parent, bool keepWorld = false, int index = -1)
    {
        ThrowIfMissing();
        parent?.ThrowIfMissing();
        for (var above = parent; above != null; above = above.m_parent)
        {
            if (above == this)
                throw new InvalidOperationException($"{Path} can't be moved below itself");
        }
        var (position, rotation, scale) = keepWorld ? (Transform.Position, Transform.Rotation, Transform.WorldScale) : default;
        var wasOn = ActiveInScene;
        var oldParent = m_parent;
        Detach();
        m_parent = parent;
        if (parent != null)
            parent.ChildList.Insert(index < 0 ? parent.ChildList.Count : Math.Min(index, parent.ChildList.Count), this);
        else
            Scenes.Current.Attach(this, index);
        Transform.TouchAll();
        if (keepWorld)
        {
            Transform.Rotation = rotation;
            var above = parent?.Transform.WorldScale ?? System.Numerics.Vector3.One;
            Transform.LocalScale = new(Divide(scale.X, above.X), Divide(scale.Y, above.Y), Divide(scale.Z, above.Z));
            Transform.Position = position;
        }
        if (oldParent != null && oldParent != parent)
            Placing.ChildrenChanged(oldParent);
        if (parent != null)
            Placing.ChildrenChanged(parent);
        var isOn = ActiveInScene;
        if (isOn && !wasOn)
            Lifecycle.Wake(this);
        else if (wasOn && !isOn)
            Lifecycle.Sleep(this);
        Placing.ParentChanged(this);
    }

    private static float Divide(float a, float b) => b == 0 ? a : a / b;

    internal void Detach()
    {
        m_parent?.ChildList.Remove(this);
        RootOf?.RootList.Remove(this);
        m_parent = null;
        RootOf = null;
    }

    internal void AdoptSilently(SceneObject child)
    {
        child.m_parent = this;
        ChildList.Add(child);
    }

    internal void SetActiveSilently(bool active) => m_active = active;

    public T AddComponent<T>() where T : Component, new() => (T)AddComponent(typeof(T));

    public Component AddComponent(Type type)
    {
        ThrowIfMissing();
        var created = AddSilently(type);
        if (ActiveInScene)
            Lifecycle.Wake(created);
        return created;
    }

    /// <summary>Adds a component and lets the caller set it up before its callbacks run.</summary>
    public T AddComponent<T>(Action<T> fill) where T : Component, new()
    {
        ThrowIfMissing();
        var created = (T)AddSilently(typeof(T));
        fill(created);
        if (ActiveInScene)
            Lifecycle.Wake(created);
        return created;
    }

    internal Component AddSilently(Type type)
    {
        if (type == typeof(RectTransform) && Transform is not RectTransform)
        {
            ComponentList.Remove(Transform);
            Transform = new RectTransform();
            Transform.Attach(this);
            ComponentList.Insert(0, Transform);
            return Transform;
        }
        if (type.IsAssignableTo(typeof(Transform)))
            return Transform;
        var component = TypeFacts.Of(type).Make();
        component.Attach(this);
        ComponentList.Add(component);
        return component;
    }

    public T? Get<T>() where T : class
    {
        for (var i = 0; i < ComponentList.Count; i++)
        {
            if (ComponentList[i] is T found && !ComponentList[i].Doomed)
                return found;
        }
        return null;
    }

    public T Require<T>() where T : class => Get<T>() ?? throw new InvalidOperationException($"{Path} has no {typeof(T).Name}");

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? AddComponent<T>();

    public bool TryGet<T>([NotNullWhen(true)] out T? found) where T : class => (found = Get<T>()) != null;

    /// <summary>Whether this is the given object or lies below it.</summary>
    public bool IsWithin(SceneObject above)
    {
        for (var node = this; node != null; node = node.m_parent)
        {
            if (node == above)
                return true;
        }
        return false;
    }

    /// <summary>The nearest component of a type on this object or above it.</summary>
    public T? GetInParents<T>(bool inactive = true) where T : class
    {
        for (var node = this; node != null; node = node.m_parent)
        {
            if ((inactive || node.ActiveInScene) && node.Get<T>() is { } found)
                return found;
        }
        return null;
    }

    /// <summary>The first component of a type on this object or below it, in the order of the tree.</summary>
    public T? GetInChildren<T>(bool inactive = false) where T : class
    {
        if (Get<T>() is { } own)
            return own;
        for (var i = 0; i < ChildList.Count; i++)
        {
            if ((inactive || ChildList[i].m_active) && ChildList[i].GetInChildren<T>(inactive) is { } found)
                return found;
        }
        return null;
    }

    public List<T> GetAll<T>() where T : class
    {
        var found = new List<T>();
        AddAll(found);
        return found;
    }

    public List<T> GetAllInChildren<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        CollectInChildren(found, inactive);
        return found;
    }

    /// <summary>Adds all components of a type, on this object and below it, to the caller's list; for code in each frame, since it allocates nothing.</summary>
    public void CollectInChildren<T>(List<T> into, bool inactive = false) where T : class
    {
        AddAll(into);
        for (var i = 0; i < ChildList.Count; i++)
        {
            if (inactive || ChildList[i].m_active)
                ChildList[i].CollectInChildren(into, inactive);
        }
    }

    private void AddAll<T>(List<T> into) where T : class
    {
        for (var i = 0; i < ComponentList.Count; i++)
        {
            if (ComponentList[i] is T found && !ComponentList[i].Doomed)
                into.Add(found);
        }
    }

    /// <summary>The object below this one at a path such as "Panel/Title", also if it is inactive.</summary>
    public SceneObject? Find(string path)
    {
        var node = this;
        foreach (var range in path.AsSpan().Split('/'))
        {
            var name = path.AsSpan(range);
            SceneObject? next = null;
            for (var i = 0; i < node.ChildList.Count && next == null; i++)
            {
                if (name.SequenceEqual(node.ChildList[i].m_name))
                    next = node.ChildList[i];
            }
            if (next == null)
                return null;
            node = next;
        }
        return node;
    }

    /// <summary>
    /// Copies the object with all below it and adds the copy to the scene, below the given parent or as a root. New components are constructed and
    /// get the bound fields; references between copied objects point to the copies.
    /// </summary>
    public SceneObject Copy(SceneObject? parent = null, string? name = null, bool keepWorld = false)
    {
        var copy = Copier.Copy(this);
        copy.m_name = name ?? m_name + "(Clone)";
        copy.SetParent(parent, keepWorld);
        return copy;
    }

    /// <summary>Makes a copy that belongs to no scene, so that it can be set up before its callbacks run.</summary>
    public SceneObject CopyDetached(string? name = null)
    {
        var copy = Copier.Copy(this);
        copy.m_name = name ?? m_name + "(Clone)";
        return copy;
    }

    /// <summary>Removes the object from the scene at once. OnDisable and OnDestroy are called at the end of the frame.</summary>
    public void Destroy(float afterSeconds = 0)
    {
        if (Missing || Doomed)
            return;
        if (afterSeconds > 0)
            Lifecycle.DestroyLater(this, afterSeconds);
        else
            Lifecycle.Destroy(this);
    }

    public void DestroyNow()
    {
        if (!Missing)
            Lifecycle.DestroyNow(this);
    }

    public void DestroyChildren()
    {
        for (var i = ChildList.Count - 1; i >= 0; i--)
            ChildList[i].Destroy();
    }

    public void KeepAcrossScenes() => Scenes.Keep(this);

    internal void ThrowIfMissing()
    {
        if (Missing)
            throw new MissingObjectException(m_name);
    }

    public override string ToString() => Path;
}
