using System.Numerics;
using Zorth.Engine;

namespace Zorth.Battle;

// Where a shot would go.
public sealed partial class Projectile
{
    private const int LongestPreview = 1000;

    /// <summary>Where this shot's flight will end.</summary>
    public Vector3 GetEnvironmentCollisionPoint(out CollisionType type)
    {
        GetTrajectory(m_skill, m_initialPosition, m_initialVelocity, Frame.FRAME_LENGTH, null, CollisionMask, out var end, out type, Player.ActiveBoat, m_initialFrame);
        return end;
    }

    /// <summary>Follows a shot in steps to what it meets first; true if that is a living ship of the other side.</summary>
    /// <param name="points">Filled with the way; a hit ends it.</param>
    /// <param name="startFrame">For waves; now, if none is given.</param>
    public static bool GetTrajectory(Skill skill, Vector3 start, Vector3 velocity, float step, List<Vector3>? points, int mask,
        out Vector3 end, out CollisionType type, Boat? ignored, Frame? startFrame = null)
    {
        points?.Clear();
        points?.Add(start);
        var waveTime = (startFrame?.Time ?? SyncedTime.FrameFixedNow).SecondsWrapped;
        var water = SubdivisionWater.Instance;
        var (origin, previous) = (start, start);
        for (var i = 0; i < LongestPreview; i++)
        {
            var time = (i + 1) * step;
            var place = skill.CalculateProjectilePosition(time, start, velocity);
            points?.Add(place);
            if (i % 2 == 0)
            {
                var way = place - origin;
                var hit = way.Length() > Nothing ? Physics.Raycast(new Ray(origin, way), way.Length(), mask) : null;
                origin = place;
                if (hit is { } met && met.Collider.Object.Parent is { } owner && owner != ignored?.Object)
                {
                    var isShip = (1 << met.Collider.Object.Layer & ShipMask) != 0;
                    if (!isShip || skill.MinLifetime is not { } armed || time >= armed)
                    {
                        points?[^1] = met.Point;
                        (end, type) = (met.Point, isShip ? CollisionType.PLAYER_ENEMY : CollisionType.TERRAIN);
                        return isShip && owner.Get<Boat>() is { Dead: false } boat && boat.Player.Team != PlayedMap.PlayerTeam;
                    }
                }
            }
            if (water != null && !water.IsOverWater(place, waveTime + time) && water.IsOverWater(previous, waveTime + time - step))
            {
                end = place;
                for (var j = 0; j < 20; j++)
                {
                    var between = Vector3.Lerp(previous, place, j / 20f);
                    if (water.IsOverWater(between, waveTime + time))
                        continue;
                    end = between;
                    break;
                }
                points?[^1] = end;
                type = CollisionType.WATER;
                return false;
            }
            previous = place;
        }
        (end, type) = (Vector3.Zero, CollisionType.NONE);
        return false;
    }
}
