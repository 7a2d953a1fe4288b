using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows a reward of the treasure dive: in its chest, in the list of all that was found, or in the overview at the end.</summary>
public sealed class TreasureDiveItemReward : Behaviour
{
    [Bound] private Image m_picture = null!;
    [Bound] private SceneObject m_icon = null!;
    [Bound] private Label m_countText = null!;
    private ResourceType.Type? m_resource;
    private int m_count;

    public int Rarity { get; private set; } = 1;

    public void Prepare(Reward reward) => Prepare(reward.item_idSpecified ? reward.item_id : 0, reward.resource?.type ?? default, TreasureDiveController.AmountOf(reward));

    /// <param name="coming">How many of them are still shown flying here, and not counted yet.</param>
    public void Prepare(TreasureDiveController.Find found, int coming = 0)
    {
        Prepare(found.Item, found.Resource, found.Amount - coming);
        if (found.Amount > coming)
            return;
        m_picture.Object.Active = false;
        m_icon.DestroyChildren();
        m_countText.Text = "";
    }

    private void Prepare(uint itemId, ResourceType.Type resource, int count)
    {
        m_icon.DestroyChildren();
        (m_resource, m_count) = (itemId == 0 ? resource : null, count);
        m_picture.Object.Active = itemId == 0;
        if (itemId == 0)
        {
            m_picture.Sprite = ZorthResources.GetLargeIcon(resource) ?? ZorthResources.GetIcon(resource);
            Rarity = StaticData.Resources.SingleOrDefault(row => row.ResourceID == resource)?.Rarity ?? 1;
        }
        else if (BaseItemIcon.Create(itemId) is { } icon)
        {
            icon.DisableDragging();
            icon.ShowPictureOnly();
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
            icon.FillInto(m_icon);
            Rarity = icon.BaseItemData.Rarity;
        }
        m_countText.Text = itemId != 0 && count < 2 ? "" : PriceLabel.FormatCurrency(count, false);
    }

    /// <summary>Shows a light in the colour of the rarity behind it.</summary>
    public void Shine() => BaseItemIcon.LoadGlowEffect(Rarity, 2 * Object.Rect.Width)?.SetParent(Object, index: 0);

    /// <summary>If it is a resource, shows it flying to its balance.</summary>
    public void Fly()
    {
        if (m_resource is { } resource)
            EffectController.Instance?.Spawn(resource, CanvasCameras.ToScreen(m_picture.Transform.Position, null), (uint)m_count);
    }

    public void Clicked()
    {
        if (m_resource is { } resource)
            ResourceInfoDialog.Create(resource).Show();
    }
}
