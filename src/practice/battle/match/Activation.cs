using System.Numerics;
using Zorth.Rules.Shots;

namespace Zorth.Practice;

/// <summary>One use of a skill: whose it is, and where its shots begin and how they fly. Each shot keeps its own.</summary>
/// <param name="Frame">The frame in which it was used: a little in the past for a player, whose message took time to arrive.</param>
/// <param name="Position">The muzzle, or the ship itself for an ability.</param>
/// <param name="Velocity">Zero for an ability, and for what is laid.</param>
public sealed record Activation(Fighter Fighter, ServerSkill Skill, uint Frame, Vector3 Position, Vector3 Velocity = default, float Gravity = 0)
{
    /// <summary>Radians by which each of several shots is turned from <see cref="Velocity"/>. Without any the match draws them at random.</summary>
    public IReadOnlyList<float> Angles { get; init; } = [];

    /// <summary>The client's number for this use, by which it recognises the answer.</summary>
    public uint? Userdata { get; init; }

    /// <summary>The match's number for this use.</summary>
    public uint Sequence { get; init; }

    /// <summary>Aims from a muzzle at a point. A shot that can't reach it comes as near as it can.</summary>
    public static Activation Aim(Fighter fighter, ServerSkill skill, uint frame, Vector3 muzzle, Vector3 target)
    {
        var gravity = 0f;
        Ballistics.Aim(skill.Row, skill.Speed, skill.MaxRange, skill.Row.FlightTime ?? 0, muzzle, target, out var velocity, ref gravity);
        return new Activation(fighter, skill, frame, muzzle, velocity, gravity);
    }
}
