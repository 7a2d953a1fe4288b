using Zorth.Rules.Items;

namespace Zorth.Practice;

/// <summary>Stores the player's ships and items; part of the account.</summary>
[Formerly("Cargo")]
public sealed class InventoryState
{
    [Formerly("Things")]
    public List<StoredItem> Items = [];

    /// <summary>Items that no table of this game has, since a newer or older game added them. They return when a table has them again.</summary>
    public List<StoredItem> Unknown = [];

    /// <summary>The highest item id given so far.</summary>
    public uint LastId;

    /// <summary>How many items the hold has room for.</summary>
    public uint Slots;

    /// <summary>The number of the ship that the player sails.</summary>
    public int ActiveShip;

    public StoredItem? Find(uint id) => Items.Find(thing => thing.Id == id);

    /// <summary>Finds the skin that a type of ship uses; null if it uses none.</summary>
    public StoredItem? FindSkin(string ship) => Items.Find(thing => thing is { Context: InventoryItemBase.Skins, PowerScore: > 0 } && thing.Xp == ShipNumbers.Of(ship));

    /// <summary>Lists the items in one place; <see cref="StoredItem.Context"/> says which numbers there are.</summary>
    public List<StoredItem> ItemsIn(int context) => Items.FindAll(thing => thing.Context == context);
}
