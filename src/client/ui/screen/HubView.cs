using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A full-screen view over the harbour. While one is open, the harbour's own objects are hidden; <see cref="OnHubVisibilityChanged"/> tells others.</summary>
public sealed class HubView : Behaviour
{
    /// <summary>Raised with false when the first view opens, and with true when the last one closes.</summary>
    public static readonly ZorthEvent<bool> OnHubVisibilityChanged = new();

    private static int s_viewRefCount;

    [Bound] private List<SceneObject> m_gameObjectsToDisable = [];
    private bool m_quiting;

    public static HubView? ActiveView { get; private set; }

    /// <summary>Adds a hit area, so that clicks don't reach the ships behind the view.</summary>
    protected override void OnCreate() => Object.GetOrAdd<HitArea>();

    protected override void OnEnable()
    {
        // Counted before the others go, or the harbour would flash up between two views.
        var isFirst = ++s_viewRefCount == 1;
        HubViewsController.Instance?.DisableAllExcept(this);
        foreach (var o in m_gameObjectsToDisable)
            o.Active = false;
        if (isFirst && !m_quiting)
            OnHubVisibilityChanged.Invoke(false);
        ActiveView = this;
    }

    protected override void OnDisable()
    {
        s_viewRefCount--;
        if (ActiveView == this)
            ActiveView = null;
        if (m_quiting || Scenes.IsChanging)
            return;
        // If the next view hides some of them too, it does so again when it is enabled.
        foreach (var o in m_gameObjectsToDisable)
        {
            if (o.IsAlive())
                o.Active = true;
        }
        if (s_viewRefCount == 0)
            OnHubVisibilityChanged.Invoke(true);
    }

    protected override void OnQuit() => m_quiting = true;
}
