using Zorth.Rules.Items;

namespace Zorth.Practice;

/// <summary>Stores the player's ships and items; part of the account.</summary>
[Formerly("Cargo")]
public sealed class InventoryState
{
    [Formerly("Things")]
    public List<StoredItem> Items = [];

    /// <summary>Items that this version of the game doesn't know, since a newer or older one added them. They return to <see cref="Items"/> when a table has them again.</summary>
    public List<StoredItem> Unknown = [];

    /// <summary>The highest item id given so far.</summary>
    public uint LastId;

    /// <summary>How many items the hold has room for.</summary>
    public uint Slots;

    /// <summary>The number of the ship that the player sails.</summary>
    public int ActiveShip;

    public StoredItem? Find(uint id) => Items.Find(item => item.Id == id);

    /// <summary>Finds the skin that a type of ship uses, by the ship's text id; null if it uses none.</summary>
    public StoredItem? FindSkin(string ship) => Items.Find(item => item is { Context: InventoryItemBase.Skins, PowerScore: > 0 } && item.Xp == ShipNumbers.Of(ship));

    /// <summary>Lists the items in one place; <see cref="StoredItem.Context"/> says which numbers there are.</summary>
    public List<StoredItem> ItemsIn(int context) => Items.FindAll(item => item.Context == context);
}
