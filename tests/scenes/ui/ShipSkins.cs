/*
 * Plays a round of painting one ship, with the test taking the server's part. Visit hands over an
 * inventory and then lists steps that lean on each other: look at a skin, put it on, have it
 * refused, take the old one off. Which skin is worn is read from power_score, 1 for the one that
 * is on and 0 for the others. A step that leaves another skin on would upset the checks after it.
 */
using Zorth.Client.Meta.Shipyard;
using Zorth.Proto;
using Zorth.Rules.Items;

namespace Zorth.Scenes;

/// <summary>The yard's skins: looked at, put on, taken off, and refused.</summary>
public sealed class ShipSkins : ShopScene
{
    /// <summary>
    /// Takes the transient id given in Visit: 4 is SKIN_DEFENDER_S2 and 5 is SKIN_DEFENDER_S3. An
    /// entry of another type makes the cast throw.
    /// </summary>
    private InventoryItem Pot(uint id) => (InventoryItem)Inventory.Items[id];

    protected override void Visit()
    {
        var owned = new Inventory { slots = 60 };
        owned.items.Add(new Item { transient_id = 1, type = IdOf("SHIP_DEFENDER"), context = 0, index = -2, xp = 3 });
        owned.items.Add(new Item { transient_id = 2, type = IdOf("DECK_GUN_R1_E1"), context = 0, index = 0 });
        // Ids run on from the two items above. For i = 2 that gives id 4, SKIN_DEFENDER_S2 and
        // power_score 1, so this one is worn at the start. The xp of a skin holds the number of
        // its ship, not experience.
        foreach (var i in new uint[] { 1, 2, 3 })
            owned.items.Add(new Item
            {
                transient_id = 2 + i,
                type = IdOf("SKIN_DEFENDER_S" + i),
                context = InventoryItemBase.Skins,
                index = (int)i,
                xp = ShipNumbers.Of("SHIP_DEFENDER"),
                power_score = i == 2 ? 1u : 0
            });
        // Level is one more than xp, so one below the highest level means she is fully upgraded.
        // The last check, for the MaxLevel sign, rests on this.
        owned.items.Add(new Item { transient_id = 6, type = IdOf("SHIP_SPEEDER"), context = 1, index = -2, xp = InventoryShip.CalculateMaxLevel(IdOf("SHIP_SPEEDER")) - 1 });
        Inventory.Receive(owned);

        Then("the yard", () => Doors.Open("shipyard"), 1.5f);
        ThenTapIn(Yard, "Inset/CurrentShip/Paint", 1.5f);
        ThenSee("the painter keeps his face in a small window", () =>
            Engine.Scenes.FindNamed("Painter")!.Find("Carpenter")!.Require<Engine.ModelRenderer>() is { Object.ActiveInScene: true, Forced: 0 or 1 });
        ThenTapIn(Yard, "Paints/Pots/List/Viewport/Content/SKIN_DEFENDER_S3/Look", 1);
        // The pairs name S3 first, then S2. Looking must leave S2 on.
        Then("it is only looked at", () => Assert.Equal((0u, 1u), (Pot(5).PowerScore, Pot(4).PowerScore)), 0);
        ThenTapIn(Yard, "Paints/Pots/List/Viewport/Content/SKIN_DEFENDER_S3/Paint", 1);
        Then("it is on", () => Assert.Equal((1u, 0u), (Pot(5).PowerScore, Pot(4).PowerScore)), 0);
        // The skin is named by its type, not by transient id 5, and nothing in the message says
        // what was worn before. Going back to S2 is left to the client.
        Then("the server won't have it", () => Tell(new EquipSkinResult { ship_id = 1, skin_id = IdOf("SKIN_DEFENDER_S3"), is_success = false }), 0.5f);
        Then("the old one is on again", () => Assert.Equal((0u, 1u), (Pot(5).PowerScore, Pot(4).PowerScore)), 0);
        ThenTapIn(Yard, "Paints/Pots/List/Viewport/Content/SKIN_DEFENDER_S2/Off", 1);
        Then("the yard's own colour", () => Assert.Equal(0u, Pot(4).PowerScore), 0);
        // The three skins carry the DEFENDER's number, so the SPEEDER, owned with context 1, has
        // none to show.
        Then("a ship without paints", () => ShipsArea.Instance!.SelectShip(1, true), 1);
        ThenTapIn(Yard, "Paints/Back", 1);
        ThenSee("she is at her best, and has no other button there", () => Yard.Find("Inset/CurrentShip/MaxLevel")!.Active && !Yard.Find("Inset/CurrentShip/LevelUp")!.Active);
    }

    private Engine.SceneObject Yard => Hub.Find("Views/Shipyard")!;
}
