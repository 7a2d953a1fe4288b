/*
 * Builds a box's icon from a template and its table row; the overload for an InventoryBox also
 * stores that box in the icon's Item.
 */
using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>A box that waits to be opened.</summary>
public sealed class BoxIcon : BaseItemIcon
{
    [Bound] private Image m_icon = null!;

    public static BoxIcon Create(InventoryBox box)
    {
        var icon = Create(box.BoxData);
        icon.Item = box;
        return icon;
    }

    public static BoxIcon Create(ItemBoxRow row)
    {
        var icon = FromTemplate<BoxIcon>();
        icon.SetRow(row);
        icon.m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
        return icon;
    }
}
