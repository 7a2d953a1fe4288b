using Zorth.Proto;
using Zorth.Rules.Items;

namespace Zorth.Practice;

/// <summary>An item or ship that the player owns, as the account stores it.</summary>
public sealed class StoredItem
{
    public uint Id;

    /// <summary>The id of the item's row in the tables.</summary>
    public uint Type;

    /// <summary>The item's experience points; for a skin the number of the ship type that it belongs to.</summary>
    public uint Xp;
    public List<uint> Perks = [];

    /// <summary>Where the item is: −1 in the hold, −2 beyond its slots, −4 among the skins, from 0 on the ship of that number.</summary>
    public int Context;

    /// <summary>The item's slot there; −2 for the ship itself.</summary>
    public int Index;

    /// <summary>How many pieces a stack holds; 0 for single items.</summary>
    public uint Stack;

    /// <summary>For a skin: above 0 while its ship type uses it.</summary>
    public uint PowerScore;

    /// <summary>Converts it to the item class that the rules use; null if no table has its type.</summary>
    public InventoryItemBase? ToItem() => InventoryItemBase.Create(ToMessage());

    /// <summary>Converts it to the item that messages carry.</summary>
    public Item ToMessage()
    {
        var item = new Item { transient_id = Id, type = Type, xp = Xp, context = Context, index = Index, power_score = PowerScore };
        if (Stack > 0)
            item.stack_size = Stack;
        item.perks.AddRange(Perks);
        return item;
    }
}
