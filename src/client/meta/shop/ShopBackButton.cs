using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Closes the shop and returns to the harbour, or to the screen from which the player came.</summary>
public sealed class ShopBackButton : Behaviour
{
    [Bound] private SceneObject m_view = null!;

    /// <summary>The screen to return to; null for the harbour.</summary>
    public SceneObject? PreviousView { get; set; }

    /// <summary>Forgets the screen if the shop is closed in another way.</summary>
    protected override void OnDisable() => PreviousView = null;

    public void OnClick()
    {
        var previous = PreviousView;
        m_view.Active = false;
        previous?.Active = true;
    }
}
