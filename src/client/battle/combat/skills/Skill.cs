using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Combat;

/// <summary>
/// A weapon or ability of a player on the map. The player's own skills fire at once, without waiting for the server. Its answers
/// correct clips and cooldowns afterwards.
/// </summary>
public sealed partial class Skill
{
    /// <summary>The number of the client's latest activation of any skill.</summary>
    private static uint s_activationIndex;

    private uint m_cooldownBegin, m_cooldownEnd;

    /// <summary>Whether the cooldown is the pause between two shots of a clip, not its reload.</summary>
    private bool m_isShotCooldown;
    private Frame? m_ammoInitializedFrame;
    private uint m_clipRemaining;

    /// <summary>Whether the fire button is held for a weapon that reloads only when it is released.</summary>
    private bool m_activating;

    public Skill(SkillData data) => Refresh(data);

    /// <summary>The values that the server has computed for this player.</summary>
    public SkillData Dynamic { get; private set; } = null!;

    public SkillRow Static { get; private set; } = null!;

    public Effect[] Effects { get; private set; } = [];

    /// <summary>The id of the player who has it.</summary>
    public uint Player { get; private set; }

    /// <summary>The seconds of flight after which a shot can hit a ship; null if it always can.</summary>
    public float? MinLifetime { get; set; }

    /// <summary>The projectile that it fires; null if it fires none.</summary>
    public ProjectileRow? Shot { get; private set; }

    /// <summary>Seconds after which a shot ends by itself.</summary>
    public float? LongestFlight { get; private set; }

    /// <summary>The gravity for this skill's shots, in units/s²; negative is down.</summary>
    public float Gravity { get; set; }

    /// <summary>The client's number for the latest activation of this skill.</summary>
    public uint LatestActivationIndex { get; set; }

    private static Frame Now => BattleClock.Frame;

    public void Refresh(SkillData data)
    {
        Dynamic = data;
        Static = SkillRow.Get(data.skill_id);
        Player = data.player_id;
        Effects = [.. data.effects.Select(effect => new Effect(this, effect))];
        foreach (var row in Effects.Select(e => e.Static).Where(row => row.Reason == EffectsReason.Reason.COLLISION_ENEMY))
        {
            if (row.Condition1 == EffectsCondition.Condition.MIN_LIFETIME)
                MinLifetime = Number(row.ConditionValue1);
            else if (row.Condition2 == EffectsCondition.Condition.MIN_LIFETIME)
                MinLifetime = Number(row.ConditionValue2);
        }
        if (Array.Find(Effects, e => e.Static is { Reason: EffectsReason.Reason.ACTIVATE, ProcAction: EffectsProcAction.Action.SPAWN }) is { } spawn)
            (Shot, LongestFlight) = (ProjectileRow.Get(spawn.Static.BuffPerk!), spawn.Duration);
        m_clipRemaining = data.clip_remainingSpecified ? data.clip_remaining : ClipSize() ?? m_clipRemaining;
    }

    /// <summary>Resets clip and cooldowns for a new ship.</summary>
    public void ResetForNewShip()
    {
        (m_cooldownBegin, m_cooldownEnd, m_isShotCooldown, m_activating, m_ammoInitializedFrame) = (0, 0, false, false, null);
        m_clipRemaining = ClipSize() ?? 0;
    }

    internal static float Number(string? value) => float.Parse(value ?? "", NumberStyles.Any, CultureInfo.InvariantCulture);

    public uint? ClipSize() => Dynamic.clip_sizeSpecified ? Dynamic.clip_size : Static.ClipSize;

    /// <summary>Shots left; null without a clip.</summary>
    public uint? ShotsRemaining() => Static.HasClip ? m_clipRemaining : null;

    /// <summary>The share of its own cooldown that is left, from 1 to 0.</summary>
    public float SkillCooldown() => SkillSystem.Fraction(m_cooldownBegin, m_cooldownEnd, Now.Id);

    /// <summary>The share that is left of the cooldown that ends last, from 1 to 0: its own, the one that all skills share, or a stun.</summary>
    public float TotalCooldown()
    {
        if (Owner is not { } owner)
            return SkillCooldown();
        ref var common = ref owner.Get<PlayerSkillState>().GlobalCooldown;
        var (stun, all, own) = (common.StunCooldownEnd(), common.GlobalCooldownEnd(this), (float)m_cooldownEnd);
        if (stun > all && stun > own)
            return common.GetStunCooldown();
        return all > own ? common.GetGlobalCooldown(this) : SkillCooldown();
    }

    /// <summary>Whether only the cooldown that all skills share prevents it from firing.</summary>
    public bool IsOnlyPaused
    {
        get
        {
            if (Owner is not { } owner || SkillCooldown() > 0 || ShotsRemaining() == 0)
                return false;
            ref var common = ref owner.Get<PlayerSkillState>().GlobalCooldown;
            return common.GetGlobalCooldown(this) > 0 && common.GetStunCooldown() <= 0;
        }
    }

    /// <summary>Seconds until it has reloaded. The shared cooldown and the pause between the shots of a clip don't count.</summary>
    public float ReloadSeconds() => m_isShotCooldown || SkillCooldown() <= 0 ? 0 : Frame.FramesToSeconds((int)(m_cooldownEnd - Now.Id));

    /// <summary>The cooldown that buttons and reticle show, from 1 to 0: none between the shots of a clip.</summary>
    public float VisualCooldown()
    {
        if (m_activating)
            return 1;
        return Static.HasClip && m_isShotCooldown && SkillCooldown() > 0 ? 0 : TotalCooldown();
    }

    /// <summary>The number of shots that is shown: 0 while the clip is reloading, null without a clip.</summary>
    public uint? VisualShotsRemaining() => Static.HasClip && !m_isShotCooldown && SkillCooldown() > 0 ? 0 : ShotsRemaining();

    private InstanceController.Player? Owner => InstanceController.Instance?.Players.GetValueOrDefault(Player);

    /// <summary>Computes the velocity for a shot from a muzzle to a point. Returns false if the shot can't reach it.</summary>
    public bool CalculateProjectileFiringVector(Vector3 source, Vector3 target, out Vector3 velocity)
    {
        var gravity = Gravity;
        var reached = Ballistics.Aim(Static, Dynamic.projectile_speed, Dynamic.max_range, Dynamic.flight_time, source, target, out velocity, ref gravity);
        Gravity = gravity;
        return reached;
    }

    public Vector3 CalculateProjectilePosition(float time, Vector3 start, Vector3 velocity) => Ballistics.Position(time, start, velocity, Gravity);

    public Vector3 CalculateProjectileVelocity(float time, Vector3 velocity) => Ballistics.Velocity(time, velocity, Gravity);

    /// <summary>Fires the skill of this client's player and tells the server.</summary>
    public void OnActivateLocal(InstanceController.Player player, Transform source, Vector3 target)
    {
        CalculateProjectileFiringVector(source.Position, target, out var velocity);
        var message = new ItemActivate
        {
            skill_index = Dynamic.index,
            timestamp = Now.Id,
            position = ToMessage(source.Position),
            velocity = ToMessage(velocity),
            gravity = Gravity,
            userdata = ++s_activationIndex,
        };
        // Before the message is sent, since shots that spread add their angles to it.
        OnActivate(player, source.Position, velocity, Gravity, Now, message);
        RealtimeConnection.Send(message);
        BuffSystem.Instance?.RegisterSkillActivation(Effects.Select(e => e.Static), s_activationIndex, true);
        LatestActivationIndex = s_activationIndex;
        if (Static.HasClip)
        {
            UseAmmo(Now, () => player.Get<PlayerSkillState>().GlobalCooldown.SetGlobalCooldownFromBegin(Now.Id, this));
        }
        else
        {
            SetCooldownFromBegin(Now.Id);
            player.Get<PlayerSkillState>().GlobalCooldown.SetGlobalCooldownFromBegin(Now.Id, null);
        }
    }

    private static Proto.Vector3 ToMessage(Vector3 v) => new() { x = v.X, y = v.Y, z = v.Z };

    /// <summary>Tells the server that the player has released the fire button, and reloads weapons that do so then.</summary>
    public void OnReleaseLocal(InstanceController.Player player, Transform source, Vector3 target)
    {
        CalculateProjectileFiringVector(source.Position, target, out _);
        RealtimeConnection.Send(new ItemRelease { skill_index = Dynamic.index, timestamp = Now.Id });
        if (!Static.HasClip || Static.ReloadOnRelease != true)
            return;
        m_activating = false;
        if (m_clipRemaining == ClipSize())
            return;
        Log.Info("Reloading clip (release)");
        FillClip(Now.Id);
        player.Get<PlayerSkillState>().GlobalCooldown.SetGlobalCooldownFromBegin(Now.Id, null);
    }

    private void FillClip(uint frame)
    {
        m_clipRemaining = ClipSize() ?? 0;
        SetCooldownFromBegin(frame);
    }

    /// <summary>Uses up a shot of the clip and starts the pause or the reload.</summary>
    public void UseAmmo(Frame frame, Action? onAmmoUsed)
    {
        var reloadsOnRelease = Static.ReloadOnRelease == true;
        m_activating |= reloadsOnRelease;
        if (m_clipRemaining > 0)
            m_clipRemaining--;
        if (reloadsOnRelease || m_clipRemaining > 0)
            SetShotCooldownFromBegin(frame.Id);
        else
            FillClip(frame.Id);
        onAmmoUsed?.Invoke();
        m_ammoInitializedFrame = frame;
    }

    /// <summary>Takes the server's number of shots, unless it is older than the last known shot.</summary>
    public void OnAmmo(Frame frame, Ammo.SkillAmmo skillAmmo)
    {
        if (m_ammoInitializedFrame is { } known && frame <= known)
            return;
        m_ammoInitializedFrame = frame;
        m_clipRemaining = skillAmmo.ammo;
    }

    public void SetCooldownFromBegin(uint begin) => SetCooldown(begin, begin + Length(Dynamic.cooldown), false);

    public void SetCooldownFromEnd(uint end) => SetCooldown(end - Length(Dynamic.cooldown), end, false);

    public void SetShotCooldownFromBegin(uint begin) => SetCooldown(begin, begin + Length(ShotCooldown), true);

    public void SetShotCooldownFromEnd(uint end) => SetCooldown(end - Length(ShotCooldown), end, true);

    private float ShotCooldown => Dynamic.shot_cooldownSpecified ? Dynamic.shot_cooldown
        : Static.ShotCooldown ?? throw new InvalidDataException($"Skill {Static.ID} has a clip, but no time between shots");

    private static uint Length(float seconds) => (uint)Frame.SecondsToFrames(seconds);

    private void SetCooldown(uint begin, uint end, bool isShot) => (m_cooldownBegin, m_cooldownEnd, m_isShotCooldown) = (begin, end, isShot);
}
