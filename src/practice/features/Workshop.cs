/*
 * Handles the client's requests to level up a ship or item and to evolve an item, by changing the
 * Xp or Type of a Possession in the Hold. Each path tests its conditions first and calls
 * Wallet.Pay last, so a refused request costs nothing. Granted or not, a request for a possession
 * that is found ends with SendBalances and Hold.Update; an unknown id is ignored.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>Makes ships and items better for their price.</summary>
public sealed class Workshop : Feature
{
    private Hold Hold => Get<Hold>();

    private Wallet Wallet => Get<Wallet>();

    protected internal override void Start()
    {
        On<LevelUpItem>(message => LevelUp(message.transient_id));
        On<Evolution>(Evolve);
    }

    private void LevelUp(uint id)
    {
        if (Hold.Cargo.Find(id) is not { } thing)
            return;
        if (BaseItemRow.GetRow<ShipRow>(thing.Type) is { } ship)
            LevelUpShip(thing, ship);
        else if (BaseItemRow.GetRow<ItemRow>(thing.Type) is { ObsoleteItem: not true } row)
            LevelUpItem(thing, row);
        // The client has counted price and level already; whatever came of it, this is the truth.
        Wallet.SendBalances();
        Hold.Update(thing);
    }

    private void LevelUpShip(Possession thing, ShipRow ship)
    {
        var levels = ShipLevelRow.GetLevelsForShip(ship.IDText);
        // A ship's Xp counts the levels gained: Xp 2 is level 3, so row 3 gives the price and row
        // 4 the captain level needed. At the highest level there is no next row, and nothing is
        // paid.
        var level = thing.Xp + 1;
        if (levels.Find(row => row.Level == level) is { } now && levels.Find(row => row.Level == level + 1) is { } next
            && CaptainCurve.CaptainLevel(Account.Get<Profile>().Xp) >= next.MinCaptainLevel && Wallet.Pay([new Price(now.UpgradeCurrency, (int)now.UpgradeCost)]))
            thing.Xp++;
    }

    private void LevelUpItem(Possession thing, ItemRow row)
    {
        var item = new InventoryLevel(row, (int)thing.Xp);
        if (!item.IsHighest && LevelCostRow.GetLevelCost(row.LevelCostID, item.Level) is { } cost && Wallet.Pay(cost.Prices))
            thing.Xp = (uint)item.NextXp;
    }

    /// <summary>Level and experience of an item by its curve.</summary>
    private readonly struct InventoryLevel
    {
        private readonly List<int> m_curve;

        public InventoryLevel(ItemRow row, int xp)
        {
            m_curve = [.. StaticData.XPCurves.Single(curve => curve.CurveID == row.CurveID).Values];
            // The level is the index of the first threshold above xp, from 1 on. With a curve of
            // 0, 10, 30, an xp of 10 gives level 2 and NextXp 30; an xp of 30 finds none and gives
            // 3, the highest.
            var above = m_curve.FindIndex(1, value => xp < value);
            Level = above < 0 ? m_curve.Count : above;
        }

        public int Level { get; }

        public bool IsHighest => Level >= m_curve.Count;

        /// <summary>
        /// Valid only while IsHighest is false, else the index lies behind the end of the curve.
        /// </summary>
        public int NextXp => m_curve[Level];
    }

    private void Evolve(Evolution message)
    {
        if (Hold.Cargo.Find(message.item_id) is not { } thing)
            return;
        // Repeated ids count once, unknown ones drop out, and the item can't be fed to itself.
        var feed = message.feed.Distinct().Select(Hold.Cargo.Find).OfType<Possession>().Where(item => item != thing).ToList();
        // Materials must match in kind and number but not in order: A, B, A fits A, A, B, while A,
        // B doesn't.
        if (StaticData.Evolution.SingleOrDefault(row => row.EvolutionID == message.evolution_id) is { } evolution
            && BaseItemRow.GetRow<ItemRow>(thing.Type) is { ObsoleteItem: not true } row && row.IDText == evolution.SourceID
            && new InventoryLevel(row, (int)thing.Xp).IsHighest && BaseItemRow.GetRow<ItemRow>(evolution.TargetID) is { } target
            && feed.Select(item => BaseItemRow.GetRow<BaseItemRow>(item.Type)!.IDText).Order().SequenceEqual(evolution.Materials.Order()) && Wallet.Pay(evolution.Prices))
        {
            (thing.Type, thing.Xp) = (target.ID, (uint)Math.Max(0, (int)evolution.TargetLevel - 1));
            if (feed.Count > 0)
                Hold.Take(feed);
        }
        else if (feed.Count > 0)
        {
            Hold.Return(feed);
        }
        Wallet.SendBalances();
        Hold.Update(thing);
    }
}
