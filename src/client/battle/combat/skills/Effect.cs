using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;
using Quaternion = System.Numerics.Quaternion;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Combat;

/// <summary>
/// One effect of a skill, which is triggered when something happens to the skill or to its shots. The server decides the outcome; the client only shows
/// it at once: it creates and removes shots, pushes the player's ship, and shows the visual effects.
/// </summary>
public sealed class Effect(Skill skill, SkillEffect data)
{
    private const float Nothing = 1e-5f;
    private const float ToRadians = MathF.PI / 180;

    /// <summary>Set to show no visual effects. Everything else still happens.</summary>
    public static bool DisableEffects { get; set; }

    public Skill Skill { get; } = skill;

    /// <summary>The values that the server has computed for this player.</summary>
    public SkillEffect Dynamic { get; } = data;

    public EffectRow Static { get; } = EffectRow.Get(data.effect_id);

    /// <param name="message">The activation. That of the player's own skill is sent to the server afterwards, with the angles that are added here.</param>
    public void OnActivate(Vector3 position, Vector3 velocity, float gravity, InstanceController.Player player, Frame frame, ItemActivate message)
    {
        var boat = player.ActiveBoat;
        switch (Static.ProcAction)
        {
            case EffectsProcAction.Action.ANIMATION:
                boat?.CurrentTurret?.GetInChildren<MinigunAnimation>()?.OnActivate(Skill.Static.ShotCooldown);
                break;
            case EffectsProcAction.Action.SPEEDBOOST:
                boat?.AddPredictedImpulse(BattleClock.Frame, Dynamic.value * Skill.Dynamic.value);
                break;
            case EffectsProcAction.Action.SPAWN:
                Spawn(position, velocity, gravity, player, frame, message);
                break;
        }
        var speed = velocity.Length();
        DoVisual(position, speed > Nothing ? velocity / speed : Vector3.Zero, boat, speed);
    }

    private void Spawn(Vector3 position, Vector3 velocity, float gravity, InstanceController.Player player, Frame frame, ItemActivate message)
    {
        Skill.Gravity = gravity;
        var row = ProjectileRow.Get(Static.BuffPerk!);
        if (Skill.Dynamic.projectile_count == 1)
        {
            Register(CreateProjectile(position, player, frame, row, velocity, Duration), message);
            return;
        }
        // Only the shooter's client chooses the random angles; all others receive them with the message.
        var chooseAngles = message.angles.Count == 0;
        for (var i = 0; i < Skill.Dynamic.projectile_count; i++)
        {
            if (chooseAngles)
                message.angles.Add(Ballistics.SpreadAngle(Skill.Static, i, Chance.Dice) * ToRadians);
            var angle = i < message.angles.Count ? message.angles[i] : 0;
            Register(CreateProjectile(position, player, frame, row, Ballistics.Turn(velocity, angle), Duration), message);
        }
    }

    /// <summary>The duration in seconds, including what the shooter's items add; null if it has none.</summary>
    public float? Duration => Dynamic.durationSpecified ? Dynamic.duration
        : Static.ProcAction == EffectsProcAction.Action.SPAWN ? Ballistics.StraightFlight(Skill.Static, Skill.Dynamic.projectile_speed, Skill.Dynamic.max_range) ?? Static.Duration : Static.Duration;

    private static void Register(Projectile? projectile, ItemActivate message)
    {
        if (projectile == null)
            return;
        projectile.IsServerActivationSequence = message.activation_sequenceSpecified;
        projectile.ActivationSequence = message.activation_sequenceSpecified ? (int)message.activation_sequence : message.userdataSpecified ? (int)message.userdata : -1;
        MapActivationToProjectile(projectile);
    }

    /// <summary>Registers a shot whose hits the server reports, so that it can be matched with the server's number for it.</summary>
    public static void MapActivationToProjectile(Projectile projectile)
    {
        if (projectile.ActivationSequence < 0 || projectile.GetProjectileData().PredictShipCollisions != false || SkillController.Instance is not { } skills)
            return;
        if (projectile.IsServerActivationSequence)
            skills.Shots.Add((uint)projectile.ActivationSequence, projectile);
        else
            skills.Shots.AddOwn((uint)projectile.ActivationSequence, projectile);
    }

    public void OnLifetime(Projectile projectile, Vector3 position, Vector3 normal)
    {
        if (!CheckConditions(projectile))
            return;
        if (Static.ProcAction == EffectsProcAction.Action.REMOVE)
            projectile.Remove();
        DoVisual(position, normal, null, 0);
    }

    public void OnCollision(Projectile projectile, Projectile.Collision collision)
    {
        if (!CheckConditions(projectile, collision.Boat))
            return;
        if (Static.ProcAction == EffectsProcAction.Action.REMOVE)
            projectile.Remove();
        else if (Static.ProcAction == EffectsProcAction.Action.SPAWN
            && Static.Reason is not (EffectsReason.Reason.COLLISION or EffectsReason.Reason.COLLISION_SELF or EffectsReason.Reason.COLLISION_NOT_SELF))
            SpawnProjectile(projectile, collision);
        // The colliders of land are larger than the drawn rock, on which the explosion should appear.
        var point = collision.Type == Projectile.CollisionType.TERRAIN && MapWorld.Current?.Land is { } land ? land.FindExplosionPlace(collision.Point, projectile.Velocity) : collision.Point;
        DoVisual(point, collision.Normal, collision.Boat, 0);
    }

    /// <summary>Whether the effect's conditions are met.</summary>
    /// <param name="hit">The ship that was hit, if any.</param>
    public bool CheckConditions(Projectile? projectile, Boat? hit = null) =>
        IsMet(Static.Condition1, Static.ConditionValue1, projectile, hit) && IsMet(Static.Condition2, Static.ConditionValue2, projectile, hit);

    private bool IsMet(EffectsCondition.Condition condition, string? value, Projectile? projectile, Boat? hit) => condition switch
    {
        EffectsCondition.Condition.PROJECTILE => projectile?.GetProjectileData().ProjectileID == value,
        EffectsCondition.Condition.TARGET_BUFFED => BuffSystem.Instance?.FindBuff(Skill.Player, value ?? "") != null,
        EffectsCondition.Condition.TARGET_BUFFED_TAG => hit != null && BuffSystem.Instance?.FindBuff(hit.Player.ID, value ?? "") != null,
        EffectsCondition.Condition.MIN_LIFETIME => projectile?.Time >= Skill.Number(value),
        EffectsCondition.Condition.MIN_DISTANCE => projectile?.Distance > Skill.Number(value),
        EffectsCondition.Condition.MAX_DISTANCE => projectile?.Distance <= Skill.Number(value),
        _ => true,
    };

    /// <summary>Creates a shot of this effect's skill; null if its row has no template.</summary>
    /// <param name="lifetime">Seconds.</param>
    public Projectile? CreateProjectile(Vector3 position, InstanceController.Player player, Frame frame, ProjectileRow row, Vector3 velocity, float? lifetime)
    {
        if (ResourcesCache.Load<SceneObject>(row.Visual) is not { } template)
            return null;
        var made = template.CopyDetached();
        made.Transform.LocalPosition = position;
        made.Transform.LocalRotation = Quaternion.Identity;
        made.Active = true;
        Scenes.Add(made);
        var projectile = made.Require<Projectile>();
        projectile.Initialize(Skill, row, velocity, player, frame, lifetime);
        return projectile;
    }

    /// <summary>Creates the projectile that a shot leaves where it hit.</summary>
    public void SpawnProjectile(Projectile parent, Projectile.Collision collision)
    {
        var row = ProjectileRow.Get(Static.BuffPerk!);
        var child = CreateProjectile(collision.Point, parent.Player, BattleClock.Frame, row, Vector3.Zero, Duration)
            ?? throw new InvalidDataException($"Projectile {row.ProjectileID} has no looks");
        child.ActivationSequence = parent.ActivationSequence;
        child.IsServerActivationSequence = parent.IsServerActivationSequence;
        MapActivationToProjectile(child);
    }

    private void DoVisual(Vector3 position, Vector3 normal, Boat? boat, float speed)
    {
        // Buffs have visual effects of their own.
        if (Static.ProcAction is not (EffectsProcAction.Action.BUFF_SOURCE or EffectsProcAction.Action.BUFF_TARGET
            or EffectsProcAction.Action.BUFF_AREA_TEAM or EffectsProcAction.Action.BUFF_AREA_ENEMY))
            DoVisual(Static.Visual, position, normal, boat, speed);
    }

    /// <summary>Shows a template as a visual effect, with its up axis along the normal.</summary>
    /// <param name="speed">The speed of a shot whose recoil rocks the ship.</param>
    public static void DoVisual(string? path, Vector3 position, Vector3 normal, Boat? boat, float speed)
    {
        if (DisableEffects || string.IsNullOrEmpty(path))
            return;
        if (Visuals.Show(path, position, normal) is not { } made)
            return;
        if (made.Get<ShipFollower>() is { } follower && boat != null)
            follower.Boat = boat;
        if (boat is { IsOn: true })
            made.Get<ShipRecoil>()?.Prepare(boat, position, normal * speed);
    }
}
