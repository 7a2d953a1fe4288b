using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Journeys;

/// <summary>Aims and fires by hand; the lookout judges where shells come down and whom the buttons lock.</summary>
public sealed class GunnerTests
{
    [Fact]
    public void TheMouseAimsWhereItGoesAndButtonsStepToTheNextTarget()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        journey.ReachHarbour();
        journey.GoToBattle();
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle");
        var battle = (BattleMap)journey.Server.Realtime.Sessions.Single().Map!;
        // Nobody disturbs: the enemies lie in a fan ahead.
        var way = Vector3.Normalize(-battle.Player.Ship!.State.Position);
        var enemies = battle.Match.Enemies(battle.Player).ToList();
        foreach (var fighter in battle.Match.Fighters.Where(fighter => fighter != battle.Player))
            fighter.Bot = null;
        for (var i = 0; i < enemies.Count; i++)
        {
            var place = battle.Player.Ship.State.Position + Vector3.Transform(way, Quaternion.CreateFromAxisAngle(Vector3.UnitY, 0.35f * (i - 2))) * 9;
            enemies[i].Ship!.Place(place, 0, enemies[i].Ship!.Frame);
        }
        journey.Loop.Run(3);
        // More help than harm: nobody gets above whole.
        battle.Match.Damage(battle.Player, null, null, 100);
        battle.Match.Heal(battle.Player, battle.Player, 5000);
        journey.Loop.Run(1);
        var hand = new Hand(journey);
        var hud = CombatHUD.Instance!.Object;
        var buttons = hud.Find("Controls/Steering/TargetPlace/Target")!;
        hand.Click(buttons);
        journey.Until(() => Aiming.Instance!.GetTargeting()?.CurrentTarget != null, "A locked target", 3);
        foreach (var name in (string[])["Next", "Next", "Before", "Next"])
        {
            var before = Aiming.Instance!.GetTargeting()!.CurrentTarget;
            hand.Click(buttons.Find(name)!);
            Assert.NotEqual(before, Aiming.Instance.GetTargeting()!.CurrentTarget);
            journey.Loop.Run(1);
        }

        // Without a lock the hand aims: up is farther, right is right.
        hand.Click(buttons);
        journey.Loop.Run(2);
        var trigger = FireButton.Instance!.Object;
        var me = InstanceController.Instance!.CurrentPlayerBoat!;
        Vector2 Pull(Vector2 by)
        {
            var at = Pointers.MiddleOf(trigger);
            Input.TellMouse(at);
            journey.Loop.Step(2);
            Input.TellButton(MouseButton.Left, true);
            for (var i = 1; i <= 10; i++)
            {
                journey.Loop.Step(3);
                Input.TellMouse(at + by * i / 10);
            }
            journey.Loop.Run(0.5);
            // The view turns along with the hand: to the side only the sea tells where the gun points.
            var aim = Aiming.Instance!.AimingPosCurrent;
            var seen = new Vector2(VectorMath.Yaw(aim - me.Transform.Position), Camera.Main!.WorldToViewport(aim).Y);
            Input.TellButton(MouseButton.Left, false);
            journey.Loop.Run(4);
            return seen;
        }

        var (up, down) = (Pull(new Vector2(0, 50)), Pull(new Vector2(0, -50)));
        Assert.True(up.Y > down.Y, $"The mouse up aims at {up}, down at {down}");
        var (right, left) = (Pull(new Vector2(60, 0)), Pull(new Vector2(-60, 0)));
        Assert.True(Maths.DeltaAngle(left.X * MathF.PI / 180, right.X * MathF.PI / 180) > 0.05f, $"The mouse to the right aims at {right}, to the left at {left}");
        Assert.True(battle.Player.UsesBySkill.Count > 0 && !me.Dead);

        // From end to end of the fan and back: each ship is meant while the aim is at her, and the view goes with the hand.
        var aiming = Aiming.Instance!;
        foreach (var fan in (Fighter[][])[[.. enemies], [.. enemies.AsEnumerable().Reverse()]])
        {
            (aiming.IsByMouse, aiming.ManualAimingActive) = (true, true);
            var meant = new List<string>();
            for (var step = 0; step < 600; step++)
            {
                var to = fan[step < 150 ? 0 : ^1].Ship!.State.Position;
                aiming.Turn(new Vector2(Math.Clamp(MathF.IEEERemainder(VectorMath.Yaw(to - me.Transform.Position) - VectorMath.Yaw(aiming.AimingPosCurrent - me.Transform.Position), 360), -1, 1), 0));
                journey.Loop.Step();
                if (step > 150 && aiming.GetTargeting()!.CurrentTarget?.Player.Name is { } name && meant.LastOrDefault() != name)
                    meant.Add(name);
            }
            aiming.ManualAimingActive = false;
            journey.Loop.Run(1);
            Assert.Equal(fan.Select(enemy => enemy.Name), meant);
        }
        Assert.Empty(journey.Errors);
    }
}
