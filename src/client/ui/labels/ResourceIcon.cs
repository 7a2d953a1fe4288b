/*
 * Shows a resource's icon in the wanted size, or in the other one if SetSprite finds nothing under
 * the first name.
 */
using Zorth.Client.Accounts;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>The icon of a resource, small or large.</summary>
public sealed class ResourceIcon : Behaviour
{
    [Bound] private Image? m_image;

    public Image Image => m_image ??= Require<Image>();

    public void Prepare(ResourceType.Type resource, bool largeIcon = false)
    {
        var (small, large) = (ZorthResources.GetIconPath(resource), ZorthResources.GetLargeIconPath(resource));
        // Without a path for the small icon the image stays as it is; a null path for the large
        // one makes SetSprite return false, so the small one is shown.
        if (small != null && !UIUtils.SetSprite(Image, largeIcon ? large : small))
            UIUtils.SetSprite(Image, largeIcon ? small : large);
    }

    public void Prepare(ResourcesRow row, bool largeIcon = false) => Prepare(row.ResourceID, largeIcon);
}
