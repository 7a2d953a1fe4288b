using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The icon of a box.</summary>
public sealed class BoxIcon : BaseItemIcon
{
    [Bound] private Image m_icon = null!;

    public ItemBoxRow BoxData => (ItemBoxRow)BaseItemData;

    public static BoxIcon Create(InventoryBox box)
    {
        var icon = FromTemplate<BoxIcon>();
        icon.Prepare(box);
        return icon;
    }

    public static BoxIcon Create(ItemBoxRow row)
    {
        var icon = FromTemplate<BoxIcon>();
        icon.Prepare(row);
        return icon;
    }

    public void Prepare(ItemBoxRow row)
    {
        SetRow(row);
        Item = null;
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
    }

    public void Prepare(InventoryBox box)
    {
        Prepare(box.BoxData);
        Item = box;
    }

    public void Prepare(BoxIcon other)
    {
        if (other.Item is InventoryBox box)
            Prepare(box);
        else
            Prepare(other.BoxData);
    }

    /// <summary>The resource in a box that contains only an amount of one; null if there is none.</summary>
    public static ResourcesRow? ResourceIn(ItemBoxRow pack) => BoxUIDescriptionRow.GetDescriptions(pack.ContentDescription) is [{ Icon: { Length: > 0 } icon }, ..]
        ? StaticData.Resources.FirstOrDefault(row => row.ResourceID.ToString() == icon || row.Icon == icon) : null;

    /// <summary>Opens the dialog of the box. A pack of a resource has none: a click shows the resource instead, or does nothing if the pack is for sale.</summary>
    public override void OpenInfoFromClick(ItemInfoDialog.Mode mode, ItemInfoParams? parameters = null)
    {
        if (!BoxData.IsResourceStack)
            SetClickAction(() => BoxInfoDialog.Create(this, mode, parameters?.Deal is { } deal ? () => deal : null, parameters).Show());
        else if (parameters?.Deal == null && ResourceIn(BoxData) is { } resource)
            SetClickAction(() => Doors.Open("resource", resource.ResourceID));
        else
            SetClickAction(null);
    }
}
