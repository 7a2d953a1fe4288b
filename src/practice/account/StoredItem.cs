using Zorth.Proto;
using Zorth.Rules.Items;

namespace Zorth.Practice;

/// <summary>One owned thing as the account keeps it.</summary>
public sealed class StoredItem
{
    public uint Id;
    public uint Type;
    public uint Xp;
    public List<uint> Perks = [];

    /// <summary>−1 the grid, −2 beyond it, −4 a skin, 0 and up the ship of that number.</summary>
    public int Context;

    /// <summary>Its place there; −2 is the ship itself.</summary>
    public int Index;
    public uint Stack;
    public uint PowerScore;

    /// <summary>The thing as the rules know it.</summary>
    public InventoryItemBase? ToItem() => InventoryItemBase.Create(ToMessage());

    public Item ToMessage()
    {
        var item = new Item { transient_id = Id, type = Type, xp = Xp, context = Context, index = Index, power_score = PowerScore };
        if (Stack > 0)
            item.stack_size = Stack;
        item.perks.AddRange(Perks);
        return item;
    }
}
