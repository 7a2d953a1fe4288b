/*
 * Builds the fitting for the active ship in the session's hold, from the ship's table row and the
 * items fitted to it.
 */
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>The player's ships as they go into battle.</summary>
public static class PlayerFitting
{
    /// <summary>The one that sails next.</summary>
    public static Fitting Of(Session session)
    {
        var hold = session.Get<Hold>();
        return Make(hold.ActiveShip, hold.Fitted);
    }

    private static Fitting Make(Possession ship, List<Possession> fitted)
    {
        // Items whose type has no item row are left out.
        var items = fitted.Select(thing => (thing, Row: BaseItemRow.GetRow<ItemRow>(thing.Type)))
            .Where(item => item.Row != null)
            .Select(item => new FittedItem(item.Row!, item.thing.Xp, item.thing.Perks));
        // A ship's Xp counts levels above the first, so 0 means level 1.
        return new Fitting(BaseItemRow.GetRow<ShipRow>(ship.Type)!, (int)ship.Xp + 1, [.. items]);
    }
}
