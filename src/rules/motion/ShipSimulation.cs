using System.Numerics;
using Zorth.Rules.Walls;
using Zorth.Rules.Waves;

namespace Zorth.Rules.Motion;

/// <summary>One simulated frame of a ship on a map: waves, movement, walls, boost, in this order. Both ends step their ships through it.</summary>
public sealed class ShipSimulation(WaveField? waves, ShipCollider? collider, PlaneVector waveVelocity)
{
    private static readonly PhysicsConstants s_consts = new();
    private readonly MapStats m_map = new(waves == null ? PlaneVector.zero : waveVelocity);

    public WaveField? Waves => waves;

    public ShipCollider? Collider => collider;

    /// <summary>Wave time at the beginning of a frame, as <see cref="SyncedTime.SecondsWrapped"/> has it.</summary>
    public static float WaveTime(uint frame) => (float)((long)frame * 1_000_000 / Frames.PerSecond % 86_400_000_000) / 1_000_000f;

    /// <param name="time">Wave time at the beginning of the step.</param>
    public void Integrate(ref PhysicsState state, float seconds, float time, SyncedTime end, PlayerInput input, in ShipStats stats)
    {
        var normal = waves?.Normal(state.Position.X, state.Position.Z, time) ?? Vector3.UnitY;
        PhysUtil.IntegrateBoatMovement(ref state, seconds, normal, input, m_map, stats, s_consts);
        state.Time = end;
    }

    /// <summary>From the beginning of a frame to the next one's.</summary>
    /// <param name="boost">What a boost in this frame adds along the heading.</param>
    public void Step(ref PhysicsState state, uint frame, SyncedTime end, PlayerInput input, in ShipStats stats, float radius, float boost = 0)
    {
        var before = state;
        Integrate(ref state, Frame.FrameLength, WaveTime(frame), end, input, stats);
        if (collider != null && state.Time != before.Time)
            collider.CollideNavMesh(radius, before, ref state);
        if (boost != 0)
            state.Velocity += state.MovementVector * boost;
    }
}
