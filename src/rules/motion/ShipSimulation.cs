using System.Numerics;
using Zorth.Rules.Walls;
using Zorth.Rules.Waves;

namespace Zorth.Rules.Motion;

/// <summary>Moves ships on a map frame by frame, by waves, movement, walls and boost, in this order. Client and server both use it, so they get the same result.</summary>
public sealed class ShipSimulation(WaveField? waves, ShipCollider? collider, PlaneVector waveVelocity)
{
    private static readonly PhysicsConstants s_consts = new();
    private readonly MapStats m_map = new(waves == null ? PlaneVector.zero : waveVelocity);

    public WaveField? Waves => waves;

    public ShipCollider? Collider => collider;

    /// <summary>The time for the waves at the beginning of a frame, the same as <see cref="SyncedTime.SecondsWrapped"/>.</summary>
    public static float WaveTime(uint frame) => (float)((long)frame * 1_000_000 / Frames.PerSecond % 86_400_000_000) / 1_000_000f;

    /// <summary>Moves a ship by waves and helm alone, without walls.</summary>
    /// <param name="time">The time for the waves at the beginning of the step.</param>
    /// <param name="end">The time that the new state gets.</param>
    public void Integrate(ref PhysicsState state, float seconds, float time, SyncedTime end, PlayerInput input, in ShipStats stats)
    {
        var normal = waves?.Normal(state.Position.X, state.Position.Z, time) ?? Vector3.UnitY;
        PhysUtil.IntegrateBoatMovement(ref state, seconds, normal, input, m_map, stats, s_consts);
        state.Time = end;
    }

    /// <summary>Moves a ship from the beginning of a frame to that of the next one, and stops it at walls.</summary>
    /// <param name="boost">The speed that a boost in this frame adds along the heading.</param>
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
