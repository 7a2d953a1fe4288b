using Zorth.Data;
using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.UI;

/// <summary>The icon of a resource, small or large.</summary>
public sealed class ResourceIcon : Behaviour
{
    private const string LargeSuffix = "_big";

    [Bound] private Image? m_image;

    public Image Image => m_image ??= Require<Image>();

    public void Prepare(ResourceType.Type resource, bool largeIcon = false)
    {
        foreach (var row in StaticData.Resources)
        {
            if (row.ResourceID != resource)
                continue;
            var (small, large) = (row.Icon, row.Icon + LargeSuffix);
            if (!UIUtils.SetSprite(Image, largeIcon ? large : small))
                UIUtils.SetSprite(Image, largeIcon ? small : large);
            return;
        }
    }

    public void Prepare(ResourcesRow row, bool largeIcon = false) => Prepare(row.ResourceID, largeIcon);
}
