/*
 * Checks that a ship which gets no steering orders from the test keeps inside the safe circle. The
 * session is moved from the harbour to a battle with a single circle, and all rivals but one are
 * sunk. Two handlers then run before each frame: Shipmaster's step, and one that puts the rival
 * back at the berth and counts the frames the ship spends outside the circle.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Startup;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

public class StormJourneys
{
    /// <summary>Left alone he knows of enemies and coasts only.</summary>
    [Fact]
    public void TheCoPilotKeepsOutOfTheStorm()
    {
        using var journey = new Journey();
        journey.Until(() => InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour");
        var session = journey.Server.Realtime.Sessions.Single();
        var rules = BattleRules.FreeForAll;
        rules.safe_area.Clear();
        rules.safe_area.Add(new ArenaRules.SafeArea { activation_time = 45 * 30, radius = 16 });
        var battle = new BattleMap(session, StaticData.Maps.First(row => row.FileName == "starfish" && row.Type == MapType.Type.ARENA), rules, null);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 60);
        var me = battle.Player;
        var circle = battle.Match.Objectives.OfType<SafeCircle>().Single();
        // The one rival who is left lies where the ship begins, outside the circle that comes: he would stay with her.
        var rival = battle.Match.Enemies(me).First();
        foreach (var fighter in battle.Match.Enemies(me).Skip(1).ToList())
            battle.Match.Damage(fighter, null, null, 1e6f);
        var (berth, stormy, last) = (me.Ship!.State.Position, 0, 0u);
        journey.Loop.BeforeFrame += new Shipmaster().Step;
        journey.Loop.BeforeFrame += () =>
        {
            // The loop may come round more than once in a battle frame; without this a frame in
            // the storm could count twice.
            if (battle.Match.Frame == last)
                return;
            last = battle.Match.Frame;
            rival.Ship!.Place(berth, 0, rival.Ship.Frame);
            foreach (var fighter in (Fighter[])[me, rival])
            {
                if (fighter.HealthShare < 0.6f)
                    Outing.Weaken(battle, fighter, fighter.MaxHealth);
            }
            stormy += (me.Ship!.State.Position.ToPlane() - new PlaneVector(circle.Centre.X, circle.Centre.Y)).magnitude > circle.Radius ? 1 : 0;
        };
        // The circle's activation time is 45 * 30 = 1350 frames and the wait ends after 2250, so
        // 900 frames remain, half a minute at 30 a second.
        journey.Until(() => battle.Match.Frame > battle.Match.BattleStart + 75 * 30, "Half a minute with the storm", 90);
        // Up to 89 frames outside, just under three seconds, are forgiven.
        Assert.True(stormy < 3 * 30, $"{stormy} frames in the storm");
    }
}
