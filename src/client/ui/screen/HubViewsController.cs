using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Keeps one full-screen view open at a time.</summary>
public sealed class HubViewsController : SingletonBehaviour<HubViewsController>
{
    [Bound] private List<HubView> m_views = [];

    public IReadOnlyList<HubView> Views => m_views;

    public void DisableAllExcept(HubView view)
    {
        foreach (var other in m_views)
        {
            if (other != view)
                other.Object.Active = false;
        }
    }
}
