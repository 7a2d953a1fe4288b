using Zorth.Proto;
using Zorth.Rules.Items;

namespace Zorth.Practice;

/// <summary>All that the player owns; part of the account.</summary>
[Formerly("Cargo")]
public sealed class InventoryState
{
    [Formerly("Things")]
    public List<StoredItem> Items = [];

    /// <summary>What no table of this game has: a newer one does, or an older one did. It comes back when one has it again.</summary>
    public List<StoredItem> Unknown = [];
    public uint LastId;
    public uint Slots;
    public int ActiveShip;

    public StoredItem? Find(uint id) => Items.Find(thing => thing.Id == id);

    /// <summary>The paint that a type of ship wears; null for the yard's own colour.</summary>
    public StoredItem? PaintOn(string ship) => Items.Find(thing => thing is { Context: InventoryItemBase.Skins, PowerScore: > 0 } && thing.Xp == ShipNumbers.Of(ship));

    public List<StoredItem> In(int context) => Items.FindAll(thing => thing.Context == context);
}
