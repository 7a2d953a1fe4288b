using System.Numerics;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

/// <summary>
/// Chooses the target of the player's ship. The offered target is the best one in view at the moment, the current target is the one that the player
/// has locked.
/// </summary>
[UpdateOrder(UpdateOrders.Targeting)]
public sealed partial class Targeting : Behaviour
{
    public enum Direction
    {
        Left = -1,
        Center = 0,
        Right = 1,
    }

    /// <summary>Raised with the new locked target, or null.</summary>
    public static ZorthEvent<Boat?> TargetChanged = new();
    public static ZorthEvent OfferedTargetChanged = new();

    private const float WorstWeight = 1_000_000;

    /// <summary>Another target is offered only if its weight is below this share of the current one's. With sticky targets that hardly ever happens.</summary>
    private const float SwitchFactor = 0.95f;
    private const float StickySwitchFactor = 0.001f;

    /// <summary>The weight added to a target behind rock, and the height above the water at which shells pass.</summary>
    private const float BehindRockWeight = 60, ShellHeight = 0.4f;

    // The greatest angle from the middle of the view, in degrees: for distant targets and for near ones.
    private float m_targetSearchingAngle = 30, m_targetSearchingAngleMax = 80;

    // The weight that each unit of distance, each degree and so on adds to a target. The target with the lowest weight is the best.
    private float m_distanceWeight, m_angleWeight, m_behindPlayerDistanceWeight = 75, m_outOfWeaponRangeWeight = 2.5f;
    private bool m_stickyTargets;
    private bool m_targetEnemies = true;
    private Boat? m_currentTarget;
    private PlayerBoat m_pb = null!;
    private SailCameraController? m_sailCamera;

    /// <summary>The best target of this frame.</summary>
    public Boat? OfferedTarget { get; set; }

    /// <summary>Whether the camera turns to a newly locked target. Otherwise it keeps its view and follows from there.</summary>
    public bool TurnCameraToTarget { get; set; } = true;

    /// <summary>Whether to target enemies. Skills that help target the player's own team instead.</summary>
    public bool TargetEnemies
    {
        get => m_targetEnemies;
        set
        {
            if (m_targetEnemies == value)
                return;
            CurrentTarget = null;
            m_targetEnemies = value;
        }
    }

    /// <summary>The locked target; null for none. Setting the target that is locked already unlocks it.</summary>
    public Boat? CurrentTarget
    {
        get => m_currentTarget;
        set
        {
            if (Aiming.Instance is { Enabled: false })
                return;
            Mark(m_currentTarget, isTarget: false, isLocked: false);
            m_currentTarget = value == m_currentTarget ? null : value;
            m_pb.AutoPilot?.SetTarget(m_currentTarget);
            TargetChanged.Invoke(m_currentTarget);
            if (m_currentTarget is { } target)
            {
                Mark(target, isTarget: true, isLocked: true);
                if (TurnCameraToTarget)
                    m_sailCamera?.LookAtTargetBoat(target);
                else
                    m_sailCamera?.FollowTargetBoat(target);
            }
            else
            {
                Mark(OfferedTarget, isTarget: true, isLocked: false);
            }
            LockTargetButton.Instance?.TargetState(m_currentTarget != null);
        }
    }

    private static void Mark(Boat? boat, bool isTarget, bool isLocked)
    {
        if (boat.IsAlive())
            boat!.Get<ITargetMark>()?.SetTargeted(isTarget, isLocked);
    }

    protected override void OnCreate()
    {
        m_pb = Require<PlayerBoat>();
        m_sailCamera = Get<SailCameraController>() ?? Scenes.FindOne<SailCameraController>();
        foreach (var player in Others)
            RegisterBoat(player.ActiveBoat!);
        this.Listen(InstanceController.OnBoatAdded, RegisterBoat);
        this.Listen(InstanceController.OnBoatRemoved, UnregisterBoat);

        ReadOptions();
        this.Listen(ZorthOptions.Changed, ReadOptions);
        m_behindPlayerDistanceWeight = StaticData.GetConfigFloatOrDefault("TARGETING_WEIGHT_BEHIND_PLAYER_DISTANCE", m_behindPlayerDistanceWeight);
        m_outOfWeaponRangeWeight = StaticData.GetConfigFloatOrDefault("TARGETING_WEIGHT_OUT_OF_RANGE", m_outOfWeaponRangeWeight);
        m_targetSearchingAngle = StaticData.GetConfigFloatOrDefault("TARGETING_SEARCH_ANGLE", m_targetSearchingAngle);
        m_targetSearchingAngleMax = StaticData.GetConfigFloatOrDefault("TARGETING_SEARCH_ANGLE_MAX", m_targetSearchingAngleMax);
    }

    private void ReadOptions()
    {
        m_stickyTargets = !ZorthOptions.GetBool("controls.auto_select_targets");
        var kind = m_stickyTargets ? "_STICKY" : "_NON_STICKY";
        m_distanceWeight = StaticData.GetConfigFloatOrDefault("TARGETING_WEIGHT_DISTANCE" + kind, m_stickyTargets ? 0.25f : 1);
        m_angleWeight = StaticData.GetConfigFloatOrDefault("TARGETING_WEIGHT_ANGLE" + kind, 1);
    }

    protected override void OnDestroy()
    {
        foreach (var player in Others)
            UnregisterBoat(player.ActiveBoat!);
    }

    /// <summary>All other players who have a ship.</summary>
    private static IEnumerable<InstanceController.Player> Others =>
        InstanceController.Instance?.Players.Values.Where(p => p.ID != PlayedMap.PlayerID && p.ActiveBoat.IsAlive()) ?? [];

    public void RegisterBoat(Boat boat) => boat.Get<ClickableShip>()?.OnShipClicked += OnBoatClicked;

    public void UnregisterBoat(Boat boat) => boat.Get<ClickableShip>()?.OnShipClicked -= OnBoatClicked;

    private void OnBoatClicked(Boat boat)
    {
        if (PlayedMap.IsHub)
            Doors.Open("player", (boat.Player.ID, (ReportContext?)null));
        else if (boat != m_pb && IsAfloat(boat) && IsWantedSide(boat.Player))
            CurrentTarget = boat;
    }

    private static bool IsAfloat(Boat? boat) => boat.IsAlive() && boat!.Object.ActiveInScene && !boat.Dead;

    private bool IsWantedSide(InstanceController.Player player) => player.Team != PlayedMap.PlayerTeam == m_targetEnemies;

    protected override void OnUpdate()
    {
        if (ArenaController.Instance is { IsBattleState: false })
            return;
        var isDead = InstanceController.Instance?.CurrentPlayerBoat is { Dead: true };
        if (m_currentTarget != null && !IsAfloat(m_currentTarget))
            CurrentTarget = null;
        if (isDead)
        {
            // Without events, since there is no aiming any more.
            Mark(m_currentTarget, isTarget: false, isLocked: false);
            Mark(OfferedTarget, isTarget: false, isLocked: false);
            m_currentTarget = OfferedTarget = null;
        }
        if (PlayedMap.IsHub || isDead)
            return;
        LockTargetButton.Instance?.SetEnabled(HasTargets());
        Offer(FindClosestTarget(OfferedTarget, true));
    }

    private bool HasTargets()
    {
        if (InstanceController.Instance is not { } instance)
            return false;
        foreach (var player in instance.Players.Values)
        {
            if (IsWantedSide(player) && IsAfloat(player.ActiveBoat))
                return true;
        }
        return false;
    }

    private void Offer(Boat? best)
    {
        if (best == OfferedTarget)
            return;
        if (m_currentTarget == null)
        {
            Mark(OfferedTarget, isTarget: false, isLocked: false);
            Mark(best, isTarget: true, isLocked: false);
        }
        OfferedTarget = best;
        OfferedTargetChanged.Invoke();
    }

    /// <summary>Finds the best target for the current view.</summary>
    /// <param name="current">The target that is kept unless another one is clearly better.</param>
    /// <param name="applyAngleLimit">Whether only targets in front of the camera count.</param>
    public Boat? FindClosestTarget(Boat? current, bool applyAngleLimit)
    {
        var (best, weight) = ((Boat?)null, WorstWeight);
        var factor = m_stickyTargets && (applyAngleLimit || current != null) ? StickySwitchFactor : SwitchFactor;
        if (current != null)
            Check(current, 1);
        // A player who turns the camera or the aim is looking for another target.
        if (m_sailCamera is { UserRotating: true } || Aiming.Instance is { ManualAimingRotating: true })
            factor = 1;
        if (InstanceController.Instance is { } instance)
        {
            // A plain loop, since this runs in every frame and must not allocate.
            foreach (var player in instance.Players.Values)
            {
                if (player.ID != PlayedMap.PlayerID && player.ActiveBoat.IsAlive())
                    Check(player.ActiveBoat!, factor);
            }
        }
        return best;

        void Check(Boat boat, float share)
        {
            if (Weigh(boat, applyAngleLimit) is { } found && found < weight * share)
                (best, weight) = (boat, found);
        }
    }

    /// <summary>The weight of a ship as a target: the lower, the better. Null if it can't be one.</summary>
    private float? Weigh(Boat boat, bool applyAngleLimit)
    {
        if (!IsAfloat(boat) || !IsWantedSide(boat.Player))
            return null;
        var way = VectorMath.Flat(boat.Transform.Position - m_pb.Transform.Position);
        var view = VectorMath.Flat(SimpleCamera.Instance?.Camera?.Transform.Forward ?? m_pb.Transform.Forward);
        var (distance, angle, ahead) = (way.Length(), VectorMath.AngleBetween(way, view), Vector3.Dot(way, VectorMath.NormalizeOrZero(view)));
        if (applyAngleLimit && angle >= m_targetSearchingAngleMax + MathF.Min(0.2f * distance, 1) * (m_targetSearchingAngle - m_targetSearchingAngleMax))
            return null;
        var weight = distance * m_distanceWeight + angle * m_angleWeight;
        if (ahead < 0)
            weight -= ahead * m_behindPlayerDistanceWeight;
        if (Aiming.Instance?.GetSelectedSkill() is { Dynamic.max_range: > 0, Static.MaxRangeTargetingModifier: { } modifier } skill)
            weight += MathF.Max(ahead - skill.Dynamic.max_range * modifier, 0) * m_outOfWeaponRangeWeight;
        return IsBehindRock(way, distance) ? weight + BehindRockWeight : weight;
    }

    /// <summary>Whether land protects a target from the selected weapon. Mortars fire over it.</summary>
    private bool IsBehindRock(Vector3 way, float distance) =>
        distance > 0 && Aiming.Instance?.GetSelectedSkill() is { Static.Aiming: not SkillAiming.Type.HIGH_ARC }
        && MapWorld.Current?.Land?.FindHit(m_pb.Transform.Position + ShellHeight * Vector3.UnitY, way / distance, distance) != null;

    /// <summary>Degrees from the view's middle to the locked target; -1 without one.</summary>
    public float GetAngleToTarget() =>
        m_currentTarget.IsAlive() && SimpleCamera.Instance?.Camera is { } camera
            ? VectorMath.AngleBetween(VectorMath.Flat(m_currentTarget!.Transform.Position - m_pb.Transform.Position), camera.Transform.Forward)
            : -1;
}
