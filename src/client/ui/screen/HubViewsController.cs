using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Makes sure that only one full-screen view of the harbour is open.</summary>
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
