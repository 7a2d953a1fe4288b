/*
 * Works out the figures of ships and items twice, with the client's controllers and ItemSystem and
 * with the server's Fitting and ServerSkill, and lists where they differ. The test fills the
 * account and the client from the same crew levels and stored items, one batch of items at a time,
 * and hands each filling to Compare. Compare adds a line to a shared list for each difference, and
 * the test fails at the end if the list isn't empty.
 */
using System.Globalization;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Practice.Tests;

/// <summary>What the harbour shows is what fights: every ship and item, with perks and officers, as both ends work it out.</summary>
public sealed class ShownStatsTests
{
    /// <summary>
    /// Both the step and the size of a batch, so that no item is skipped or fitted twice; the slots
    /// run from 0 to 6.
    /// </summary>
    private const int Aboard = 7;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatIsShownIsWhatFights(bool withPerksAndCrew)
    {
        using var player = new Player().InHarbour();
        // A fixed seed gives the same levels and perks on each run, so a difference can be found
        // again.
        var dice = new Random(5);
        var (account, cargo) = (player.Session.Account, player.Session.Get<PlayerInventory>().State);
        var inventory = SceneObject.Create("Inventory").AddComponent<InventoryController>();
        SceneObject.Create("Crew").AddComponent<CrewController>();
        var crew = new Crew();
        foreach (var officer in StaticData.Crew.Where(row => !row.Obsolete))
        {
            // The upper bound is exclusive, so levels run from 0 to 7; the same number goes to the
            // account and to the client's message.
            var level = withPerksAndCrew ? dice.Next(0, 8) : 0;
            account.Get<CrewState>().Levels[officer.ID] = level;
            crew.members.Add(new CrewMember { id = officer.ID, level = (uint)level });
        }
        CrewController.Instance!.Receive(crew);

        var tables = new MatchTables(player.Server.GetTableText("effects"));
        var items = StaticData.Items.Where(row => row.SlotCategory is not (null or "COSMETIC")).ToList();
        var ships = StaticData.Ships.ToList();
        var perks = StaticData.PerkItems.ToList();
        var wrong = new List<string>();
        for (var first = 0; first < items.Count; first += Aboard)
        {
            // Ships take turns with the batches and start again when they run out: with 10 ships,
            // item 77 opens batch 11 and gets ship 1.
            var ship = ships[first / Aboard % ships.Count];
            cargo.Items.Clear();
            cargo.Items.Add(new StoredItem { Id = 1, Type = ship.ID, Xp = (uint)dice.Next(0, 20), Context = 0, Index = PlayerInventory.ShipIndex });
            foreach (var (slot, row) in items.Skip(first).Take(Aboard).Index())
            {
                cargo.Items.Add(new StoredItem
                {
                    Id = (uint)slot + 2,
                    Type = row.ID,
                    Xp = (uint)dice.Next(0, 12),
                    Context = 0,
                    Index = slot,
                    Perks = withPerksAndCrew ? [.. Enumerable.Range(0, 2).Select(_ => perks[dice.Next(perks.Count)].ID)] : [],
                });
            }
            var message = new Inventory { slots = 60 };
            message.items.AddRange(cargo.Items.Select(thing => thing.ToMessage()));
            inventory.Receive(message);
            Compare(PlayerFitting.OfActiveShip(player.Session), tables, inventory, wrong);
        }
        // Cleared before the assertion, because the controller is reached through a static
        // Instance and a failure would leave it to other tests.
        CrewController.Clear();
        Assert.True(wrong.Count == 0, $"{wrong.Count} figures differ:\n{string.Join('\n', wrong.Take(30))}");
    }

    private static void Compare(Fitting fitting, MatchTables tables, InventoryController inventory, List<string> wrong)
    {
        void Same(string what, float? shown, float fights)
        {
            // The tolerance is a thousandth of the value but at least 0.001: 0.5 for 500, 0.001
            // for 0.2. A stat that the client doesn't have is null and passes.
            if (shown is { } value && Math.Abs(value - fights) > 0.001f * Math.Max(1, Math.Abs(fights)))
                wrong.Add($"{what}: shown {value}, fights {fights}");
        }
        float? Shown(InventoryItemBase item, Attribute attribute) => ItemSystem.ComputeStatEx(attribute, item, null, null)?.FinalValue;

        var (ship, row) = (inventory.GetShip(0)!, fitting.Ship);
        // Each point counts: the shipyard writes the hull without decimals.
        var hull = Shown(ship, Attribute.HIT_POINTS)!.Value.ToString("0", CultureInfo.InvariantCulture);
        // Compared as text, since the tolerance in Same would let a hull of 5004 pass for 5000.
        if (hull != fitting.HitPoints.ToString(CultureInfo.InvariantCulture))
            wrong.Add($"{row.IDText} HIT_POINTS: shown {hull}, fights {fitting.HitPoints}");
        // Compute is given the cap, while the client's value comes without it and is cut here.
        foreach (var (attribute, basis, cap) in new[]
        {
            (Attribute.SPEED, row.Speed, row.MaxSpeed), (Attribute.AGILITY, row.Agility, row.MaxAgility),
            (Attribute.TURRET_ANGULAR_VELOCITY, row.TurretAngularVelocity, row.MaxTurretAngularVelocity), (Attribute.DEFENCE, row.Defence, row.MaxDefence),
        })
            Same($"{row.IDText} {attribute}", MathF.Min(Shown(ship, attribute)!.Value, cap), fitting.Compute(attribute, basis, cap));

        Same($"{row.IDText} power", inventory.EvaluateGearScore(0, InventoryController.GearScoreChangeReason.Initial), fitting.PowerScore);

        foreach (var (slot, item) in fitting.Items.Index())
        {
            var own = inventory.ItemsInContext(0).Single(thing => thing.Index == slot);
            if (item.ItemData.Type != Data.ItemType.Type.SKILL)
            {
                Same($"{item.ItemData.IDText} BASE_VALUE", ((InventoryItem)own).Value, item.Value);
                continue;
            }
            var skill = new ServerSkill(fitting, item, 0, tables);
            foreach (var (attribute, fights) in new (Attribute, float)[]
            {
                (Attribute.BASE_VALUE, skill.Value), (Attribute.COOLDOWN, skill.Cooldown), (Attribute.MAX_RANGE, skill.MaxRange), (Attribute.PROJECTILE_SPEED, skill.Speed),
                (Attribute.SHOT_COOLDOWN, skill.ShotCooldown), (Attribute.CLIP_SIZE, skill.ClipSize ?? 0), (Attribute.PROJECTILE_COUNT, skill.Count),
            })
            {
                // A count of 2.7 becomes 2 and 0.4 becomes 1, while null stays null and is passed
                // over. A skill without a clip counts as 0, so any clip shown for it is a
                // difference.
                var shown = Shown(own, attribute);
                // Shots come whole.
                Same($"{item.ItemData.IDText} {attribute}", attribute is Attribute.CLIP_SIZE or Attribute.PROJECTILE_COUNT && shown is { } count ? MathF.Max(1, MathF.Truncate(count)) : shown, fights);
            }
            // Compared only if the skill has the effect that its row names for the duration and
            // that effect has a duration set.
            if (skill.Effects.FirstOrDefault(effect => effect.Row.EffectID == skill.Row.DurationEffect) is { Duration: { } seconds })
                Same($"{item.ItemData.IDText} DURATION", Shown(own, Attribute.DURATION), seconds);
        }
    }
}
