using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The player's ships as they go into battle.</summary>
public static class PlayerFitting
{
    /// <summary>The one that sails next.</summary>
    public static Fitting OfActiveShip(Session session)
    {
        var inventory = session.Get<PlayerInventory>();
        return Make(inventory.ActiveShip, inventory.FittedItems, inventory.State, CrewPerksOf(session));
    }

    /// <summary>All of them, by the number that the client knows them by.</summary>
    public static Dictionary<int, Fitting> OfAllShips(Session session)
    {
        var cargo = session.Get<PlayerInventory>().State;
        var crew = CrewPerksOf(session);
        return cargo.Items.Where(thing => thing is { Context: >= 0, Index: PlayerInventory.ShipItself })
            .ToDictionary(ship => ship.Context, ship => Make(ship, [.. cargo.ItemsIn(ship.Context).Where(thing => thing.Index >= 0).OrderBy(thing => thing.Index)], cargo, crew));
    }

    public static IEnumerable<TalentRow> Talents(Session session) => Fittings.TalentsOf(session.Account.Get<CrewState>().Levels);

    private static List<CrewPerksRow> CrewPerksOf(Session session) => Fittings.CrewOf(session.Account.Get<CrewState>().Levels);

    private static Fitting Make(StoredItem ship, List<StoredItem> fitted, InventoryState cargo, List<CrewPerksRow> crew)
    {
        var row = BaseItemRow.GetRow<ShipRow>(ship.Type)!;
        return new(row, (int)InventoryShip.CalcLevel(ship.Xp), [.. fitted.Select(thing => thing.ToItem()).OfType<InventoryItem>()], crew)
        {
            Paint = cargo.FindSkin(row.IDText)?.Type ?? 0,
        };
    }
}
