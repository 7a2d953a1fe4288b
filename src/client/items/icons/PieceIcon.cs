using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>Pieces, under the picture of what they combine into.</summary>
public sealed class PieceIcon : BaseItemIcon
{
    [Bound] private Image m_background = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Image m_border = null!;
    [Bound] private Label m_stackSize = null!;
    [Bound] private SceneObject m_upgradeArrow = null!;

    public ItemPieceRow PieceData => (ItemPieceRow)BaseItemData;

    public static PieceIcon Create(InventoryPiece piece)
    {
        var icon = Create(piece.PieceData);
        icon.Item = piece;
        icon.Refresh();
        return icon;
    }

    public static PieceIcon Create(ItemPieceRow row)
    {
        var icon = FromTemplate<PieceIcon>();
        icon.SetRow(row);
        icon.Refresh();
        return icon;
    }

    public override void Refresh()
    {
        var whole = BaseItemRow.GetRow<ItemRow>(PieceData.CombinesInto);
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(PieceData.CombineIcon ?? whole?.Icon);
        m_border.Sprite = SceneAssets.Get<Sprite>("items/item_piece_border_" + PieceData.Rarity);
        m_background.Colour = SlotTypeRow.Get(whole?.SlotCategory)?.ItemBackgroundColour ?? new Colour(0.45f, 0.55f, 0.62f);
        m_stackSize.Text = Item is InventoryPiece piece ? $"{piece.StackSize}/{PieceData.StackSize}" : "";
    }

    public void ShowUpgradeArrow(bool show) => m_upgradeArrow.Active = show;
}
