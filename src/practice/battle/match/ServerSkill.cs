using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Practice;

/// <summary>A weapon or ability on board, with its clip and cooldown. Lengths of time are in frames.</summary>
public sealed class ServerSkill
{
    public ServerSkill(Fitting fitting, InventoryItem item, uint index, MatchTables tables)
    {
        (Item, Index) = (item, index);
        Row = SkillRow.Get(item.ItemData.TypeID) ?? throw new InvalidDataException($"Item {item.ItemData.IDText} has no skill {item.ItemData.TypeID}");
        float Of(Attribute attribute, float? basis) => fitting.Compute(attribute, basis ?? 0, item);
        Value = Of(Attribute.BASE_VALUE, item.Value);
        Cooldown = Of(Attribute.COOLDOWN, Row.Cooldown);
        MaxRange = Of(Attribute.MAX_RANGE, Row.MaxRange);
        Speed = Of(Attribute.PROJECTILE_SPEED, Row.ProjectileSpeed);
        Count = (uint)Math.Max(1, Of(Attribute.PROJECTILE_COUNT, Row.ProjectileCount ?? 1));
        ClipSize = Row.ClipSize is { } clip ? (uint)Of(Attribute.CLIP_SIZE, clip) : null;
        ShotCooldown = Of(Attribute.SHOT_COOLDOWN, Row.ShotCooldown);
        Effects = [.. tables.EffectsOf(Row.ID).Select(effect => Make(fitting, effect.Row, effect.Detail))];
        ClipLeft = ClipSize ?? 0;
    }

    private ServerEffect Make(Fitting fitting, EffectRow row, EffectDetail detail)
    {
        var share = detail.Value ?? 0;
        var seconds = row.Duration;
        // A buff without a length of its own lasts as many seconds as the item is strong.
        if (seconds == null && row.ProcAction is EffectsProcAction.Action.BUFF_SOURCE or EffectsProcAction.Action.BUFF_TARGET && share > 0)
            seconds = Value * share;
        if (row.ProcAction == EffectsProcAction.Action.SPAWN)
            seconds = Ballistics.StraightFlight(Row, Speed, MaxRange) ?? seconds;
        if (seconds is { } length && Row.DurationEffect == row.EffectID)
            seconds = fitting.Compute(Attribute.DURATION, length, Item);
        // The kick is the same for every level: the receiver multiplies it by the value.
        if (row.ProcAction == EffectsProcAction.Action.SPEEDBOOST)
            share /= Value;
        return new ServerEffect(row, share, seconds, detail.Radius ?? 0);
    }

    public InventoryItem Item { get; }

    public uint Index { get; }

    public SkillRow Row { get; }

    public ServerEffect[] Effects { get; }

    public float Value { get; }

    public float Cooldown { get; }

    public float MaxRange { get; }

    public float Speed { get; }

    public uint Count { get; }

    public uint? ClipSize { get; }

    public float ShotCooldown { get; }

    public uint ClipLeft { get; private set; }

    /// <summary>The first frame in which it may fire again.</summary>
    public uint ReadyAt { get; private set; }

    public bool IsAimed => Row.Aiming is SkillAiming.Type.LOW_ARC or SkillAiming.Type.HIGH_ARC or SkillAiming.Type.LINE or SkillAiming.Type.CONE;

    /// <summary>Counts a shot and begins the pause after it, as the shooter's client has done already.</summary>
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

    /// <summary>The share of its damage that a shot does at a distance: some guns need a way to do all of it.</summary>
    public float DamageShareAt(float distance)
    {
        if (Row is not { MinRangeDamage: { } least, MinDamageRange: { } from, FullDamageRange: { } to })
            return 1;
        return distance >= to ? 1 : distance <= from ? least : least + (1 - least) * (distance - from) / (to - from);
    }

    public SkillData MakeData(uint player)
    {
        var data = new SkillData
        {
            player_id = player,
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
            var told = new SkillEffect { effect_id = effect.Row.ID!.Value, proc_rate = effect.Row.ProcRate, value = effect.Value };
            if (effect.Duration is { } seconds)
                told.duration = seconds;
            data.effects.Add(told);
        }
        return data;
    }
}
