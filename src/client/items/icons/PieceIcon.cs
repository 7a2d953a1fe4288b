using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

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

    /// <summary>What the pieces are shown as: the item that they make, or one that stands for several.</summary>
    public static ItemRow? WholeOf(ItemPieceRow pieces) => BaseItemRow.GetRow<ItemRow>(string.IsNullOrEmpty(pieces.CombineIcon) ? pieces.CombinesInto : pieces.CombineIcon);

    /// <summary>Pieces are called by what they make, unless that may be one of many things.</summary>
    public static void ShowName(TextLocalizer label, ItemPieceRow pieces)
    {
        if (CatalogRow.GetCatalog(pieces.CombinesInto) == null && WholeOf(pieces) is { } whole)
            label.SetTextAndArguments("MT_PIECE", new LocalizedText(whole.Name));
        else
            label.SetTextAndArguments(pieces.Name);
    }

    public override void Refresh()
    {
        var whole = WholeOf(PieceData);
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(whole?.Icon);
        m_border.Sprite = SceneAssets.Get<Sprite>("items/item_piece_border_" + (whole?.Rarity ?? PieceData.Rarity));
        m_background.Colour = SlotTypeRow.Get(whole?.SlotCategory)?.ItemBackgroundColour ?? Colour.White;
        m_stackSize.Text = $"{(Item as InventoryPiece)?.StackSize ?? 1}/{PieceData.StackSize}";
    }

    public override void OpenInfoFromClick(ItemInfoDialog.Mode mode, ItemInfoParams? parameters = null) => SetClickAction(() => PieceInfoDialog.Create(this, mode, parameters).Show());

    public void ShowUpgradeArrow(bool show) => m_upgradeArrow.Active = show;
}
