using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The icon of a stack of pieces: the picture of what they combine into, and their number.</summary>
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

    /// <summary>The item whose picture the pieces have: the one that they combine into, or a substitute if there are several. Null if there is none.</summary>
    public static ItemRow? WholeOf(ItemPieceRow pieces) => BaseItemRow.GetRow<ItemRow>(string.IsNullOrEmpty(pieces.CombineIcon) ? pieces.CombinesInto : pieces.CombineIcon);

    /// <summary>Writes the name of the pieces: that of the item that they combine into, or their own if there are several.</summary>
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
