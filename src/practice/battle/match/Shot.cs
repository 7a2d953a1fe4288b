using System.Numerics;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A shell, torpedo or mine as the server has it, on the same curve as on every screen.</summary>
public sealed class Shot(uint id, Fighter owner, ServerSkill skill, ServerEffect spawn, ProjectileRow row, Vector3 from, Vector3 velocity, float gravity, uint start)
{
    public uint Id { get; } = id;

    public Fighter Owner { get; } = owner;

    public ServerSkill Skill { get; } = skill;

    public ServerEffect Spawn { get; } = spawn;

    public ProjectileRow Row { get; } = row;

    public Vector3 From { get; } = from;

    public Vector3 Velocity { get; } = velocity;

    public uint Start { get; } = start;

    /// <summary>The frame up to which it has flown.</summary>
    public uint Frame { get; set; } = start;

    /// <summary>Its time is over by the beginning of this frame.</summary>
    public bool HasEnded => Seconds(Frame) >= Spawn.Duration;

    /// <summary>The client can't know what it hits; it has to be told.</summary>
    public bool IsTold => Row.PredictShipCollisions == false;

    /// <summary>It lies where it was laid.</summary>
    public bool IsAtRest => Velocity == Vector3.Zero;

    /// <summary>For who comes only now; at rest.</summary>
    public Proto.Projectile MakeMessage()
    {
        var message = new Proto.Projectile
        {
            id = Id,
            position = new Proto.Vector3 { x = From.X, y = From.Y, z = From.Z },
            effect_id = Spawn.Row.ID!.Value,
            owner_id = Owner.Id,
            skill_id = Skill.Index,
        };
        if (Spawn.Duration is { } seconds)
            message.expiration_frame = Start + ServerSkill.Length(seconds);
        return message;
    }

    public bool IsOver { get; set; }

    /// <summary>It has done an enemy harm, by itself or with its blast.</summary>
    public bool HasHarmed { get; set; }

    public float Seconds(uint frame) => (frame - Start) / (float)Frames.PerSecond;

    /// <summary>It goes no farther than where it ends.</summary>
    public Vector3 At(uint frame) => Ballistics.Position(MathF.Min(Seconds(frame), Spawn.Duration ?? float.MaxValue), From, Velocity, gravity);
}
