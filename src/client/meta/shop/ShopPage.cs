using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>One page of the shop, before a set of its own.</summary>
public class ShopPage : DialogTab
{
    [Bound] private string m_set = "Stall";

    protected override void OnEnable()
    {
        base.OnEnable();
        Scenes.FindOne<ShopStage>(true)?.Show(m_set);
    }
}
