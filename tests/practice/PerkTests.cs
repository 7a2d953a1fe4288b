/*
 * Checks where perks can be put, what it costs to swap them, what they do in battle and what
 * becomes of those that an old account has in the wrong place. The first test sends requests and
 * carries one gun through all its steps, so each check builds on the perks and the balance that
 * the one before left. The others build a skill from a fitted gun, or load a whole inventory at
 * once.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Perks go onto items that they suit, one of a kind, and come off for their price.</summary>
public sealed class PerkTests
{
    private static uint Id(string name) => BaseItemRow.GetRow<BaseItemRow>(name)!.ID;

    [Fact]
    public void PerksGoWhereTheySuit()
    {
        using var player = new Player().InHarbour();
        var (inventory, wallet) = (player.Session.Get<PlayerInventory>(), player.Session.Get<Wallet>());
        var gun = inventory.Give(Id("DECK_GUN_R1_E2"));
        // Slotting and swapping are both answered with an UpdateInventory that lists the gun, also
        // when nothing was changed. A refusal therefore shows as the same perks as before, and a
        // missing answer fails in Ask.
        List<uint> PerksOf(StoredItem perk, bool swap = false, uint index = 0) => player.Ask<UpdateInventory>(swap
            ? new SwapPerk { item_id = gun.Id, perk_index = index, perk_id = perk.Id }
            : new SlotPerk { target_id = gun.Id, source_id = perk.Id }).items.First(item => item.transient_id == gun.Id).perks;

        var (heavy, barrel) = (Id("PERK_HEAVY_CHARGE_R1"), Id("PERK_LONG_BARREL_R1"));
        Assert.Equal([heavy], PerksOf(inventory.Give(heavy)));
        var second = inventory.Give(Id("PERK_HEAVY_CHARGE_R3"));
        Assert.Equal([heavy], PerksOf(second));                                 // one of its kind is there
        Assert.Equal([heavy], PerksOf(inventory.Give(Id("DECK_GUN_R1_E1"))));        // no perk at all
        Assert.Equal([heavy, barrel], PerksOf(inventory.Give(barrel)));
        var third = inventory.Give(Id("PERK_CAREFUL_LOADING_R1"));
        Assert.Equal([heavy, barrel], PerksOf(third));                          // no place left
        Assert.Contains(third, inventory.State.Items);

        // Off they come for their price only; the one in the way doesn't count.
        wallet.Add(ResourceType.Type.SC_ITEM, -wallet[ResourceType.Type.SC_ITEM]);
        wallet.Add(ResourceType.Type.HC, -wallet[ResourceType.Type.HC]);
        // With both balances at 0 the swap is refused, and the gun keeps what it had.
        Assert.Equal([heavy, barrel], PerksOf(second, swap: true));
        wallet.Add(ResourceType.Type.SC_ITEM, 1000);
        Assert.Equal([Id("PERK_HEAVY_CHARGE_R3"), barrel], PerksOf(second, swap: true));
        // The stored item that held the new perk now holds the one taken off, and the swap cost 20
        // of the 1000.
        Assert.Equal((heavy, 980), (second.Type, wallet[ResourceType.Type.SC_ITEM]));
        Assert.Equal([Id("PERK_HEAVY_CHARGE_R3"), barrel], PerksOf(third, swap: true, index: 7));
        Assert.Equal(barrel, player.Ask<AddInventory>(new SalvagePerk { item_id = gun.Id, perk_index = 1 }).items.Single().type);
        Assert.Equal([Id("PERK_HEAVY_CHARGE_R3")], gun.Perks);
        // There is no perk at index 9, so the answer is the unchanged gun instead of an
        // AddInventory.
        Assert.Equal([Id("PERK_HEAVY_CHARGE_R3")], player.Ask<UpdateInventory>(new SalvagePerk { item_id = gun.Id, perk_index = 9 }).items.Single().perks);
    }

    [Fact]
    public void EachPerkOfAThingDoesItsWork()
    {
        using var player = new Player();
        ServerSkill Fit(params string[] perks)
        {
            var gun = InventoryItem.AtLevel(BaseItemRow.GetRow<ItemRow>("DECK_GUN_R1_E2")!, 1, 0);
            gun.Perks.AddRange(perks.Select(Id));
            return new ServerSkill(new Fitting(BaseItemRow.GetRow<ShipRow>("SHIP_SHOOTER")!, 1, [gun]), gun, 0, new MatchTables(player.Server.GetTableText("effects")));
        }

        const string heavy = "PERK_HEAVY_CHARGE_R3", far = "PERK_LONG_BARREL_R3";
        // Each line adds one perk behind another. If only the first perk counted, both sides would
        // be equal; the order is turned round in the second line so that each perk is once the
        // later one.
        Assert.True(Fit(heavy, far).MaxRange > Fit(heavy).MaxRange);
        Assert.True(Fit(far, heavy).Value > Fit(far).Value);
    }

    /// <summary>An account may be from a time when more fitted: what was paid for lies in the hold then.</summary>
    [Fact]
    public void PerksWithoutAPlaceComeBack()
    {
        using var player = new Player().InHarbour();
        var inventory = player.Session.Get<PlayerInventory>();
        var (heavy, loading, hands) = (Id("PERK_HEAVY_CHARGE_R1"), Id("PERK_CAREFUL_LOADING_R4"), Id("PERK_STEADY_HANDS_R5"));
        StoredItem Aboard(uint id, string type, int index, params uint[] perks) => new() { Id = id, Type = Id(type), Context = 0, Index = index, Perks = [.. perks] };
        inventory.ReplaceAll([Aboard(1, "SHIP_SHOOTER", PlayerInventory.ShipIndex), Aboard(2, "PATCH_KIT_R1_E3", 2, hands, heavy, loading), Aboard(3, "PLATES_R1_E1", 4, heavy, heavy, 77)], 60);

        // hands goes although it stands first, so places aren't simply cut off at the end. The
        // plates keep one heavy of two, and the unknown 77 vanishes: only the second heavy and
        // hands reach the store room.
        Assert.Equal([heavy, loading], inventory.State.Find(2)!.Perks);
        Assert.Equal([heavy], inventory.State.Find(3)!.Perks);
        Assert.Equal([heavy, hands], inventory.State.ItemsIn(PlayerInventory.StoreRoom).Select(thing => thing.Type).Order());
    }
}
