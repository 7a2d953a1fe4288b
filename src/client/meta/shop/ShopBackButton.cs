using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Leaves the shop, to the harbour or to the view that sent the player here.</summary>
public sealed class ShopBackButton : Behaviour
{
    [Bound] private SceneObject m_view = null!;

    /// <summary>Where to go back to; null for the harbour.</summary>
    public SceneObject? PreviousView { get; set; }

    /// <summary>Who leaves by another door doesn't come back that way.</summary>
    protected override void OnDisable() => PreviousView = null;

    public void OnClick()
    {
        var previous = PreviousView;
        m_view.Active = false;
        previous?.Active = true;
    }
}
