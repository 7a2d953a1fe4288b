using Zorth.Engine;

namespace Zorth.Meta;

/// <summary>Leaves the shop, to the harbour or to the view that sent the player here.</summary>
public sealed class ShopBackButton : Behaviour
{
    [Bound] private SceneObject m_view = null!;

    /// <summary>Where to go back to; null for the harbour.</summary>
    public SceneObject? PreviousView { get; set; }

    public void OnClick()
    {
        m_view.Active = false;
        if (PreviousView is not { } previous)
            return;
        PreviousView = null;
        previous.Active = true;
    }
}
