using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>An effect that lasts on a ship for a while.</summary>
public sealed class ServerBuff(uint id, ServerEffect effect, EffectPerksRow perk, Fighter target, Fighter? source, ServerSkill? skill, uint start, uint? end)
{
    public uint Id { get; } = id;

    public ServerEffect Effect { get; } = effect;

    public EffectPerksRow Perk { get; } = perk;

    public Fighter Target { get; } = target;

    public Fighter? Source { get; } = source;

    public ServerSkill? Skill { get; } = skill;

    /// <summary>The frame in which it began.</summary>
    public uint Start { get; } = start;

    /// <summary>The frame in which it ends; null if something else ends it.</summary>
    public uint? End { get; set; } = end;

    /// <summary>Damage that the buff can still absorb, if it is a screen.</summary>
    public float Strength { get; set; } = (skill?.Value ?? 0) * effect.Value;

    public Proto.NewBuff MakeMessage()
    {
        var message = new Proto.NewBuff { id = Id, target_player = Target.Id, start_time = Start, skill_index = Skill?.Index ?? 0, effect_id = Effect.Row.ID!.Value };
        if (Source != null)
            message.source_player = Source.Id;
        if (End is { } end)
            message.duration = end - Start;
        return message;
    }
}
