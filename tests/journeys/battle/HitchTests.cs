/*
 * Puts a client and its practice server into one battle, interrupts them seven times in a row, and
 * checks after each time that both agree about the player's ship. There are two kinds of
 * interruption: the line is cut, or only the server is stepped while the client gets no frames.
 * Agreement means that the positions for the same frame lie close together and that a shot from
 * the client is counted by the server. The bots are removed first, so that nobody shoots at the
 * ship between the rounds.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Practice;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>The line is silent for a while, or the player's machine stands still: soon after, the own ship is for the player where it is for everybody else.</summary>
public class HitchTests
{
    private const float Usual = 1.85f, Fastest = 3.6f;

    [Theory]
    [InlineData(Usual)]
    [InlineData(Fastest)]
    public void AfterASilenceOrAHitchBothEndsAgreeAgain(float speed)
    {
        using var journey = new Journey(network: new NetworkConditions { Loss = 0.01, Delay = 0.05, Seed = 3 });
        journey.ReachHarbour();
        var session = journey.Server.Realtime.Sessions.Single();
        var battle = new BattleMap(session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Deathmatch);
        battle.Player.Ship!.Stats.Speed = speed;
        foreach (var other in battle.Match.Fighters)
            other.Bot = null;
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true } && InstanceController.Instance?.CurrentPlayerBoat != null, "The battle", 90);
        var me = InstanceController.Instance!.CurrentPlayerBoat!;
        me.SetAutoPilotMode(AutoPilot.Mode.CoPilot);
        var failures = new List<string>();
        foreach (var (what, silence, hitch) in new[] { ("silence", 0.5, 0.0), ("silence", 1, 0), ("silence", 2, 0), ("silence", 5, 0), ("silence", 8, 0), ("hitch", 0, 1), ("hitch", 0, 5) })
        {
            // Only a ship under way can drift apart: at 1.85 the round starts above 1.48 units a
            // second. It also shows that the last round left her sailing.
            Assert.True(journey.Loop.RunUntil(() => me.Canonical.Velocity.Length() > speed * 0.8f), "The ship lies still");
            if (silence > 0)
                journey.CutLine(silence);
            // A hitch of 1 s makes 30 steps here, a plain silence none.
            for (var i = 0; i < hitch * 30; i++)
            {
                journey.Loop.Time.Advance(1 / 30f);
                journey.Server.Step();
            }
            journey.Loop.Run(3);
            var (here, ship) = (me.Canonical, battle.Player.Ship);
            // The client's own time picks the server's state to compare with, so the delay of the
            // line doesn't count as distance: 2.5 s on the client is frame 75 on the server.
            var apart = Vector3.Distance(here.Position, ship.StateAt((uint)MathF.Round(here.Time.SecondsWrapped * 30)).Position);
            var fired = battle.Player.UsesBySkill.Values.Sum();
            var gun = SkillController.Instance!.Skills[me.Player.ID].Values.First(skill => skill.Dynamic.max_range > 0);
            // Fired ahead along the ship's own course. The server's count of uses must rise within
            // the half second that follows.
            gun.OnActivateLocal(me.Player, me.CurrentTurret!.ShootingPos.Transform, here.Position + here.MovementVector * 5);
            journey.Loop.Run(0.5);
            var counts = battle.Player.UsesBySkill.Values.Sum() > fired;
            if (apart > 0.5f || !counts)
                failures.Add($"{what} of {silence + hitch} s: {apart:0.00} units apart, the shot {(counts ? "counts" : "is refused")}");
        }
        // Failures are gathered, not asserted on the spot, so one run names all the rounds that
        // went wrong.
        Assert.Empty(failures);
    }
}
