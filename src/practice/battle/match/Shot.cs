using System.Numerics;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A shell, torpedo or mine that was fired, and its path, which clients compute in the same way.</summary>
/// <param name="spawn">The effect that made the shot; its duration limits the flight.</param>
public sealed class Shot(uint id, ServerEffect spawn, Activation use)
{
    public uint Id { get; } = id;

    public Fighter Owner => use.Fighter;

    public ServerSkill Skill => use.Skill;

    public ProjectileRow Row { get; } = ProjectileRow.Get(spawn.Row.BuffPerk!);

    public Vector3 Origin => use.Position;

    public Vector3 Velocity => use.Velocity;

    /// <summary>The frame in which it was fired.</summary>
    public uint Start => use.Frame;

    /// <summary>The frame up to which it is simulated.</summary>
    public uint Frame { get; set; } = use.Frame;

    /// <summary>True if it has flown for as long as it can.</summary>
    public bool IsExpired => AgeAt(Frame) >= spawn.Duration;

    /// <summary>True if clients are sent its creation and its end, since they can't compute what it hits.</summary>
    public bool IsAnnounced => Row.PredictShipCollisions == false;

    /// <summary>True for a mine, which stays where it was laid.</summary>
    public bool IsAtRest => Velocity == Vector3.Zero;

    /// <summary>Makes the message that shows a mine to spectators who join during the battle.</summary>
    public Proto.Projectile MakeMessage()
    {
        var message = new Proto.Projectile
        {
            id = Id,
            position = new Proto.Vector3 { x = Origin.X, y = Origin.Y, z = Origin.Z },
            effect_id = spawn.Row.ID!.Value,
            owner_id = Owner.Id,
            skill_id = Skill.Index,
        };
        if (spawn.Duration is { } seconds)
            message.expiration_frame = Start + ServerSkill.ToFrames(seconds);
        return message;
    }

    /// <summary>True once it has hit or ended, and is removed.</summary>
    public bool IsOver { get; set; }

    /// <summary>True if it has damaged an enemy, by a direct hit or by its explosion.</summary>
    public bool HasDoneDamage { get; set; }

    /// <summary>Returns the seconds from its start to a frame.</summary>
    public float AgeAt(uint frame) => (frame - Start) / (float)Frames.PerSecond;

    /// <summary>Returns where it is at a frame, or where its flight ends if that is earlier.</summary>
    public Vector3 PositionAt(uint frame) => Ballistics.Position(MathF.Min(AgeAt(frame), spawn.Duration ?? float.MaxValue), Origin, Velocity, use.Gravity);
}
