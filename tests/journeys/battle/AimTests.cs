/*
 * Compares the client's forecast of a shot with what the server's match makes of it, and checks
 * that the forecast holds still while nobody moves the aim. Each test calls Begin first, which
 * reaches a battle, fills m_match, m_me and m_other and clears the field; Sail then puts the one
 * target on a course. Fire asks for the forecast and shoots with the same velocity on the server.
 * Ships are moved on the server's side, so the loop has to run a little before the client's
 * picture is right.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Practice;
using Zorth.Rules.Items;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>Green says "let go now": what the client foretells of a shot, against what the server makes of it.</summary>
public sealed class AimTests : IDisposable
{
    /// <summary>
    /// Sail starts the target this many seconds early: 1.9 * 0.2 puts her 0.38 behind the wanted
    /// place, which she covers while the loop runs.
    /// </summary>
    private const float Speed = 1.9f, Settling = 0.2f;

    private static readonly string[] s_guns =
        ["DECK_GUN", "SWIVEL_GUN", "LONG_GUN", "SCATTER_GUN", "RATTLE_GUN", "BREAKER_GUN", "MORTAR", "TORPEDO", "HARPOON", "SHOCK_SHELL", "NET_SHOT"];

    private readonly Journey m_journey = new(frameSeconds: 1 / 15f);
    /// <summary>
    /// Null until Begin has run; xUnit makes a new instance for each test, so no match is carried
    /// over.
    /// </summary>
    private Match m_match = null!;
    private Fighter m_me = null!, m_other = null!;

    public void Dispose() => m_journey.Dispose();

    /// <summary>Ships that stand, cross, come and flee, at three distances, and every gun: at where she will be, and to both sides of it.</summary>
    [Fact]
    public void WhatWasGreenHitsAndWhatWasRedDoesnt()
    {
        var away = Begin();
        (string, Vector3)[] courses = [("stands", Vector3.Zero), ("crosses", Vector3.UnitZ * Speed), ("comes", -away * Speed), ("flees", away * Speed)];
        var faults = new List<string>();
        foreach (var gun in s_guns)
        {
            var weapon = new ServerSkill(m_me.Fitting, InventoryItem.AtLevel(BaseItemRow.GetRow<ItemRow>(gun + "_R1_E1")!, 1, 0), 0, m_match.Tables);
            // The client's skill is built from the server's own data for this gun, so both sides
            // reckon with the same values.
            var skill = new Skill(weapon.MakeData(m_me.Id));
            var shots = new List<(bool IsGreen, Shot Shot)>();
            var log = $"{gun,-12}";
            foreach (var (course, velocity) in courses)
            {
                log += $" {course}";
                foreach (var share in (float[])[0.35f, 0.6f, 0.85f])
                {
                    Sail(m_me.Ship!.State.Position + away * (share * weapon.MaxRange), velocity);
                    var fired = Fire(weapon, skill);
                    // HasDoneDamage can be relied on once a shot is over, and the next Sail would
                    // move the target away from shells still in flight.
                    m_journey.Until(() => fired.TrueForAll(shot => shot.Shot.IsOver), "The end of every shot");
                    shots.AddRange(fired);
                    // G is green and hit, ! is green but missed, ? is red yet hit, - is red and
                    // missed.
                    log += " " + string.Concat(fired.Select(shot => (shot.IsGreen, shot.Shot.HasDoneDamage) switch { (true, true) => 'G', (true, false) => '!', (false, true) => '?', _ => '-' }));
                }
            }
            TestContext.Current.TestOutputHelper?.WriteLine(log);
            var (green, red) = (shots.FindAll(shot => shot.IsGreen), shots.FindAll(shot => !shot.IsGreen));
            // Four courses, three distances and seven aims make 84 shots for a gun. Twelve of each
            // colour are required so that the shares mean something. Of 20 green shots 18 must
            // hit, and of 20 red ones 2 may.
            if (green.Count < 12 || red.Count < 12 || green.Count(shot => shot.Shot.HasDoneDamage) < 0.9 * green.Count || red.Count(shot => shot.Shot.HasDoneDamage) > 0.1 * red.Count)
                faults.Add(log);
        }
        Assert.Empty(faults);
    }

    /// <summary>The server stops shells there.</summary>
    [Fact]
    public void AWreckInTheWayIsInTheWay()
    {
        var away = Begin();
        var gun = new ServerSkill(m_me.Fitting, InventoryItem.AtLevel(BaseItemRow.GetRow<ItemRow>("DECK_GUN_R1_E1")!, 1, 0), 0, m_match.Tables);
        var wreck = m_match.Enemies(m_me).Last();
        // Three ahead, on the line to the target that Sail puts five ahead, so she lies between
        // the muzzle and the aim.
        wreck.Ship!.Place(m_me.Ship!.State.Position + away * 3, MathF.PI / 2, wreck.Ship.Frame);
        m_journey.Loop.Run(2);
        foreach (var isSunk in (bool[])[false, true])
        {
            if (isSunk)
                m_match.Damage(wreck, null, null, 1_000_000);
            Sail(m_me.Ship.State.Position + away * 5, Vector3.Zero);
            var muzzle = m_me.Ship.State.Position + new Vector3(0, 0.45f, 0);
            var skill = new Skill(gun.MakeData(m_me.Id));
            skill.CalculateProjectileFiringVector(muzzle, m_other.Ship!.State.Position + new Vector3(0, 0.3f, 0), out var velocity);
            // The forecast is true while the enemy in the way is afloat and false once she is
            // sunk. In both cases the path must end near her, 1.5 to 4 from the muzzle, and so
            // short of the target at 5.
            Assert.Equal(!isSunk, Projectile.GetTrajectory(skill, InstanceController.Instance!.Players[m_me.Id], muzzle, velocity, BattleClock.Frame, null, out var end, out _));
            Assert.InRange(Vector3.Distance(muzzle, end), 1.5f, 4);
        }
    }

    /// <summary>The finger needs a moment: while the hand rests and she keeps her course, the line doesn't change its mind.</summary>
    [Fact]
    public void GreenLastsUntilTheFingerHasLetGo()
    {
        var away = Begin();
        m_journey.Loop.FrameSeconds = 1 / 60f;
        var aiming = Aiming.Instance!;
        var (tried, lost) = (0, new List<string>());
        foreach (var course in (float[])[0.8f, 1.6f, 2.4f, 3.1f])
        {
            foreach (var distance in (float[])[7, 9, 11])
            {
                foreach (var helm in (float[])[0, 0.5f])
                {
                    var (sin, cos) = MathF.SinCos(course);
                    // The course is an angle from the Z axis towards away: 0.8 goes about as much
                    // outward as across, 1.6 almost straight outward, and 3.1 across the other
                    // way.
                    var velocity = (away * sin + Vector3.UnitZ * cos) * Speed;
                    // She starts 0.8 s of sailing short of the spot, because the two runs of 0.3 s
                    // below use up 0.6 s before the aim is turned.
                    Sail(m_me.Ship!.State.Position + away * distance - velocity * 0.8f, velocity);
                    m_other.Ship!.Steer(m_other.Ship.Frame, new PlayerInput(helm, 1));
                    m_journey.Loop.Run(0.3);
                    var target = InstanceController.Instance!.Players[m_other.Id].ActiveBoat!;
                    aiming.GetTargeting().CurrentTarget = target;
                    (aiming.IsByMouse, aiming.ManualAimingActive) = (true, true);
                    m_journey.Loop.Run(0.3);
                    // The Y of the cross product tells to which side she crosses the line of
                    // sight. With the sight along (1, 0, 0) and her velocity along (0, 0, 1) it is
                    // -1, so the aim is turned with side -1.
                    var side = Vector3.Cross(target.Transform.Position - m_me.Ship.State.Position, target.Predicted.Velocity).Y > 0 ? 1 : -1;
                    // At 60 frames a second each turn is 8/60, so 90 of them come to 12 degrees
                    // before the search gives up.
                    for (var i = 0; i < 90 && !aiming.TrajectoryCanHit; i++)
                        Turn(side * 8);
                    // So she is touched at her edge.
                    if (aiming.TrajectoryCanHit)
                    {
                        tried++;
                        for (var i = 1; i <= 24; i++)
                        {
                            m_journey.Loop.Step();
                            // The first eight frames aren't judged. From the ninth to the 24th,
                            // 0.15 to 0.4 s after the hand came to rest, a single frame without
                            // green counts as lost.
                            if (aiming.TrajectoryCanHit || i < 9)
                                continue;
                            lost.Add($"course {course}, {distance} away, helm {helm}: after {i} frames");
                            break;
                        }
                    }
                    aiming.ManualAimingActive = false;
                    aiming.GetTargeting().CurrentTarget = null;
                }
            }
        }
        // At least 8 of the 24 combinations must have turned green, or an empty list of losses
        // would prove nothing.
        Assert.True(tried >= 8 && lost.Count == 0, $"Of {tried} times {lost.Count} went out:\n{string.Join('\n', lost)}");

        void Turn(float degrees)
        {
            aiming.Turn(new Vector2(degrees * m_journey.Loop.FrameSeconds, 0));
            m_journey.Loop.Step();
        }
    }

    /// <summary>Both ships alone, beyond the map's edge, where no land is in the way. Gives the way out there.</summary>
    private Vector3 Begin()
    {
        m_journey.ReachHarbour();
        m_journey.GoToBattle();
        m_journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle");
        var map = (BattleMap)m_journey.Server.Realtime.Sessions.Single().Map!;
        (m_match, m_me) = (map.Match, map.Player);
        m_journey.IsClientDeceived = true;
        m_other = m_match.Enemies(m_me).First();
        // The later target is sent off with the rest, and Sail fetches her back. The remainder of
        // the Id spreads the ships between 60 and 69 along Z.
        foreach (var fighter in m_match.Fighters.Where(fighter => fighter != m_me))
        {
            fighter.Bot = null;
            fighter.Ship!.Place(new Vector3(0, 0, 60 + fighter.Id % 10), 0, fighter.Ship.Frame);
        }
        // Plus or minus X by the sign of her own position, so a point set along it lies further
        // out than she does.
        var away = Vector3.UnitX * MathF.Sign(m_me.Ship!.State.Position.X);
        // Whoever was far off is seen only after a while.
        Sail(m_me.Ship.State.Position + away * 9, Vector3.Zero);
        m_journey.Loop.Run(2);
        return away;
    }

    /// <summary>She is there a moment from now, when the client has heard of it.</summary>
    private void Sail(Vector3 place, Vector3 velocity)
    {
        var ship = m_other.Ship!;
        // So that the many shots of one test don't sink the target.
        m_other.Health = 1_000_000;
        ship.Stats.Speed = Speed;
        // Atan2 of X and Z gives 0 for a course along Z and a quarter turn for one along X; a ship
        // at rest gets 0.
        ship.Set(new PhysicsState { Position = place - velocity * Settling, Orientation = MathF.Atan2(velocity.X, velocity.Z), Velocity = velocity }, ship.Frame);
        ship.Steer(ship.Frame, new PlayerInput(0, velocity == Vector3.Zero ? 0 : 1));
        m_journey.Loop.Run(Settling);
    }

    private List<(bool IsGreen, Shot Shot)> Fire(ServerSkill weapon, Skill skill)
    {
        var shots = new List<(bool, Shot)>();
        var muzzle = m_me.Ship!.State.Position + new Vector3(0, 0.45f, 0);
        var target = m_other.Ship!.State;
        // Guns with a fixed flight time use it whatever the distance; for the others it is
        // distance divided by speed.
        var flight = weapon.Row.FlightTime ?? Vector3.Distance(muzzle, target.Position) / weapon.Speed;
        foreach (var aside in (float[])[-2, -1.3f, -0.7f, 0, 0.7f, 1.3f, 2])
        {
            // Aims at where she will be when the shell arrives, then shifts along Z, which is
            // sideways since the ships lie apart along X. The shift is scaled by the gun's
            // AimingData, or by 1 if it has none.
            var aim = target.After(flight).Position + new Vector3(0, 0.3f, aside * (weapon.Row.AimingData ?? 1));
            skill.CalculateProjectileFiringVector(muzzle, aim, out var velocity);
            var isGreen = Projectile.GetTrajectory(skill, InstanceController.Instance!.Players[m_me.Id], muzzle, velocity, BattleClock.Frame, null, out _, out _);
            // The middle of a load that spreads.
            m_match.Activate(new Activation(m_me, weapon, BattleClock.Frame.Id, muzzle, velocity, skill.Gravity) { Angles = new float[weapon.Count] });
            // Activate has just added to the list, so the last shot belongs to this aim; with all
            // angles zero it flies down the middle.
            shots.Add((isGreen, m_match.Shots[^1]));
        }
        return shots;
    }
}
