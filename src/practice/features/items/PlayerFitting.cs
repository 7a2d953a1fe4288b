using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Builds the player's ships as they go into battle: with their items, crew and skin.</summary>
public static class PlayerFitting
{
    /// <summary>Builds the ship that the player has chosen for the next battle.</summary>
    public static Fitting OfActiveShip(Session session)
    {
        var inventory = session.Get<PlayerInventory>();
        return Make(inventory.ActiveShip, inventory.FittedItems, inventory.State, CrewPerksOf(session));
    }

    /// <summary>Builds each ship of the player, by the number that the client knows it by (<see cref="StoredItem.Context"/>).</summary>
    public static Dictionary<int, Fitting> OfAllShips(Session session)
    {
        var inventory = session.Get<PlayerInventory>().State;
        var crew = CrewPerksOf(session);
        return inventory.Items.Where(item => item is { Context: >= 0, Index: PlayerInventory.ShipIndex })
            .ToDictionary(ship => ship.Context, ship => Make(ship, [.. inventory.ItemsIn(ship.Context).Where(item => item.Index >= 0).OrderBy(item => item.Index)], inventory, crew));
    }

    /// <summary>Builds each ship of the player that can go into battle: those with a weapon.</summary>
    public static Dictionary<int, Fitting> OfArmedShips(Session session) =>
        OfAllShips(session).Where(ship => ship.Value.Items.Any(item => item.IsWeapon)).ToDictionary();

    /// <summary>Returns the talents of the player's crew at their present levels.</summary>
    public static IEnumerable<TalentRow> CrewTalents(Session session) => Fittings.TalentsOf(session.Account.Get<CrewState>().Levels);

    private static List<CrewPerksRow> CrewPerksOf(Session session) => Fittings.CrewPerksOf(session.Account.Get<CrewState>().Levels);

    private static Fitting Make(StoredItem ship, List<StoredItem> fitted, InventoryState inventory, List<CrewPerksRow> crew)
    {
        var row = BaseItemRow.GetRow<ShipRow>(ship.Type)!;
        return new(row, (int)InventoryShip.CalcLevel(ship.Xp), [.. fitted.Select(item => item.ToItem()).OfType<InventoryItem>()], crew)
        {
            Skin = inventory.FindSkin(row.IDText)?.Type ?? 0,
        };
    }
}
