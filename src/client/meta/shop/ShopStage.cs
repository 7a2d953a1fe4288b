using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>The background of the shop's pages: the harbour is blurred, and a second camera draws the page's set in front of it.</summary>
public sealed class ShopStage : Behaviour
{
    [Bound] private SceneObject m_sets = null!;

    /// <summary>Shows one of the sets.</summary>
    public void Show(string name)
    {
        foreach (var set in m_sets.Children)
            set.Active = set.Name == name;
    }
}
