using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Items;

/// <summary>Shows a reward: the amount of a resource with its icon, or a thing.</summary>
public sealed class RewardLabel : Behaviour
{
    [Bound] private PriceLabel m_resource = null!;
    [Bound] private SceneObject m_itemRoot = null!;

    /// <summary>Whether a tap on a thing tells what it is.</summary>
    [Bound] private bool m_explains;

    /// <summary>Whether a tap on an amount tells what the resource is good for.</summary>
    [Bound] private bool m_explainsResources;
    [Bound] private bool m_largeIcon;

    private BaseItemIcon? m_item;

    private void LetExplain(Data.ResourceType.Type type)
    {
        m_resource.Object.GetOrAdd<HitArea>();
        var button = m_resource.Object.GetOrAdd<Button>();
        button.Clicked.RemoveAll();
        button.Clicked.Add(() => Doors.Open("resource", type));
    }

    /// <summary>There is more to tell than an amount.</summary>
    public bool CanExplain => m_item is not (null or BoxIcon { BoxData.IsResourceStack: true });

    /// <summary>Tells about a thing, as a tap on it does; false if there is nothing to tell.</summary>
    public bool Explain()
    {
        if (CanExplain)
            m_item!.Click();
        return CanExplain;
    }

    /// <summary>Where it is on the screen, for what flies from there.</summary>
    public Vector2 Point => CanvasCameras.ToScreen(Transform.Position, null);

    /// <param name="waits">For a thing that isn't the player's yet: when it is, and how it is taken.</param>
    public void Prepare(Reward? reward, ItemInfoParams? waits = null)
    {
        m_item = null;
        m_itemRoot.DestroyChildren();
        var resource = reward is { item_idSpecified: false } ? reward.resource : null;
        m_resource.Object.Active = resource != null;
        m_itemRoot.Active = reward is { item_idSpecified: true };
        if (resource != null)
        {
            m_resource.Prepare(resource.amount, resource.type, overrideColor: true, largeIcon: m_largeIcon);
            if (m_explainsResources)
                LetExplain(resource.type);
        }
        if (!m_itemRoot.Active || BaseItemIcon.Create(reward!.item_id) is not { } icon)
            return;
        icon.DisableDragging();
        icon.FillInto(m_itemRoot);
        m_item = icon;
        if (waits != null)
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.Calendar, waits);
        else if (m_explains)
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
        else
            icon.Object.GetOrAdd<ControlGroup>().TakesPointers = false;
    }
}
