using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using Zorth.Rules.Walls;

namespace Zorth.Practice;

/// <summary>
/// Moves one player's ship by the client's messages. Depending on the mode the client simulates the ship and sends its position, which is
/// checked here, or it sends only its input and the ship is simulated here. Either way the client is corrected where it differs.
/// </summary>
public sealed class Helm(Session session, ServerShip ship, SeaMap sea)
{
    /// <summary>Highest possible speed as a factor on the ship's own: waves, drift and boosts may carry it.</summary>
    private const float MaxSpeedFactor = 1.6f;

    /// <summary>Distance, or speed, by which the client may exceed a limit, for rounding errors.</summary>
    private const float Tolerance = 0.4f;

    /// <summary>Highest value of <see cref="m_credit"/>: how far a ship may get ahead of its usual speed, for waves and differing clocks.</summary>
    private const float MaxCredit = 2.5f;

    /// <summary>Frames without a message after which the ship is simulated here, without input.</summary>
    private const uint MaxSilence = 15;

    /// <summary>Units/s² at which the allowed speed falls after the ship's own speed has: a ship needs time to slow down.</summary>
    private const float AllowedDeceleration = 1;

    /// <summary>Frames by which a client's clock may be ahead.</summary>
    private const int FramesAhead = 15;

    /// <summary>Frames after which a client that sends only input gets the ship's position in any case: it may have lost time unnoticed.</summary>
    private const int FramesPerCorrection = Frames.PerSecond;

    // The state from which the client's next position is judged, and its frame.
    private uint m_lastFrame = ship.Frame;
    private PhysicsState m_lastState = ship.State;

    /// <summary>Distance that the client may sail at once. It grows with time and shrinks with the distance sailed.</summary>
    private float m_credit = MaxCredit;

    /// <summary>Speed at which <see cref="m_credit"/> grows.</summary>
    private float m_allowedSpeed;
    private uint m_nextCorrection;
    private uint m_nextLatencyCheck;

    /// <summary>The next input latency, and the frame from which it holds.</summary>
    private (uint From, int Latency)? m_nextLatency;

    public ServerShip Ship { get; } = ship;

    public Session Session { get; } = session;

    /// <summary>Whether the client simulates the ship (HEURISTIC) or the server does (INPUT_DRIVEN).</summary>
    public SimulationMode.SimMode Mode { get; private set; } = SimulationMode.SimMode.HEURISTIC;

    /// <summary>Number of times that the client's position was corrected.</summary>
    public int Corrections { get; private set; }

    /// <summary>Changes the mode, and informs the client.</summary>
    public void SetMode(SimulationMode.SimMode mode)
    {
        Mode = mode;
        Session.Send(new SimulationMode { mode = mode, from_frame = Ship.Frame });
    }

    private bool IsInputDriven => Mode == SimulationMode.SimMode.INPUT_DRIVEN;

    /// <summary>Takes over the position that the client sends if the ship can have reached it; else corrects the client.</summary>
    public void Receive(PhysUpdate update, uint frame)
    {
        if (IsInputDriven || Ship.IsWreck || frame <= m_lastFrame || frame > sea.Frame + FramesAhead || update.position == null)
            return;
        var state = TransportExtensions.ToPhysicsState(update, new Frame(frame, ServerShip.TimeOf(frame)));
        state.TurretOrientation = update.turret_orientation;
        state.TurretAngularVelocity = update.turret_angular_velocity;
        state.TurretPitch = update.turret_pitch;
        state.TurretPitchVelocity = update.turret_pitch_velocity;
        // Ships move on a plane, whatever the client sends: waves lift only the model.
        state.Position.Y = state.Velocity.Y = 0;
        var seconds = (frame - m_lastFrame) / (float)Frames.PerSecond;
        var distance = (state.Position - m_lastState.Position).Length();
        AddCredit(seconds);
        var isPossible = IsPossible(state, distance, seconds) && !(sea.AreShipsHeld && distance > 0);
        if (!isPossible)
        {
            Correct();
            return;
        }
        Ship.Set(state, frame);
        AcceptState();
    }

    /// <summary>
    /// Makes the present state the one from which the client's next position is judged. The distance sailed since the last one is taken from the
    /// credit, whether client or server simulated it, and the rest is cut to its limit, so that silence doesn't add up.
    /// </summary>
    private void AcceptState()
    {
        m_credit = Math.Clamp(m_credit - (Ship.State.Position - m_lastState.Position).Length(), 0, MaxCredit);
        (m_lastFrame, m_lastState) = (Ship.Frame, Ship.State);
    }

    /// <summary>Whether the ship can have reached this state since the last one.</summary>
    private bool IsPossible(in PhysicsState state, float distance, float seconds)
    {
        if (!ShipCollider.Validate(state.Position.ToPlane()) || !ShipCollider.Validate(state.Velocity.ToPlane()) || !float.IsFinite(state.Orientation))
            return false;
        var maxSpeed = Ship.Stats.Speed * MaxSpeedFactor;
        if (state.Velocity.Length() > maxSpeed + Tolerance || distance > maxSpeed * seconds + Tolerance || distance > m_credit)
            return false;
        // With half the ship's radius: between two messages it may cut a corner, but not cross an island.
        var from = m_lastState;
        var to = state;
        from.Velocity = to.Position - from.Position;
        from.Time = ServerShip.TimeOf(0);
        to.Time = ServerShip.TimeOf(Frames.PerSecond);
        return sea.Simulation.Collider?.CollideNavMesh(Ship.Radius * 0.5f, from, ref to) != ShipCollider.CollisionResult.COLLISION;
    }

    /// <summary>Adds the distance that the ship can sail in this time to the credit. So a wave may carry it for a moment, but over time nobody gets farther than the ship can sail.</summary>
    private void AddCredit(float seconds)
    {
        m_allowedSpeed = MathF.Max(Ship.Stats.Speed, m_allowedSpeed - AllowedDeceleration * seconds);
        var waves = sea.File.Waves.Drift.Length() * Ship.Stats.WaterVelocityFactor / Ship.Stats.AccelerationForce;
        m_credit += m_allowedSpeed * (1.05f + waves) * seconds + Ship.Boost * Ship.Row.Speed * 2;
        Ship.Boost = 0;
    }

    /// <summary>Takes over the client's input of the last frames. It comes newest first; the newest belongs to the frame before the message's own.</summary>
    public void Receive(InputUpdate update, uint frame)
    {
        if (!IsInputDriven || frame == 0 || frame > sea.Frame + FramesAhead)
            return;
        Span<float> throttle = stackalloc float[30], turning = stackalloc float[30];
        if (!ExpandSamples(update.throttle, update.throttle_offset, throttle) || !ExpandSamples(update.turning, update.turning_offset, turning))
            return;
        for (var back = Math.Min(29, (int)frame - 1); back >= 0; back--)
            Ship.Steer(frame - 1 - (uint)back, new PlayerInput(Maths.ClampNaNSafe(turning[back], -1, 1), Maths.ClampNaNSafe(throttle[back], -1, 1)));
        Ship.State.TurretOrientation = update.turret_orientation;
        Ship.State.TurretAngularVelocity = update.turret_angular_velocity;
        Ship.State.TurretPitch = update.turret_pitch;
        Ship.State.TurretPitchVelocity = update.turret_pitch_velocity;
    }

    /// <summary>Fills a window with the samples, and repeats the outer ones where it is longer. Returns false for an invalid message.</summary>
    /// <param name="offset">Index in the window of the first sample.</param>
    private static bool ExpandSamples(List<float> samples, int offset, Span<float> window)
    {
        if (samples.Count is 0 or > 30 || offset is < 0 or >= 30)
            return false;
        for (var i = 0; i < window.Length; i++)
            window[i] = samples[Math.Clamp(i - offset, 0, samples.Count - 1)];
        return true;
    }

    /// <summary>Moves the ship by one frame.</summary>
    public void Step()
    {
        if (!IsInputDriven)
        {
            // The client's messages move the ship. If none come, it drifts on and comes to rest, which everybody sees.
            SimulateWithoutInput(sea.Frame - Math.Min(sea.Frame, MaxSilence));
            if (sea.AreShipsHeld)
                AcceptState();
            return;
        }
        if (Ship.Frame >= m_nextLatencyCheck)
            CheckLatency();
        if (m_nextLatency is { } next && Ship.Frame + 1 >= next.From)
        {
            Ship.InputLatency = next.Latency;
            m_nextLatency = null;
        }
        Ship.Step(sea.Simulation);
        if ((Ship.NeedsCorrection || Ship.Frame >= m_nextCorrection) && Ship.State.Contact == null)
            Correct();
    }

    /// <summary>Adjusts the number of frames after which inputs take effect, so that most have arrived by then.</summary>
    private void CheckLatency()
    {
        m_nextLatencyCheck = Ship.Frame + 60;
        var wanted = Math.Clamp((int)MathF.Ceiling(Session.Link.RTT.Roundtrip / 2 * Frames.PerSecond / 1e6f) + 2, 2, 15);
        if (Math.Abs(wanted - Ship.InputLatency) < 2 || m_nextLatency != null)
            return;
        m_nextLatency = (Ship.Frame + Frames.PerSecond, wanted);
        Session.Send(new InputLatency { object_id = Ship.Id, latency = (uint)wanted, from_frame = Ship.Frame + Frames.PerSecond });
    }

    /// <summary>Simulates the ship up to a frame without input from the client.</summary>
    private void SimulateWithoutInput(uint until)
    {
        // Turns a boost into credit, since the client is to sail that distance.
        AddCredit(0);
        while (Ship.Frame < until)
            Ship.Step(sea.Simulation);
    }

    /// <summary>Sends the client the ship's position in the present frame. With that of an older frame it would sail the same distance once more.</summary>
    public void Correct()
    {
        if (!IsInputDriven)
        {
            SimulateWithoutInput(sea.Frame);
            AcceptState();
        }
        Ship.NeedsCorrection = false;
        m_nextCorrection = Ship.Frame + FramesPerCorrection;
        Corrections++;
        Session.Send(Ship.MakeCorrection(), Proto.Channel.Semantic.Physics);
    }
}
