using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>A stack of pieces; a full one can be combined into an item.</summary>
public sealed class InventoryPiece : InventoryItemBase
{
    public ItemPieceRow PieceData => (ItemPieceRow)BaseData;

    public int StackSize { get; private set; }

    public bool IsFull => StackSize >= PieceData.StackSize;

    private protected override int Count => Math.Max(1, StackSize);

    public override void Refresh(Item item)
    {
        base.Refresh(item);
        StackSize = (int)item.stack_size;
    }

    public override bool CanBeFittedTo(ShipSlotsRow? slot) => slot == null;
}
