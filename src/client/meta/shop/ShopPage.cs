using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>One page of the shop, before a set of its own.</summary>
public class ShopPage : DialogTab
{
    [Bound] private string m_set = "Stall";

    /// <summary>What leads here from anywhere in the shop, and to nothing new from here.</summary>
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
