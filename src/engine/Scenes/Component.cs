namespace Zorth.Engine;

/// <summary>The base of everything that can be added to an object of the scene. Fields marked with <see cref="BoundAttribute"/> are set by templates and copied.</summary>
public abstract class Component
{
    private SceneObject? m_object;
    private bool m_enabled = true;

    internal bool Created;
    internal bool OnEnableCalled;

    /// <summary>It has been destroyed.</summary>
    internal bool Missing;

    /// <summary>It will be destroyed at the end of the frame.</summary>
    internal bool Doomed;

    /// <summary>Counts the components that have been activated: callbacks come in this order.</summary>
    internal int WakeIndex;
    internal UiPart UiPart;

    public SceneObject Object => m_object ?? throw new InvalidOperationException($"{GetType().Name} belongs to no object");

    internal bool HasObject => m_object != null;

    public Transform Transform => Object.Transform;

    /// <summary>Whether the component itself is switched on; see <see cref="IsOn"/>.</summary>
    public bool Enabled
    {
        get => m_enabled;
        set
        {
            if (m_enabled == value)
                return;
            m_enabled = value;
            if (m_object is { ActiveInScene: true } && !Missing)
                Lifecycle.ComponentSwitched(this);
        }
    }

    /// <summary>Whether it is enabled, not destroyed, and its object is active in the scene.</summary>
    public bool IsOn => m_enabled && !Missing && !Doomed && m_object is { ActiveInScene: true };

    internal void Attach(SceneObject owner) => m_object = owner;

    internal void SetEnabledQuietly(bool value) => m_enabled = value;

    public T? Get<T>() where T : class => Object.Get<T>();
    public T Require<T>() where T : class => Object.Require<T>();
    public bool TryGet<T>([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? found) where T : class => Object.TryGet(out found);
    public T? GetInParents<T>(bool inactive = true) where T : class => Object.GetInParents<T>(inactive);
    public T? GetInChildren<T>(bool inactive = false) where T : class => Object.GetInChildren<T>(inactive);
    public List<T> GetAllInChildren<T>(bool inactive = false) where T : class => Object.GetAllInChildren<T>(inactive);

    /// <summary>Removes this component from its object at the end of the frame. Until then only OnDisable and OnDestroy are called.</summary>
    public void Destroy() => Lifecycle.Destroy(this);

    public override string ToString() => m_object == null ? GetType().Name : $"{m_object.Path}:{GetType().Name}";
}
