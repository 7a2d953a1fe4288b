using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Practice;

/// <summary>A weapon or ability of a ship in battle, with its clip and cooldown. Cooldowns are in seconds, points in time in frames.</summary>
public sealed class ServerSkill
{
    public ServerSkill(Fitting fitting, InventoryItem item, uint index, MatchTables tables)
    {
        (Item, Index) = (item, index);
        Row = SkillRow.Get(item.ItemData.TypeID) ?? throw new InvalidDataException($"Item {item.ItemData.IDText} has no skill {item.ItemData.TypeID}");
        float Compute(Attribute attribute, float? baseValue) => fitting.Compute(attribute, baseValue ?? 0, item);
        Value = Compute(Attribute.BASE_VALUE, item.Value);
        Cooldown = Compute(Attribute.COOLDOWN, Row.Cooldown);
        MaxRange = Compute(Attribute.MAX_RANGE, Row.MaxRange);
        Speed = Compute(Attribute.PROJECTILE_SPEED, Row.ProjectileSpeed);
        Count = (uint)Math.Max(1, Compute(Attribute.PROJECTILE_COUNT, Row.ProjectileCount ?? 1));
        ClipSize = Row.ClipSize is { } clip ? (uint)Compute(Attribute.CLIP_SIZE, clip) : null;
        ShotCooldown = Compute(Attribute.SHOT_COOLDOWN, Row.ShotCooldown);
        Effects = [.. tables.EffectsOf(Row.ID).Select(effect => MakeEffect(fitting, effect.Row, effect.Detail))];
        ClipLeft = ClipSize ?? 0;
    }

    private ServerEffect MakeEffect(Fitting fitting, EffectRow row, EffectDetail detail)
    {
        var factor = detail.Value ?? 0;
        var seconds = row.Duration;
        // A buff without a duration lasts for a number of seconds that depends on the item's value.
        if (seconds == null && row.ProcAction is EffectsProcAction.Action.BUFF_SOURCE or EffectsProcAction.Action.BUFF_TARGET && factor > 0)
            seconds = Value * factor;
        if (row.ProcAction == EffectsProcAction.Action.SPAWN)
            seconds = Ballistics.StraightFlight(Row, Speed, MaxRange) ?? seconds;
        if (seconds is { } duration && Row.DurationEffect == row.EffectID)
            seconds = fitting.Compute(Attribute.DURATION, duration, Item);
        // A speed boost is the same at every level: divided here, since the skill's value multiplies it when it is used.
        if (row.ProcAction == EffectsProcAction.Action.SPEEDBOOST)
            factor /= Value;
        return new ServerEffect(row, factor, seconds, detail.Radius ?? 0);
    }

    public InventoryItem Item { get; }

    /// <summary>The skill's place among those of its ship, by which messages name it.</summary>
    public uint Index { get; }

    public SkillRow Row { get; }

    public ServerEffect[] Effects { get; }

    /// <summary>The strength of the skill, which the values of its effects multiply.</summary>
    public float Value { get; }

    public float Cooldown { get; }

    public float MaxRange { get; }

    /// <summary>Speed of its projectiles.</summary>
    public float Speed { get; }

    /// <summary>Number of projectiles that one use fires.</summary>
    public uint Count { get; }

    /// <summary>Shots between two reloads; null for a skill without a clip.</summary>
    public uint? ClipSize { get; }

    /// <summary>Seconds between two shots of a clip.</summary>
    public float ShotCooldown { get; }

    public uint ClipLeft { get; private set; }

    /// <summary>The first frame in which it may fire again.</summary>
    public uint ReadyAt { get; private set; }

    public bool IsAimed => Row.Aiming is SkillAiming.Type.LOW_ARC or SkillAiming.Type.HIGH_ARC or SkillAiming.Type.LINE or SkillAiming.Type.CONE;

    /// <summary>Takes a shot from the clip and begins the cooldown, as the shooter's client has done already.</summary>
    public void Use(uint frame)
    {
        if (ClipSize == null)
        {
            ReadyAt = frame + ToFrames(Cooldown);
            return;
        }
        if (ClipLeft > 0)
            ClipLeft--;
        if (Row.ReloadOnRelease == true || ClipLeft > 0)
            ReadyAt = frame + ToFrames(ShotCooldown);
        else
            Reload(frame);
    }

    /// <summary>Fills the clip, and begins the cooldown.</summary>
    public void Reload(uint frame)
    {
        ClipLeft = ClipSize ?? 0;
        ReadyAt = frame + ToFrames(Cooldown);
    }

    /// <summary>Fills the clip, and ends the cooldown.</summary>
    public void Reset()
    {
        ClipLeft = ClipSize ?? 0;
        ReadyAt = 0;
    }

    public static uint ToFrames(float seconds) => (uint)Frame.SecondsToFrames(seconds);

    /// <summary>Returns the share of its full damage that a shot does at a distance: some guns do less from near.</summary>
    public float DamageShareAt(float distance)
    {
        if (Row is not { MinRangeDamage: { } minShare, MinDamageRange: { } from, FullDamageRange: { } to })
            return 1;
        return distance >= to ? 1 : distance <= from ? minShare : minShare + (1 - minShare) * (distance - from) / (to - from);
    }

    /// <summary>Makes the message that describes the skill to clients.</summary>
    public SkillData MakeData(uint playerId)
    {
        var data = new SkillData
        {
            player_id = playerId,
            skill_id = Row.SkillID!.Value,
            item_type_id = Item.TypeID,
            index = Index,
            value = Value,
            cooldown = Cooldown,
            max_range = MaxRange,
            projectile_speed = Speed,
            projectile_count = Count,
            flight_time = Row.FlightTime ?? 0,
        };
        if (ClipSize is { } clip)
            (data.clip_size, data.shot_cooldown, data.clip_remaining) = (clip, ShotCooldown, ClipLeft);
        foreach (var effect in Effects)
        {
            var effectMessage = new SkillEffect { effect_id = effect.Row.ID!.Value, proc_rate = effect.Row.ProcRate, value = effect.Value };
            if (effect.Duration is { } seconds)
                effectMessage.duration = seconds;
            data.effects.Add(effectMessage);
        }
        return data;
    }
}
