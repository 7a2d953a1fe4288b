/*
 * Fills one row for a promised reward, which arrives as a string. Prepare first looks the string
 * up as an item, whose icon is created below m_itemIconRoot. If that yields no icon, it parses the
 * string as a resource type and needs a row for that type in StaticData.Resources, and a string
 * that fails both ways is only logged.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Events;

/// <summary>Shows one of an event's best rewards, which is an item or a resource.</summary>
public sealed class EventReward : Behaviour
{
    [Bound] private SceneObject m_itemIconRoot = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private SceneObject m_newIcon = null!;
    [Bound] private Image m_glow = null!;

    public void Prepare(EventTopReward reward)
    {
        // FillInto adds an icon below this root, so the one from an earlier reward has to go
        // first.
        m_itemIconRoot.DestroyChildren();
        m_newIcon.Active = reward.IsNew;
        var item = BaseItemRow.GetRow<BaseItemRow>(reward.Reward);
        // The plain image serves resources only; an item brings its own icon object.
        m_icon.Object.Active = item == null;
        if (item != null && BaseItemIcon.Create(item.ID) is { } icon)
        {
            icon.DisableDragging();
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
            icon.FillInto(m_itemIconRoot);
            m_name.SetTextAndArguments(item.Name);
            m_glow.Colour = ZorthColors.Rarity(item.Rarity);
        }
        else if (Enum.TryParse<ResourceType.Type>(reward.Reward, out var type) && StaticData.Resources.FirstOrDefault(row => row.ResourceID == type) is { } resource)
        {
            m_icon.Sprite = ZorthResources.GetLargeIcon(type) ?? ZorthResources.GetIcon(type);
            m_name.SetTextAndArguments(resource.ResourceName);
            // A resource without a rarity glows blue.
            m_glow.Colour = resource.Rarity is { } rarity ? ZorthColors.Rarity(rarity) : ZorthColors.blue;
        }
        else
        {
            Log.Error($"An event promises \"{reward.Reward}\", which is neither thing nor resource");
        }
    }
}
