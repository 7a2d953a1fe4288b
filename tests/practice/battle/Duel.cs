/*
 * Sets up a small battle without server or client, in which ships are placed exactly and time is
 * stepped by hand. The constructor adds Me to team 1 and Other to team 2, starts the match and
 * puts them the given distance apart along x; Use then fires from Me, Run steps the match and Lost
 * reads the damage. Item rows can be looked up only once the static tables are loaded, which the
 * first static field sees to, since static fields are set in the order written.
 */
using System.Numerics;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Maps;
using Zorth.Rules.Motion;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Two ships at rest on open water, one east of the other, in the middle of a battle.</summary>
public sealed class Duel
{
    private static readonly DataFiles s_files = Load();
    private static readonly MapFile s_map = MapFiles.Load("two-mouths")!;
    private static readonly ShipSimulation s_sea = MapSimulation.Create(s_map);

    private static DataFiles Load()
    {
        var files = new DataFiles(Content.Root);
        StaticData.Load(files.GetText);
        return files;
    }

    /// <param name="mine">Item families on the first ship.</param>
    /// <param name="theirs">And on the other.</param>
    public Duel(string mine, float distance, string theirs = "DECK_GUN", int seed = 5, ArenaRules? rules = null, string? map = null, bool captures = false)
    {
        rules ??= BattleRules.Ranked;
        // This replaces the capture setting of whatever rules came in, so rules that should have
        // it on need captures: true as well.
        rules.capture = captures;
        Match = new Match(map == null ? s_map : MapFiles.Load(map)!, map == null ? s_sea : MapSimulation.Create(MapFiles.Load(map)!), rules, new MatchTables(s_files.GetText("effects")), seed, 30);
        (Me, Other) = (Add(1, mine), Add(2, theirs));
        Match.Start(0);
        Match.Step();
        // The ships are put here after the start and a first step, so that these places replace
        // those they had before.
        Put(Me, -37, 2);
        Put(Other, -37 + distance, 2);
        Match.Step();
    }

    public Match Match { get; }

    public Fighter Me { get; }

    public Fighter Other { get; }

    private Fighter Add(uint team, string families)
    {
        // Slots follow the order of the string: "DECK_GUN RATTLE_GUN" puts DECK_GUN_R1_E1 in slot
        // 0 and RATTLE_GUN_R1_E1 in slot 1.
        var items = families.Split(' ').Select((family, slot) => InventoryItem.AtLevel(BaseItemRow.GetRow<ItemRow>(family + "_R1_E1")!, 1, slot));
        return Match.Add(new Fighter(team, team, "", 1, new Fitting(BaseItemRow.GetRow<ShipRow>("SHIP_SHOOTER")!, 1, [.. items])));
    }

    public void Put(Fighter fighter, float x, float z) => fighter.Ship!.Place(new Vector3(x, 0, z), 0, fighter.Ship.Frame);

    /// <summary>The other ship sails on at full speed.</summary>
    public void Sail(float heading, float speed)
    {
        var ship = Other.Ship!;
        ship.Stats.Speed = speed;
        // Heading 0 points along z and a quarter turn along x: a speed of 3 gives (0, 0, 3) or (3,
        // 0, 0).
        ship.Set(ship.State with { Orientation = heading, Velocity = new Vector3(MathF.Sin(heading), 0, MathF.Cos(heading)) * speed }, ship.Frame);
        ship.Steer(ship.Frame, new PlayerInput(0, 1));
    }

    /// <summary>Another ship of the first one's side, this far from the target.</summary>
    public Fighter AddMate(float aside)
    {
        var mate = Add(1, "DECK_GUN");
        mate.Ship!.Place(Other.Ship!.State.Position + new Vector3(0, 0, aside), 0, mate.Ship.Frame);
        return mate;
    }

    /// <summary>Another ship of the other side, this far behind the target.</summary>
    public Fighter AddFoe(float behind)
    {
        var foe = Add(2, "DECK_GUN");
        foe.Ship!.Place(Other.Ship!.State.Position + new Vector3(behind, 0, 0), 0, foe.Ship.Frame);
        return foe;
    }

    public void Use(string skill, Fighter? at = null)
    {
        // The skill has to be aboard, or First throws.
        var weapon = Me.Skills.First(s => s.Row.ID == skill);
        var muzzle = Me.Ship!.State.Position + new Vector3(0.4f, 0.45f, 0);
        Match.Activate(Activation.Aim(Me, weapon, Match.Frame, muzzle, (at ?? Other).Ship!.State.Position with { Y = skill == "TORPEDO" ? 0.45f : 0.15f }));
    }

    public void Run(float seconds)
    {
        // A part of a step counts as a whole one: 0.05 seconds make 1.5, so two steps.
        for (var i = 0; i < seconds * 30; i++)
            Match.Step();
    }

    public int Lost => Other.MaxHealth - Other.Health;
}
