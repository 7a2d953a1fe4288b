using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>
/// Commands one of the server's ships in a scripted battle: the one that appears where this object stands. It sends it along its ways,
/// the children with an <see cref="AIPath"/>, and lets it fire.
/// </summary>
[UpdateOrder(UpdateOrders.Pilots)]
public sealed class AIPathFollower : Behaviour
{
    public enum AIState
    {
        NONE,
        APPEAR,
        FOLLOW,
        TARGET,
        ARRIVE,
        CIRCLE,
        LOOK_AT,
    }

    private const float ToDegrees = 180 / MathF.PI;

    /// <summary>A ship that appears as near as this is the one.</summary>
    private const float Near = 0.5f;

    /// <summary>Nobody fires at a player with less health.</summary>
    private const int Mercy = 400;

    private const float SecondsWithATarget = 5, ShortestPause = 0.5f, LongestPause = 5;
    private const float TurretPitchSeconds = 0.5f;

    /// <summary>How far shots go beside the player, and beside others.</summary>
    [Bound] private float m_playerAimingRadius = 0.5f;
    [Bound] private float m_botAimingRadius = 0.1f;
    [Bound] private float m_waypointDistanceThreshold = 1.5f;

    private readonly Random m_random = Chance.Dice;
    private Boat? m_boat, m_target;
    private AIPath? m_currentPath;
    private int m_currentPathIndex;
    private AIState m_currentState;
    private uint m_activeWeaponId;
    private Turret? m_turret;
    private Skill? m_activeSkill;
    private float m_nextShootAttempt, m_nextTargetUpdate;
    private float m_currentTurretPitch, m_turretPitchVelocity;

    /// <summary>Null until the ship has appeared.</summary>
    public InstanceController.Player? Player { get; private set; }

    private bool IsReady => m_boat is { Dead: false } ship && ship.IsAlive();

    private bool IsFoe => Player?.Team != PlayedMap.PlayerTeam;

    protected override void OnCreate()
    {
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen<BotReachedTarget>(message =>
        {
            if (message.user_id == Player?.ID && m_currentPath != null)
                GoOn();
        });
    }

    private void OnBoatAdded(Boat boat)
    {
        if ((boat.Transform.Position - Transform.Position).ToPlane().magnitude >= Near)
            return;
        (m_boat, Player) = (boat, boat.Player);
        SetPath(AIState.APPEAR);
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        if (player == Player)
            RealtimeConnection.Send(new CommandBotPause { user_id = player.ID });
    }

    /// <summary>Begins a phase. A ship without a way for it keeps its last order.</summary>
    public void SetPath(AIState state)
    {
        m_currentState = state;
        m_currentPath = null;
        foreach (var path in GetAllInChildren<AIPath>().Where(path => path.IsFor(state) && path.Positions.Count > 0))
        {
            RealtimeConnection.Send(new CommandBotResume { user_id = Player!.ID });
            (m_currentPath, m_currentPathIndex) = (path, 0);
            SendTo(path.Positions[0]);
        }
    }

    private void SendTo(PlaneVector place) =>
        RealtimeConnection.Send(new CommandBotPosition { user_id = Player!.ID, target = new Proto.Vector2 { x = place.x, y = place.y } });

    private void GoOn()
    {
        var places = m_currentPath!.Positions;
        if (m_currentPath.Loops || m_currentPathIndex < places.Count - 1)
        {
            m_currentPathIndex = (m_currentPathIndex + 1) % places.Count;
            SendTo(places[m_currentPathIndex]);
            return;
        }
        RealtimeConnection.Send(new CommandBotPause { user_id = Player!.ID });
        m_currentPath = null;
    }

    protected override void OnUpdate()
    {
        if (!IsReady)
            return;
        if (m_activeSkill != null && m_turret.IsAlive() && m_currentState is AIState.TARGET or AIState.CIRCLE)
            Fight();
        if (m_currentPath is { } path && (m_boat!.Predicted.Position.ToPlane() - path.Positions[m_currentPathIndex]).magnitude < m_waypointDistanceThreshold)
            GoOn();
    }

    private float Pause() => ShortestPause + m_random.NextSingle() * (LongestPause - ShortestPause);

    private void Fight()
    {
        var now = (float)GameTime.SinceSceneLoad;
        if (now >= m_nextTargetUpdate || m_target is not { Dead: false } || !m_target.IsAlive())
        {
            ChooseTarget();
            m_nextTargetUpdate = now + SecondsWithATarget;
            m_nextShootAttempt = now + Pause();
        }
        if (now < m_nextShootAttempt)
            return;
        if (IsFoe && InstanceController.Instance?.CurrentPlayerBoat?.HP > Mercy)
            TryToShoot();
        m_nextShootAttempt = now + Pause();
    }

    private IEnumerable<Boat> Enemies()
    {
        var instance = InstanceController.Instance;
        if (m_currentState == AIState.TARGET && IsFoe)
            return instance?.CurrentPlayerBoat is { } own ? [own] : [];
        return instance?.Players.Values.Where(player => player.Team != Player!.Team).Select(player => player.ActiveBoat).OfType<Boat>()
            .Where(boat => boat is { Dead: false, Object.ActiveInScene: true }) ?? [];
    }

    private void ChooseTarget()
    {
        var from = m_turret!.ShootingPos.Transform.Position;
        var inReach = Enemies().Where(enemy => m_activeSkill!.CalculateProjectileFiringVector(from, TutorialMoveTarget.ShownPlace(enemy), out _)).ToList();
        m_target = inReach.Count == 0 ? null : inReach[m_random.Next(inReach.Count)];
    }

    private void TryToShoot()
    {
        if (m_target is not { } target || m_activeSkill is not { } skill || skill.SkillCooldown() != 0)
            return;
        var radius = (target == InstanceController.Instance?.CurrentPlayerBoat ? m_playerAimingRadius : m_botAimingRadius) * MathF.Sqrt(m_random.NextSingle());
        var (sin, cos) = MathF.SinCos(m_random.NextSingle() * MathF.Tau);
        var from = m_turret!.ShootingPos.Transform.Position;
        skill.CalculateProjectileFiringVector(from, TutorialMoveTarget.ShownPlace(target) + new Vector3(sin * radius, 0, cos * radius), out var velocity);
        RealtimeConnection.Send(new CommandBotFire
        {
            user_id = Player!.ID,
            skill_index = skill.Dynamic.index,
            position = from.ToProto(),
            velocity = velocity.ToProto(),
            gravity = skill.Gravity,
        });
    }

    protected override void OnLateUpdate()
    {
        if (!IsReady || !m_boat!.Object.ActiveInScene)
            return;
        if (m_boat.ActiveWeaponID != m_activeWeaponId || m_activeSkill == null)
        {
            m_activeWeaponId = m_boat.ActiveWeaponID;
            m_turret = m_boat.CurrentTurret;
            m_activeSkill = SkillController.Instance?.Skills.GetValueOrDefault(Player!.ID)?.Values.FirstOrDefault(skill => skill.Dynamic.item_type_id == m_activeWeaponId);
        }
        if (!m_turret.IsAlive())
            m_turret = m_boat.CurrentTurret;
        else if (m_activeSkill != null)
            Point(m_turret!, m_activeSkill);
    }

    /// <summary>The gun follows the target, or looks ahead.</summary>
    private void Point(Turret turret, Skill skill)
    {
        var from = TutorialMoveTarget.ShownPlace(m_boat!);
        var at = m_target is { } target && target.IsAlive() ? TutorialMoveTarget.ShownPlace(target) : from + 5 * m_boat!.Transform.Forward;
        skill.CalculateProjectileFiringVector(from, at, out var firing);
        var way = at - from;
        var orientation = way.ToPlane().magnitude > 1e-5f ? MathF.Atan2(way.X, way.Z) : 0;
        var pitch = Math.Clamp(MathF.Atan2(firing.Y, firing.ToPlane().magnitude), 0, Aiming.MaxTurretPitch / ToDegrees);
        m_currentTurretPitch = SmoothDamp.Step(m_currentTurretPitch, pitch, ref m_turretPitchVelocity, TurretPitchSeconds, GameTime.Delta);
        turret.Point(orientation, m_currentTurretPitch);
    }
}
