using System.Numerics;

namespace Zorth.Rules.Motion;

/// <summary>
/// Turns the states that arrive now and then into smooth motion: each is carried on to the present, and a new one takes over
/// from the older ones within <see cref="SmoothInterpolationTransition"/>.
/// </summary>
public sealed class PredictorUtility
{
    public const float TimeStep = Frame.FrameLength;
    public const float SmoothInterpolationTransition = 0.375f;
    public const int MaxInterpolationFrames = 90;

    private const float Nothing = 0.001f;

    private readonly CircularBuffer<State> m_states = new(30);

    /// <param name="Latency">Seconds from the frame to the moment at which its state was added.</param>
    public readonly record struct State(PhysicsState Phys, Frame Frame, float Latency);

    public int Count => m_states.Count;

    public PhysicsState Latest => m_states[-1].Phys;

    public Frame LatestFrame => m_states[-1].Frame;

    public void AddState(in PhysicsState physicsState, Frame frame, bool forceReset, SyncedTime now)
    {
        if (forceReset || m_states.Count > 0 && frame - m_states[-1].Frame > MaxInterpolationFrames)
            m_states.Clear();
        m_states.Add(new State(physicsState, frame, now - frame.Time));
    }

    /// <summary>Writes the blended state for the given moment. Angles come out continuous, not wrapped.</summary>
    public void Update(ref PhysicsState state, SyncedTime now)
    {
        if (m_states.Count > 0)
        {
            var remaining = 1f;
            var position = Vector3.Zero;
            var (heading, turret, pitch) = (0f, 0f, 0f);
            var (headings, turrets, pitches) = (new Unwrap(), new Unwrap(), new Unwrap());

            for (var i = m_states.Count - 1; i >= 0 && remaining >= Nothing; i--)
            {
                ref var k = ref m_states.At(i);
                var oldest = i == 0;
                var weight = oldest ? remaining : remaining * Math.Clamp((now - k.Phys.Time - k.Latency) / SmoothInterpolationTransition, 0, 1);
                if (oldest)
                    state = k.Phys;
                var sincePosition = now - k.Frame.Time;
                // Angles stay behind by the latency.
                var sinceAngles = sincePosition - k.Latency;
                position += weight * (k.Phys.Position + k.Phys.Velocity * sincePosition);
                heading += weight * headings.ProcessSample(k.Phys.Orientation + k.Phys.AngularVelocity * sinceAngles);
                turret += weight * turrets.ProcessSample(k.Phys.TurretOrientation + k.Phys.TurretAngularVelocity * sinceAngles);
                pitch += weight * pitches.ProcessSample(k.Phys.TurretPitch + k.Phys.TurretPitchVelocity * sinceAngles);
                remaining -= weight;
            }
            var scale = 1 / (1 - remaining);
            state.Position = position * scale;
            state.Orientation = heading * scale;
            state.TurretOrientation = turret * scale;
            state.TurretPitch = pitch * scale;
        }
        state.Time = now;
    }
}
