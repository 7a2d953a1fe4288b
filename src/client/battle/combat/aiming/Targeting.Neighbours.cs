using System.Numerics;
using Zorth.Client.Battle.Sim;

namespace Zorth.Client.Battle.Combat;

// Stepping from one target to the next one beside it.
public sealed partial class Targeting
{
    /// <param name="angle">Degrees from the view's middle, positive to the right.</param>
    /// <param name="direction">From the own ship.</param>
    public readonly record struct TargetCandidate(float angle, Vector3 direction, Boat target, string name);

    private readonly List<TargetCandidate> m_targets = [];

    /// <summary>The index of the target whose neighbours are looked for; -1 without candidates.</summary>
    private int m_centerTargetIndex = -1;

    /// <summary>Finds the ship to the left or right of another one, or of the middle of the view.</summary>
    public Boat? FindTarget(Direction lookDirection, Boat? referenceBoat, bool onlySameTeam, bool visibleInScreen)
    {
        Collect(onlySameTeam, visibleInScreen);
        if (m_targets.Count < 2)
        {
            m_centerTargetIndex = m_targets.Count - 1;
            return m_targets.Count == 0 ? null : m_targets[0].target;
        }
        m_targets.Sort((a, b) => a.angle.CompareTo(b.angle));
        var here = referenceBoat != null
            ? m_targets.FindIndex(t => t.target == referenceBoat)
            : m_targets.FindLastIndex(t => t.angle < 0);
        m_centerTargetIndex = here = Math.Max(here, 0);
        return m_targets[Neighbour(lookDirection, referenceBoat != null, here)].target;
    }

    private int Neighbour(Direction look, bool hasReference, int here)
    {
        var count = m_targets.Count;
        var (left, right) = ((here + count - 1) % count, (here + 1) % count);
        switch (look)
        {
            case Direction.Right:
                return right;
            case Direction.Left:
                return hasReference ? left : here;
            default:
                if (hasReference)
                    return MathF.Abs(m_targets[left].angle) <= MathF.Abs(m_targets[right].angle) ? left : right;
                return here < count - 1 && MathF.Abs(m_targets[here].angle) > MathF.Abs(m_targets[right].angle) ? right : here;
        }
    }

    private void Collect(bool onlySameTeam, bool visibleInScreen)
    {
        m_targets.Clear();
        var ray = VectorMath.Flat(Aiming.Instance?.GetAimingRay().Direction ?? m_pb.Transform.Forward);
        foreach (var player in Others)
        {
            var boat = player.ActiveBoat!;
            if (!IsAfloat(boat) || onlySameTeam && !IsWantedSide(player))
                continue;
            var point = boat.TargetPos();
            if (visibleInScreen && SimpleCamera.Instance?.Camera?.WorldToViewport(point) is not { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 })
                continue;
            var way = VectorMath.Flat(point - m_pb.Transform.Position);
            var angle = VectorMath.AngleBetween(ray, way);
            m_targets.Add(new TargetCandidate(ray.Z * way.X - ray.X * way.Z < 0 ? -angle : angle, way, boat, boat.Object.Name));
        }
    }

    /// <summary>Lists all possible targets from left to right. Returns the index of the locked one.</summary>
    public int GetTargetCandidates(List<Boat> list, bool onlySameTeam, bool visibleInScreen)
    {
        FindTarget(Direction.Center, m_currentTarget, onlySameTeam, visibleInScreen);
        list.Clear();
        foreach (var candidate in m_targets)
            list.Add(candidate.target);
        return m_centerTargetIndex;
    }

    public Vector3 FindTargetDirection(Direction lookDirection, Boat? referenceBoat) =>
        FindTarget(lookDirection, referenceBoat, onlySameTeam: true, visibleInScreen: false) is { } boat
            ? boat.Transform.Position - m_pb.Transform.Position
            : SimpleCamera.Instance?.Transform.Forward ?? m_pb.Transform.Forward;
}
