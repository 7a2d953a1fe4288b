namespace Zorth.Engine;

/// <summary>What a scene object is made of. Fields marked <see cref="BoundAttribute"/> come from templates and go along into copies.</summary>
public abstract class Component
{
    private SceneObject? m_object;
    private bool m_enabled = true;

    internal bool Created;
    internal bool EnableTold;
    internal bool Missing;
    internal bool Doomed;
    internal int WakeIndex;
    internal UiPart UiPart;

    public SceneObject Object => m_object ?? throw new InvalidOperationException($"{GetType().Name} belongs to no object");

    internal bool HasObject => m_object != null;

    public Transform Transform => Object.Transform;

    /// <summary>The component's own switch; see <see cref="IsOn"/>.</summary>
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

    /// <summary>Enabled, and the object is active in the scene and not about to end.</summary>
    public bool IsOn => m_enabled && !Missing && !Doomed && m_object is { ActiveInScene: true };

    internal void Attach(SceneObject owner) => m_object = owner;

    internal void SetEnabledQuietly(bool value) => m_enabled = value;

    public T? Get<T>() where T : class => Object.Get<T>();
    public T Require<T>() where T : class => Object.Require<T>();
    public bool TryGet<T>([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? found) where T : class => Object.TryGet(out found);
    public T? GetInParents<T>(bool inactive = true) where T : class => Object.GetInParents<T>(inactive);
    public T? GetInChildren<T>(bool inactive = false) where T : class => Object.GetInChildren<T>(inactive);
    public List<T> GetAllInChildren<T>(bool inactive = false) where T : class => Object.GetAllInChildren<T>(inactive);

    /// <summary>Takes this component off its object at the end of the frame; it gets no further callback but disable and destroy.</summary>
    public void Destroy() => Lifecycle.Destroy(this);

    public override string ToString() => m_object == null ? GetType().Name : $"{m_object.Path}:{GetType().Name}";
}
