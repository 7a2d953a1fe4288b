/*
 * Claims the bot whose ship appears near this object and steers it by sending commands to the
 * server. SetPath picks a child path for a phase and sends its first point; GoToNextPoint sends
 * the following ones, either when the server reports arrival or when OnUpdate finds the ship close
 * enough. OnLateUpdate finds the bot's turret and skill and aims the turret on this client. Fight,
 * called from OnUpdate, needs both, so it can't run before the first OnLateUpdate has found them.
 * It picks targets and sends the shots.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>
/// Controls one of the server's bots in a scripted battle: the one whose ship appears at this object's position. It sends the ship along the paths
/// of its children with an <see cref="AIPath"/>, and lets it fire.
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

    /// <summary>The greatest distance at which an appearing ship is taken as this object's.</summary>
    private const float MaxStartDistance = 0.5f;

    /// <summary>The bots don't fire while the player has fewer hit points than this.</summary>
    private const int MinPlayerHealth = 400;

    /// <summary>
    /// A target is kept for up to 5 seconds. The pauses between attempts to shoot are random,
    /// within these limits.
    /// </summary>
    private const float SecondsPerTarget = 5, MinPause = 0.5f, MaxPause = 5;
    private const float TurretPitchSeconds = 0.5f;

    /// <summary>By how much shots at the player, and at others, may miss.</summary>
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
    /// <summary>
    /// Times in seconds since the scene was loaded, as in Fight.
    /// </summary>
    private float m_nextShootAttempt, m_nextTargetUpdate;
    /// <summary>
    /// SmoothDamp carries the speed over from frame to frame, so both values must be kept between
    /// calls.
    /// </summary>
    private float m_currentTurretPitch, m_turretPitchVelocity;

    /// <summary>The bot; null until its ship has appeared.</summary>
    public InstanceController.Player? Player { get; private set; }

    private bool IsReady => m_boat is { Dead: false } ship && ship.IsAlive();

    /// <summary>
    /// Also true while Player is null; the code that reads it runs only once the ship is there.
    /// </summary>
    private bool IsFoe => Player?.Team != PlayedMap.PlayerTeam;

    protected override void OnCreate()
    {
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen<BotReachedTarget>(message =>
        {
            // The message may be about another bot, or arrive after the path has ended.
            if (message.user_id == Player?.ID && m_currentPath != null)
                GoToNextPoint();
        });
    }

    private void OnBoatAdded(Boat boat)
    {
        // The distance is measured in the plane, so a difference in height doesn't matter.
        if ((boat.Transform.Position - Transform.Position).ToPlane().magnitude >= MaxStartDistance)
            return;
        (m_boat, Player) = (boat, boat.Player);
        SetPath(AIState.APPEAR);
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        // Tells the server to pause this bot when it has died.
        if (player == Player)
            RealtimeConnection.Send(new CommandBotPause { user_id = player.ID });
    }

    /// <summary>Starts a phase. If there is no path for it, the ship keeps its last order.</summary>
    public void SetPath(AIState state)
    {
        m_currentState = state;
        m_currentPath = null;
        // Player must be set by the time a path matches. Paths without points are left out, as the
        // first point is sent at once. If several paths match, the last one stays current.
        foreach (var path in GetAllInChildren<AIPath>().Where(path => path.IsFor(state) && path.Positions.Count > 0))
        {
            // The bot may be paused from the end of an earlier path.
            RealtimeConnection.Send(new CommandBotResume { user_id = Player!.ID });
            (m_currentPath, m_currentPathIndex) = (path, 0);
            SendTo(path.Positions[0]);
        }
    }

    private void SendTo(PlaneVector place) =>
        RealtimeConnection.Send(new CommandBotPosition { user_id = Player!.ID, target = new Proto.Vector2 { x = place.x, y = place.y } });

    private void GoToNextPoint()
    {
        var places = m_currentPath!.Positions;
        // On a path of three points, index 2 leads back to 0 if the path loops. Otherwise the bot
        // is paused and the path dropped.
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
        // The pattern covers both phases, so the checks for skill and turret apply to CIRCLE as
        // well as TARGET.
        if (m_activeSkill != null && m_turret.IsAlive() && m_currentState is AIState.TARGET or AIState.CIRCLE)
            Fight();
        if (m_currentPath is { } path && (m_boat!.Predicted.Position.ToPlane() - path.Positions[m_currentPathIndex]).magnitude < m_waypointDistanceThreshold)
            GoToNextPoint();
    }

    /// <summary>
    /// A draw of 0.5 gives 0.5 + 0.5 * 4.5 = 2.75 seconds.
    /// </summary>
    private float Pause() => MinPause + m_random.NextSingle() * (MaxPause - MinPause);

    private void Fight()
    {
        var now = (float)GameTime.SinceSceneLoad;
        // Without a target this holds in each update, so the search goes on and the next attempt
        // keeps moving ahead.
        if (now >= m_nextTargetUpdate || m_target is not { Dead: false } || !m_target.IsAlive())
        {
            ChooseTarget();
            m_nextTargetUpdate = now + SecondsPerTarget;
            m_nextShootAttempt = now + Pause();
        }
        if (now < m_nextShootAttempt)
            return;
        // Only bots of the other team fire. If the player has no ship, the comparison with null is
        // false and nobody fires.
        if (IsFoe && InstanceController.Instance?.CurrentPlayerBoat?.HP > MinPlayerHealth)
            TryToShoot();
        // The pause starts anew whether or not a shot was sent.
        m_nextShootAttempt = now + Pause();
    }

    private IEnumerable<Boat> Enemies()
    {
        var instance = InstanceController.Instance;
        // In the TARGET phase a foe attacks the player's ship only. Otherwise the ships of the
        // other teams that are alive and shown can be targets.
        if (m_currentState == AIState.TARGET && IsFoe)
            return instance?.CurrentPlayerBoat is { } own ? [own] : [];
        return instance?.Players.Values.Where(player => player.Team != Player!.Team).Select(player => player.ActiveBoat).OfType<Boat>()
            .Where(boat => boat is { Dead: false, Object.ActiveInScene: true }) ?? [];
    }

    private void ChooseTarget()
    {
        var from = m_turret!.ShootingPos.Transform.Position;
        // Keeps the enemies for which the skill finds a firing vector from the muzzle.
        var inReach = Enemies().Where(enemy => m_activeSkill!.CalculateProjectileFiringVector(from, TutorialMoveTarget.HullPosition(enemy), out _)).ToList();
        m_target = inReach.Count == 0 ? null : inReach[m_random.Next(inReach.Count)];
    }

    private void TryToShoot()
    {
        if (m_target is not { } target || m_activeSkill is not { } skill || skill.SkillCooldown() != 0)
            return;
        // The root spreads the misses evenly over the circle's area; without it they would crowd
        // at the centre. A draw of 0.25 gives half the radius, 0.25 for a shot at the player by
        // default.
        var radius = (target == InstanceController.Instance?.CurrentPlayerBoat ? m_playerAimingRadius : m_botAimingRadius) * MathF.Sqrt(m_random.NextSingle());
        var (sin, cos) = MathF.SinCos(m_random.NextSingle() * MathF.Tau);
        var from = m_turret!.ShootingPos.Transform.Position;
        skill.CalculateProjectileFiringVector(from, TutorialMoveTarget.HullPosition(target) + new Vector3(sin * radius, 0, cos * radius), out var velocity);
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
        // Skill and turret are looked up again when the weapon changes. The search also repeats
        // while no skill is found.
        if (m_boat.ActiveWeaponID != m_activeWeaponId || m_activeSkill == null)
        {
            m_activeWeaponId = m_boat.ActiveWeaponID;
            m_turret = m_boat.CurrentTurret;
            m_activeSkill = SkillController.Instance?.Skills.GetValueOrDefault(Player!.ID)?.Values.FirstOrDefault(skill => skill.Dynamic.item_type_id == m_activeWeaponId);
        }
        // A turret that is gone is replaced here, and aiming goes on in the next frame.
        if (!m_turret.IsAlive())
            m_turret = m_boat.CurrentTurret;
        else if (m_activeSkill != null)
            Point(m_turret!, m_activeSkill);
    }

    /// <summary>Turns the weapon to the target, or forwards if there is none.</summary>
    private void Point(Turret turret, Skill skill)
    {
        var from = TutorialMoveTarget.HullPosition(m_boat!);
        // Without a living target, a point 5 units ahead of the ship takes its place.
        var at = m_target is { } target && target.IsAlive() ? TutorialMoveTarget.HullPosition(target) : from + 5 * m_boat!.Transform.Forward;
        skill.CalculateProjectileFiringVector(from, at, out var firing);
        var way = at - from;
        // The angle is measured from the Z axis towards X, so a target straight along X gives a
        // quarter turn. A way with almost no length in the plane has no direction and gives 0.
        var orientation = way.ToPlane().magnitude > 1e-5f ? MathF.Atan2(way.X, way.Z) : 0;
        // The barrel isn't lowered below the horizontal, even if the firing vector points down.
        var pitch = Math.Clamp(MathF.Atan2(firing.Y, firing.ToPlane().magnitude), 0, Aiming.MaxTurretPitch / ToDegrees);
        m_currentTurretPitch = SmoothDamp.Step(m_currentTurretPitch, pitch, ref m_turretPitchVelocity, TurretPitchSeconds, GameTime.Delta);
        turret.Point(orientation, m_currentTurretPitch);
    }
}
