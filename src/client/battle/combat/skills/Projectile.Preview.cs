using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

// Computes the path of a shot in advance.
public sealed partial class Projectile
{
    /// <summary>The longest flight to compute, in seconds. A shot that hasn't hit anything by then leaves the map.</summary>
    private const float LongestPreview = 10;

    /// <summary>Computes where this shot will hit.</summary>
    public Vector3 GetEnvironmentCollisionPoint(out CollisionType type)
    {
        GetTrajectory(m_skill, Player, m_initialPosition, m_initialVelocity, m_initialFrame, null, out var end, out type);
        return end;
    }

    /// <summary>
    /// Computes the path of a shot up to its first collision. Other ships are assumed to keep their speed and turn.
    /// Returns true if the shot would damage an enemy.
    /// </summary>
    /// <param name="points">Filled with the path, one point per frame. The last one is the hit.</param>
    public static bool GetTrajectory(Skill skill, InstanceController.Player shooter, Vector3 start, Vector3 velocity, Frame begin, List<Vector3>? points,
        out Vector3 end, out CollisionType type)
    {
        points?.Clear();
        points?.Add(start);
        (end, type) = (start, CollisionType.NONE);
        if (skill.Shot is not { } shot)
            return false;
        var (frame, seconds, longest) = (begin.Id, 0f, skill.LongestFlight ?? LongestPreview);
        while (type == CollisionType.NONE && seconds < longest)
        {
            var from = end;
            seconds = MathF.Min(Frame.FramesToSeconds(++frame - begin.Id), longest);
            end = skill.CalculateProjectilePosition(seconds, start, velocity);
            if (shot.RunsOnWater && SubdivisionWater.Instance is { } water)
                end.Y = water.HeightAccurate(end.X, end.Z, Frame.FramesToSecondsWrapped(frame));
            type = FirstCollision(shot, shooter, from, ref end, frame, !(seconds < skill.MinLifetime));
            points?.Add(end);
        }
        return type == CollisionType.PLAYER_ENEMY || type != CollisionType.NONE && skill.Static.AimingData is { } reach && ReachesEnemy(shooter, end, reach, frame);
    }

    /// <summary>Finds the first collision within one frame and shortens the path to it.</summary>
    private static CollisionType FirstCollision(ProjectileRow shot, InstanceController.Player shooter, Vector3 from, ref Vector3 to, uint frame, bool isArmed)
    {
        var (first, type, length) = (1f, CollisionType.NONE, Vector3.Distance(from, to));
        if (length > Nothing && Physics.Raycast(new Ray(from, to - from), length, TerrainMask) is { } rock)
            (first, type) = (rock.Distance / length, CollisionType.TERRAIN);
        if (!shot.RunsOnWater && SubdivisionWater.Instance is { } water && ShotHits.FindWaterHit(water.Field, from, to, frame - 1) is { } splash && splash <= first)
            (first, type) = (splash, CollisionType.WATER);
        if (isArmed && InstanceController.Instance is { } instance)
        {
            foreach (var player in instance.Players.Values)
            {
                // Shots whose hits the server reports pass through wrecks; for all others wrecks are obstacles.
                if (EnemyShip(shooter, player, shot.PredictShipCollisions ?? true) is { } boat && HitShare(shot, from, to, boat, frame) is { } hit && hit <= first)
                    (first, type) = (hit, boat.Dead ? CollisionType.TERRAIN : CollisionType.PLAYER_ENEMY);
            }
        }
        to = Vector3.Lerp(from, to, first);
        return type;
    }

    private static Boat? EnemyShip(InstanceController.Player shooter, InstanceController.Player other, bool includeWrecks) =>
        other.Team != shooter.Team && other.ActiveBoat is { MeshRoot: not null } boat && (includeWrecks || !boat.Dead) && boat.Object.ActiveInScene ? boat : null;

    private static bool ReachesEnemy(InstanceController.Player shooter, Vector3 blast, float reach, uint frame)
    {
        if (InstanceController.Instance is not { } instance)
            return false;
        foreach (var player in instance.Players.Values)
        {
            if (EnemyShip(shooter, player, false) is { } boat && ShotHits.DistanceFromHull(blast, boat.GetState(BattleClock.MakeFrame(frame).Time), boat.HitBox) <= reach)
                return true;
        }
        return false;
    }
}
