using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>The quay behind the shop's pages: the harbour grows soft, and a second camera at the same place sees the page's own set sharply.</summary>
public sealed class ShopStage : Behaviour
{
    [Bound] private SceneObject m_sets = null!;

    public void Show(string name)
    {
        foreach (var set in m_sets.Children)
            set.Active = set.Name == name;
    }
}
