using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>The own ship's gunner: what the selected weapon points at, what its shot will do, and the shot itself.</summary>
[UpdateOrder(UpdateOrders.Aiming)]
public abstract class Aiming : SingletonBehaviour<Aiming>
{
    public enum AutoAimMode
    {
        NO_AUTO_AIM,
        AUTO_AIM_WITH_LOCK,
        AUTO_AIM_WITHOUT_LOCK,
    }

    // Degrees.
    public const float MinTurretPitch = 0;
    public const float MaxTurretPitch = 87;

    private const float ToRadians = MathF.PI / 180;
    private const float TurretPitchSeconds = 0.5f;

    private protected Targeting m_targeting = null!;
    private protected PlayerBoat m_pb = null!;
    private protected Turret? m_turret;
    private protected Skill? m_selectedSkill;
    private protected SailCameraController? m_sailCamera;
    private protected SceneObject? m_aimingReticle;

    /// <summary>Degrees a second.</summary>
    private protected float m_trackingSpeedAngle = 0.1f;
    private protected Vector3 m_aimingPosCurrent, m_aimingPosTarget, m_reticlePosition;

    /// <summary>The aim in the ship's own frame: it turns with the ship.</summary>
    private protected Vector3 m_aimingPosLocal = Vector3.UnitZ;
    private protected readonly List<Vector3> m_trajectory = [];
    private protected Vector3 m_trajectoryHitPosition;
    private protected Projectile.CollisionType m_collisionType;
    private protected bool m_canHit;

    /// <summary>How far the stick must be off its middle to turn the aim, and to turn it at full speed.</summary>
    private protected float MinThreshold, MaxThreshold;
    private protected float FireButtonScale = 1;
    private protected bool PredictiveVerticalAiming = true;
    private float m_currentTurretAngle, m_currentTurretPitch, m_pitchVelocity;
    private bool m_manualAimingActive;

    /// <summary>The best target is aimed at without being locked.</summary>
    public static bool AutoTarget { get; set; }

    public Vector3 AimingPosCurrent => m_aimingPosCurrent;

    public Vector3 ReticlePosition => m_reticlePosition;

    /// <summary>The way that a shot would take now, from the muzzle on.</summary>
    public IReadOnlyList<Vector3> Trajectory => m_trajectory;

    public Vector3 TrajectoryHitPosition => m_trajectoryHitPosition;

    public Projectile.CollisionType TrajectoryCollisionType => m_collisionType;

    public bool TrajectoryCanHit => m_canHit;

    /// <summary>2 shows everything twice as large.</summary>
    public float ZoomLevel { get; private protected set; } = 1;

    /// <summary>What the view is narrowing or widening to.</summary>
    public float ZoomTarget { get; private protected set; } = 1;

    public bool ZoomEnabled { get; private protected set; }

    /// <summary>The player's switch.</summary>
    public bool ZoomAllowed { get; set; } = true;

    /// <summary>Seconds until the view narrows, and until it widens again.</summary>
    public float ZoomEnableTimer { get; set; }

    public float ZoomDisableTimer { get; set; }

    /// <summary>The preview of the selected weapon's shot; shown while the trigger is held.</summary>
    public SceneObject? AimVizObj { get; private set; }

    public SceneObject? Reticle => m_aimingReticle.IsAlive() ? m_aimingReticle : null;

    /// <summary>The hand turned the aim in this frame.</summary>
    public bool ManualAimingRotating { get; private protected set; }

    /// <summary>How far the held trigger is pulled to the side and up, in shares of its way.</summary>
    public virtual Vector3 Offset { get; set; }

    /// <summary>Mouse and keys hold the trigger: the aim turns as far as the hand moves, and rests with it.</summary>
    public bool IsByMouse { get; set; }

    /// <summary>The hand has moved the aim since it took the trigger.</summary>
    public virtual bool IsMoved => Offset.Length() > 0;

    /// <summary>The mouse turned the aim.</summary>
    /// <param name="degrees">To the right and up.</param>
    public abstract void Turn(Vector2 degrees);

    /// <summary>Locks the ship that is aimed at only for as long as the trigger is held; false if there is none.</summary>
    public abstract bool KeepTarget();

    /// <summary>The trigger is held.</summary>
    public virtual bool ManualAimingActive
    {
        get => m_manualAimingActive;
        set
        {
            m_manualAimingActive = value;
            if (value)
                return;
            // What the hand added stays in the aim.
            m_aimingPosLocal = m_pb.Transform.ToLocal(GetCurrentAimingPositionWithOffset());
            Offset = Vector3.Zero;
            if (m_targeting.CurrentTarget != null)
                m_sailCamera?.PitchOffset = 0;
        }
    }

    protected IAimingReticle? ReticleView => Reticle?.GetInChildren<IAimingReticle>(true);

    // Nobody aims from a wreck.
    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen(Require<PlayerBoat>().OnSunk, () => Enabled = false);
    }

    protected override void OnEnable()
    {
        if (PlayedMap.IsHub)
        {
            Enabled = false;
            return;
        }
        m_pb = Require<PlayerBoat>();
        m_turret = m_pb.CurrentTurret;
        m_sailCamera = Get<SailCameraController>();
        m_targeting = Require<Targeting>();
        if (!m_aimingReticle.IsAlive())
        {
            m_aimingReticle = ResourcesCache.Load<SceneObject>("AimingReticle")?.CopyDetached();
            m_aimingReticle?.SetParent(Scenes.FindNamed("PlayerIndicators"));
        }
        ZoomLevel = ZoomTarget = 1;
        ZoomAllowed = true;
        ReadOptions();
        this.Listen(ZorthOptions.Changed, ReadOptions);
        this.Listen(Targeting.TargetChanged, TargetChanged);
        this.Listen(Targeting.OfferedTargetChanged, OfferedTargetChanged);
        (MinThreshold, MaxThreshold) = JoystickInput.IsPresent ? (0.9f, 1f) : (0.5f, 2.25f);
        // Whoever was away for a while comes back to the gun that the bar shows.
        if (CombatSkills.Instance?.SelectedSkill is { } skill)
            SetSelectedSkill(skill);
    }

    private void ReadOptions()
    {
        (_, FireButtonScale) = ControlLayout.Stored(ControlLayout.Fire, 1.75f);
        PredictiveVerticalAiming = ZorthOptions.GetBool("controls.predictive_vertical_aiming");
        AutoTarget = ZorthOptions.GetBool("controls.auto_target");
    }

    protected override void OnDisable()
    {
        if (PlayedMap.IsHub)
            return;
        SetSelectedSkill(null);
        HideAimingVisuals();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        AimVizObj?.Destroy();
        Reticle?.Destroy();
    }

    public Targeting GetTargeting() => m_targeting;

    public Skill? GetSelectedSkill() => m_selectedSkill;

    /// <summary>Takes a weapon to aim; abilities that need no aim are ignored.</summary>
    public void SetSelectedSkill(Skill? skill)
    {
        if (skill?.Static.Aiming == SkillAiming.Type.INSTANT)
            return;
        m_selectedSkill = skill;
        AimVizObj?.Destroy();
        AimVizObj = null;
        if (skill != null)
        {
            m_targeting.TargetEnemies = skill.Static.TargetEnemies ?? true;
            if (skill.Static.AimingVisualization is { Length: > 0 } name)
                AimVizObj = MakeVisualization(name, skill);
            ReticleView?.CurrentSkill = skill;
        }
        m_sailCamera?.SetSkill(skill);
    }

    private SceneObject? MakeVisualization(string name, Skill skill)
    {
        if (ResourcesCache.Load<SceneObject>("battle/aiming/" + name) is not { } template)
            return null;
        var made = template.CopyDetached();
        if (made.GetInChildren<IAimingVisualization>(true) is not { } preview)
        {
            Log.Error($"aiming visualisation prefab \"{name}\" doesn't have an AimingVisualization component");
            return null;
        }
        (preview.PlayerBoat, preview.Skill) = (m_pb, skill);
        made.Active = false;
        Scenes.Add(made);
        return made;
    }

    public void HideAimingVisuals()
    {
        Reticle?.Active = false;
        AimVizObj?.Active = false;
    }

    /// <summary>Where the camera looks.</summary>
    public Ray GetAimingRay() =>
        SimpleCamera.Instance?.Camera?.ViewportRay(new Vector2(0.5f)) ?? new Ray(Transform.Position, Transform.Forward);

    public virtual void ResetAimingPos() => m_aimingPosLocal = m_pb.Transform.ToLocal(GetCurrentAimingPositionWithOffset());

    public Vector3 GetCurrentAimingPositionWithOffset() => m_aimingPosCurrent + GetOffsetInWorld();

    public virtual Vector3 GetOffsetInWorld() => Vector3.Zero;

    public virtual Vector3 GetTargetAimingPositionWithOffset() => OnWaterForMortars(m_aimingPosTarget);

    private protected Vector3 OnWaterForMortars(Vector3 point) =>
        m_selectedSkill?.Static.Aiming == SkillAiming.Type.HIGH_ARC && SubdivisionWater.Instance is { } water ? point with { Y = water.Height(point.X, point.Z) } : point;

    protected abstract void UpdateManualAiming(Boat? target);

    protected abstract void TargetChanged(Boat? boat);

    protected abstract void OfferedTargetChanged();

    /// <summary>The trigger was dragged to where it cancels the shot.</summary>
    public abstract void CancelFire();

    /// <summary>Fires the selected weapon; false if it can't at the moment.</summary>
    public virtual bool Fire() => m_selectedSkill is { } skill && Fire(skill);

    public bool Fire(Skill skill)
    {
        if (m_pb.CurrentTurret is not { } turret || skill.TotalCooldown() != 0 || skill.ShotsRemaining() == 0)
            return false;
        skill.OnActivateLocal(m_pb.Player, turret.ShootingPos.Transform, GetCurrentAimingPositionWithOffset());
        return true;
    }

    /// <summary>Lets the trigger go.</summary>
    public bool Release() => m_selectedSkill is { } skill && Release(skill);

    public bool Release(Skill skill)
    {
        if (m_pb.CurrentTurret is not { } turret)
            return false;
        skill.OnReleaseLocal(m_pb.Player, turret.ShootingPos.Transform, GetCurrentAimingPositionWithOffset());
        return true;
    }

    private protected void UpdateTurretAngles(Vector3 cannon, Vector3 firing)
    {
        m_currentTurretAngle = Turns.Yaw(Turns.Flat(m_aimingPosCurrent - cannon)) * ToRadians;
        var pitch = Math.Clamp(Turns.Between(firing, Turns.Flat(firing)) * (firing.Y < 0 ? -1 : 1), MinTurretPitch, MaxTurretPitch);
        m_currentTurretPitch = SmoothDamp.Step(m_currentTurretPitch, pitch * ToRadians, ref m_pitchVelocity, TurretPitchSeconds, GameTime.Delta);
        m_pb.SetTurretOrientation(m_currentTurretAngle, m_currentTurretPitch);
        m_pb.SetTurretVelocity(0, m_pitchVelocity);
    }
}
