using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Aims and fires the weapons of the player's ship: it computes where the selected weapon points and what its shot would hit.</summary>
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

    /// <summary>The point aimed at in the ship's local space, so that it turns with the ship.</summary>
    private protected Vector3 m_aimingPosLocal = Vector3.UnitZ;
    private protected readonly List<Vector3> m_trajectory = [];
    private protected Vector3 m_trajectoryHitPosition;
    private protected Projectile.CollisionType m_collisionType;
    private protected bool m_canHit;

    /// <summary>How far the stick must be from its middle to turn the aim at all, and to turn it at full speed.</summary>
    private protected float MinThreshold, MaxThreshold;
    private protected float FireButtonScale = 1;
    private protected bool PredictiveVerticalAiming = true;
    private float m_currentTurretAngle, m_currentTurretPitch, m_pitchVelocity;
    private bool m_manualAimingActive;

    /// <summary>Whether the best target is aimed at automatically, without being locked.</summary>
    public static bool AutoTarget { get; set; }

    public Vector3 AimingPosCurrent => m_aimingPosCurrent;

    public Vector3 ReticlePosition => m_reticlePosition;

    /// <summary>The path that a shot would take if it were fired now, starting at the muzzle.</summary>
    public IReadOnlyList<Vector3> Trajectory => m_trajectory;

    public Vector3 TrajectoryHitPosition => m_trajectoryHitPosition;

    public Projectile.CollisionType TrajectoryCollisionType => m_collisionType;

    public bool TrajectoryCanHit => m_canHit;

    /// <summary>The current magnification: 2 shows everything twice as large.</summary>
    public float ZoomLevel { get; private protected set; } = 1;

    /// <summary>The magnification that the view is changing to.</summary>
    public float ZoomTarget { get; private protected set; } = 1;

    public bool ZoomEnabled { get; private protected set; }

    /// <summary>Whether the player has allowed the zoom.</summary>
    public bool ZoomAllowed { get; set; } = true;

    /// <summary>Seconds until the view zooms in, and until it zooms out again.</summary>
    public float ZoomEnableTimer { get; set; }

    public float ZoomDisableTimer { get; set; }

    /// <summary>The preview of the selected weapon's shot; shown while the trigger is held.</summary>
    public SceneObject? AimVizObj { get; private set; }

    public SceneObject? Reticle => m_aimingReticle.IsAlive() ? m_aimingReticle : null;

    /// <summary>Whether the player has turned the aim in this frame.</summary>
    public bool ManualAimingRotating { get; private protected set; }

    /// <summary>How far the fire button is dragged to the right and up, as shares of its full travel.</summary>
    public virtual Vector3 Offset { get; set; }

    /// <summary>Whether the player aims with the mouse, which turns the aim directly, instead of dragging the fire button like a stick.</summary>
    public bool IsByMouse { get; set; }

    /// <summary>Whether the player has moved the aim since the fire button was pressed.</summary>
    public virtual bool IsMoved => Offset.Length() > 0;

    /// <summary>Turns the aim with the mouse.</summary>
    /// <param name="degrees">To the right and up.</param>
    public abstract void Turn(Vector2 degrees);

    /// <summary>Locks a target permanently that was locked only while the fire button is held. Returns false if there is none.</summary>
    public abstract bool KeepTarget();

    /// <summary>Whether the fire button is held and the player aims.</summary>
    public virtual bool ManualAimingActive
    {
        get => m_manualAimingActive;
        set
        {
            m_manualAimingActive = value;
            if (value)
                return;
            // The aim stays where the player has moved it.
            m_aimingPosLocal = m_pb.Transform.ToLocal(GetCurrentAimingPositionWithOffset());
            Offset = Vector3.Zero;
            if (m_targeting.CurrentTarget != null)
                m_sailCamera?.PitchOffset = 0;
        }
    }

    protected IAimingReticle? ReticleView => Reticle?.GetInChildren<IAimingReticle>(true);

    // A sunk ship can't aim.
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
        // After a time without aiming, the selection may have changed.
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

    /// <summary>Sets the weapon to aim with; null for none. Abilities that need no aim are ignored.</summary>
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

    /// <summary>The ray through the middle of the view.</summary>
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

    /// <summary>Called when the player has cancelled the shot.</summary>
    public abstract void CancelFire();

    /// <summary>Fires the selected weapon. Returns false if it isn't ready.</summary>
    public virtual bool Fire() => m_selectedSkill is { } skill && Fire(skill);

    public bool Fire(Skill skill)
    {
        if (m_pb.CurrentTurret is not { } turret || skill.TotalCooldown() != 0 || skill.ShotsRemaining() == 0)
            return false;
        skill.OnActivateLocal(m_pb.Player, turret.ShootingPos.Transform, GetCurrentAimingPositionWithOffset());
        return true;
    }

    /// <summary>Tells the selected weapon that the fire button was released, which some weapons need to reload. Returns false without a weapon.</summary>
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
        m_currentTurretAngle = VectorMath.Yaw(VectorMath.Flat(m_aimingPosCurrent - cannon)) * ToRadians;
        var pitch = Math.Clamp(VectorMath.AngleBetween(firing, VectorMath.Flat(firing)) * (firing.Y < 0 ? -1 : 1), MinTurretPitch, MaxTurretPitch);
        m_currentTurretPitch = SmoothDamp.Step(m_currentTurretPitch, pitch * ToRadians, ref m_pitchVelocity, TurretPitchSeconds, GameTime.Delta);
        m_pb.SetTurretOrientation(m_currentTurretAngle, m_currentTurretPitch);
        m_pb.SetTurretVelocity(0, m_pitchVelocity);
    }
}
