using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>A box, owned or from the catalogue.</summary>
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

    /// <summary>A pack of a resource has nothing more to tell.</summary>
    public override void OpenInfoFromClick(ItemInfoDialog.Mode mode, ItemInfoParams? parameters = null) =>
        SetClickAction(BoxData.IsResourceStack ? null : () => BoxInfoDialog.Create(this, mode, parameters?.Deal is { } deal ? () => deal : null).Show());
}
