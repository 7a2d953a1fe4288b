using Zorth.Engine;
using Zorth.Proto;
using Zorth.UI;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Meta;

/// <summary>Shows a reward: the amount of a resource with its icon, or a thing.</summary>
public sealed class RewardLabel : Behaviour
{
    [Bound] private PriceLabel m_resource = null!;
    [Bound] private SceneObject m_itemRoot = null!;

    /// <summary>Whether a tap on a thing tells what it is.</summary>
    [Bound] private bool m_explains;
    [Bound] private bool m_largeIcon;

    /// <summary>Where it is on the screen, for what flies from there.</summary>
    public Vector2 Point => CanvasCameras.ToScreen(Transform.Position, null);

    public void Prepare(Reward? reward)
    {
        m_itemRoot.DestroyChildren();
        var resource = reward is { item_idSpecified: false } ? reward.resource : null;
        m_resource.Object.Active = resource != null;
        m_itemRoot.Active = reward is { item_idSpecified: true };
        if (resource != null)
            m_resource.Prepare(resource.amount, resource.type, overrideColor: true, largeIcon: m_largeIcon);
        if (!m_itemRoot.Active || BaseItemIcon.Create(reward!.item_id) is not { } icon)
            return;
        icon.DisableDragging();
        icon.FillInto(m_itemRoot);
        if (m_explains)
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
        else
            icon.Object.GetOrAdd<ControlGroup>().TakesPointers = false;
    }
}
