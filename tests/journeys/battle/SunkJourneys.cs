/*
 * Plays whole battles through client and server together and compares what the player sees with
 * what the match holds. StartBattle brings the session from the harbour into an arena; the tests
 * then wait for the state they need, sink ships with far more damage than any can bear, and look
 * at the boats, skills, camera or HUD. The last test runs its match by hand first and only then
 * lets the session in as a spectator. Server and client need time to agree, so nearly every step
 * is followed by a wait.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Items;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Journeys;

/// <summary>Ships sink, lie still, and come back as new ones; and others come to watch.</summary>
public class SunkJourneys
{
    /// <summary>
    /// Returns as soon as the server has the battle, before the client has loaded it, so callers
    /// wait for the ArenaController state they need. The harbour comes first because Single needs
    /// exactly one session to be there.
    /// </summary>
    private static BattleMap StartBattle(Journey journey, Data.ArenaRules? rules = null)
    {
        journey.ReachHarbour();
        var session = journey.Server.Realtime.Sessions.Single();
        rules ??= BattleRules.Deathmatch;
        // Not every arena can host every mode: the first one whose map file lists the mode of
        // these rules is taken.
        var row = StaticData.Maps.First(map => map.Type == MapType.Type.ARENA && MapFiles.Load(map.FileName)!.Modes.Contains(BattleRules.ModeOf(rules)));
        var battle = new BattleMap(session, row, rules);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        return battle;
    }

    [Fact]
    public void AWreckLiesStillAndTheNextShipBeginsAnew()
    {
        using var journey = new Journey(network: new NetworkConditions { Delay = 0.05 });
        var battle = StartBattle(journey);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true } && InstanceController.Instance?.CurrentPlayerBoat != null, "The battle", 90);
        var me = InstanceController.Instance!.CurrentPlayerBoat!;
        me.SetAutoPilotMode(AutoPilot.Mode.CoPilot);
        journey.Loop.Run(4);
        // A skill without range needs no target, so the zero vector will do. It is used only to
        // have something cooling down when the ship sinks; the next ship must not inherit that.
        var kit = SkillController.Instance!.Skills[me.Player.ID].Values.First(skill => skill.Dynamic.max_range == 0);
        kit.OnActivateLocal(me.Player, me.Transform, Vector3.Zero);
        journey.Loop.Run(0.5);
        // The mate has to be moving when he sinks, or a wreck that drifts on would not be noticed.
        var mate = battle.Match.Fighters.First(fighter => fighter.Team == battle.Player.Team && fighter != battle.Player && fighter.Ship!.State.Velocity.Length() > 0.5f);
        foreach (var fighter in new[] { mate, battle.Player })
            battle.Match.Damage(fighter, null, null, 1e6f);
        journey.Loop.Run(5);
        foreach (var fighter in new[] { mate, battle.Player })
        {
            var (wreck, there) = (InstanceController.Instance.Boats[fighter.Ship!.Id], fighter.Ship.State.Position);
            // The client's wreck must lie where the server has the ship, to a hundredth of a unit.
            Assert.InRange(Vector3.Distance(there, wreck.Transform.Position), 0, 0.01f);
            // Asked for a frame ahead, the state must give the same place: no speed from before
            // the sinking may carry the wreck on.
            Assert.InRange(Vector3.Distance(there, wreck.GetState(SyncedTime.FrameFixedNow + 1).Position), 0, 0.01f);
        }
        journey.Until(() => InstanceController.Instance.CurrentPlayerBoat is { Dead: false }, "The next ship");
        journey.Loop.Run(0.3);
        Assert.All(SkillController.Instance.Skills[me.Player.ID].Values, skill => Assert.Equal(0, skill.TotalCooldown()));
        Assert.False(CombatHUD.Instance!.Object.Find("Health/Change")!.Active);
    }

    /// <summary>Also on another ship, whose bar begins with another one. Only a change by hand is heard.</summary>
    [Fact]
    public void TheGunThatWasInHandIsInHandAgain()
    {
        using var journey = new Journey(network: new NetworkConditions { Delay = 0.05 });
        var battle = StartBattle(journey);
        var me = battle.Player;
        // Counts the sound of a weapon change over all four rounds; the one change by hand must be
        // the only one heard.
        var changes = 0;
        void Hear(string name, SoundAction action, SceneObject? owner, string? plays) => changes += name == "sfx/weapons/weapon_change" ? 1 : 0;
        SoundEvents.Posted += Hear;
        // The order of the names is the order on the bar: the first item gets slot 0, the next
        // slot 1.
        static Fitting With(params string[] items) =>
            new(BaseItemRow.GetRow<ShipRow>("SHIP_SHOOTER")!, 1, [.. items.Select((item, slot) => InventoryItem.AtLevel(BaseItemRow.GetRow<ItemRow>(item + "_R1_E1")!, 1, slot))]);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true } && InstanceController.Instance?.CurrentPlayerBoat != null, "The battle", 90);
        // DECK_GUN comes first, and then MORTAR is chosen by hand. It is found again in the third
        // place of the next bar, and stays when null keeps the fitting. The last bar has no
        // MORTAR, so its first gun, LONG_GUN, is taken.
        foreach (var (next, expected) in new[]
        {
            (With("DECK_GUN", "MORTAR"), "DECK_GUN"),
            (With("LONG_GUN", "PATCH_KIT", "MORTAR", "DECK_GUN"), "MORTAR"),
            (null, "MORTAR"),
            (With("LONG_GUN", "DECK_GUN"), "LONG_GUN"),
        })
        {
            me.NextFitting = next ?? me.NextFitting;
            battle.Match.Damage(me, null, null, 1e6f);
            // Without waiting for the wreck first, the next wait would be content with the old
            // ship, which is still afloat on the client.
            journey.Until(() => InstanceController.Instance!.CurrentPlayerBoat is not { Dead: false }, "The wreck");
            journey.Until(() => InstanceController.Instance!.CurrentPlayerBoat is { Dead: false }, "The next ship");
            journey.Loop.Run(0.5);
            // The client's selection and the weapon in the server's hands must both be the
            // expected one.
            Assert.Equal((expected, expected), (CombatSkills.Instance!.SelectedSkill!.Static.ID, me.Weapon!.Row.ID));
            if (expected == "DECK_GUN")
                CombatSkills.Instance.SelectNextActivatable(1);
            journey.Loop.Run(0.5);
        }
        // The event is reached through the type and not through the journey, so the handler has to
        // be taken off by hand.
        SoundEvents.Posted -= Hear;
        Assert.Equal(1, changes);
    }

    [Fact]
    public void WhileShipsAreChosenTheCameraLooksOverTheArena()
    {
        using var journey = new Journey();
        StartBattle(journey, BattleRules.PointControl());
        journey.Until(() => ArenaController.Instance is { IsPreBattleState: true }, "The countdown", 90);
        journey.Loop.Run(2);
        // No ship has been given out yet, so the camera has none to follow and must find its own
        // view: above the arena and tilted downwards.
        Assert.Null(InstanceController.Instance!.CurrentPlayerBoat);
        var eye = Camera.Main!.Transform.Position;
        Assert.InRange(eye.Y, 3, 30);
        Assert.True(Camera.Main.Transform.Forward.Y < -0.1f);
    }

    /// <summary>Of all captains the best is the one that a spectator comes for.</summary>
    [Fact]
    public void WhoComesToWatchAfterTheBestHasSunkSeesTheOthersAndTheLosses()
    {
        using var journey = new Journey();
        journey.ReachHarbour();
        var session = journey.Server.Realtime.Sessions.Single();
        var (match, map) = SpectatedBattles.MakeRankedMatch(session, journey.Server.World.Ranking().First());
        match.Start(0);
        // The match runs without a watcher for 90 steps before the mine is laid and for 60 after
        // it, so both the mine and the loss are older than the spectator's arrival.
        for (var i = 0; i < 90; i++)
            match.Step();
        var (layer, mine) = match.Fighters.SelectMany(fighter => fighter.Skills.Select(skill => (fighter, skill))).First(own => own.skill.Row.ID == "SEA_MINE");
        match.Activate(new Activation(layer, mine, match.Frame, layer.Ship!.State.Position));
        for (var i = 0; i < 60; i++)
            match.Step();
        var best = match.Fighters.MaxBy(fighter => fighter.Infamy)!;
        // An enemy is named with the damage here, where the other tests pass null, and one side's
        // count of kills must then show 1.
        match.Damage(best, match.Enemies(best).First(), null, 1e6f);
        var replay = SpectatedBattles.Watch(session, match, map);
        session.MoveToMap(replay);
        journey.Server.Add(replay);
        journey.Until(() => ObserverCameraController.Current is { Boat.Dead: false }, "Somebody to watch", 90);
        journey.Loop.Run(2);
        string[] counts = [.. new[] { "Own", "Other" }.Select(side => CombatHUD.Instance!.Object.Find($"Top/Clock/{side}Kills/Value")!.Require<Label>().Text)];
        // Which side is called Own depends on who is being watched, so the two counts are sorted
        // before they are compared.
        Assert.Equal(["0", "1"], counts.Order());
        Assert.Contains(Scenes.FindAll<Client.Battle.Combat.Projectile>(), shot => shot.GetProjectileData().Type == ProjectileType.Type.MINE && shot.Player.ID == layer.Id);
        var first = ObserverCameraController.Current!.Boat!;
        ObservedShips.Change(ObservedShips.Direction.Next, ObservedShips.AllowsEnemies);
        Assert.NotSame(first, ObserverCameraController.Current.Boat);
        journey.Loop.Run(1);

        // A drag that begins on the ship turns the view as any other.
        var ship = ObserverCameraController.Current.Boat!;
        // The direction from ship to camera at length 1, so that the dot product of two of them is
        // the cosine of the angle between.
        Vector3 Behind() => Vector3.Normalize(ObserverCameraController.Current!.PositionTarget - ship.MeshRoot!.Transform.Position);
        var at = Camera.Main!.WorldToScreen(ship.MeshRoot!.Transform.Position + new Vector3(0, 0.2f, 0));
        var before = Behind();
        // The mouse gets its place and two frames before the button goes down, so that the press
        // begins on the ship and not where the pointer was before.
        Input.TellMouse(new Vector2(at.X, at.Y));
        journey.Loop.Step(2);
        Input.TellButton(MouseButton.Left, true);
        journey.Loop.Step(2);
        Assert.NotNull(ship.GetInChildren<ClickableShipPart>());
        // Ten moves of 40 pixels, one a frame, make a drag of 400 to the right.
        for (var i = 1; i <= 10; i++)
        {
            Input.TellMouse(new Vector2(at.X + i * 40, at.Y));
            journey.Loop.Step();
        }
        var turned = Vector3.Dot(before, Behind());
        Input.TellButton(MouseButton.Left, false);
        journey.Loop.Step(2);
        // A cosine of 0.6 is about 53 degrees; the view must have turned at least that far while
        // the button was still held.
        Assert.InRange(turned, -1, 0.6f);
    }
}
