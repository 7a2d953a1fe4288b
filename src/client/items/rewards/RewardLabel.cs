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

    /// <summary>Whether a click on a thing opens its information dialog.</summary>
    [Bound] private bool m_explains;

    /// <summary>Whether a click on an amount opens the resource's information dialog.</summary>
    [Bound] private bool m_explainsResources;
    [Bound] private bool m_largeIcon;

    private BaseItemIcon? m_item;

    private void OpenInfoFromClick(Data.ResourceType.Type type)
    {
        m_resource.Object.GetOrAdd<HitArea>();
        var button = m_resource.Object.GetOrAdd<Button>();
        button.Clicked.RemoveAll();
        button.Clicked.Add(() => Doors.Open("resource", type));
    }

    /// <summary>Whether it shows a thing that has an information dialog.</summary>
    public bool CanExplain => m_item is not (null or BoxIcon { BoxData.IsResourceStack: true });

    /// <summary>Opens the thing's information dialog, as a click on it does. Returns false if there is none.</summary>
    public bool Explain()
    {
        if (CanExplain)
            m_item!.Click();
        return CanExplain;
    }

    /// <summary>The label's point on the screen, from which effects can start.</summary>
    public Vector2 Point => CanvasCameras.ToScreen(Transform.Position, null);

    /// <param name="availability">For a thing that can be claimed later: when, and how. Its dialog shows that.</param>
    public void Prepare(Reward? reward, ItemInfoParams? availability = null)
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
                OpenInfoFromClick(resource.type);
        }
        if (!m_itemRoot.Active || BaseItemIcon.Create(reward!.item_id) is not { } icon)
            return;
        icon.DisableDragging();
        icon.FillInto(m_itemRoot);
        m_item = icon;
        if (availability != null)
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.Calendar, availability);
        else if (m_explains)
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
        else
            icon.Object.GetOrAdd<ControlGroup>().TakesPointers = false;
    }
}
