using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Base of the shop's pages. Each has its own set in the harbour as its background.</summary>
public class ShopPage : DialogTab
{
    [Bound] private string m_set = "Stall";

    /// <summary>Buttons that lead to this page, hidden while it is open.</summary>
    [Bound] private List<SceneObject> m_ways = [];

    protected override void OnEnable()
    {
        base.OnEnable();
        Scenes.FindOne<ShopStage>(true)?.Show(m_set);
        m_ways.ForEach(way => way.Active = false);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        m_ways.ForEach(way => way.Active = true);
    }
}
