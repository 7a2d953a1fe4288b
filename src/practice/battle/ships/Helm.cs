using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using Zorth.Rules.Walls;

namespace Zorth.Practice;

/// <summary>
/// Moves one player's ship by the client's messages. Either the client sails it and says where it is, or it says how it steers
/// and the server sails it; in both cases the server has the last word.
/// </summary>
public sealed class Helm(Session session, ServerShip ship, SeaMap sea)
{
    /// <summary>Slopes, drift and boosts may carry a ship this much faster than it goes by itself.</summary>
    private const float FastestShare = 1.6f;

    private const float Slack = 0.4f;

    /// <summary>Distance that a ship may be ahead of what it can sail, for waves and the clocks.</summary>
    private const float FullCredit = 2.5f;

    /// <summary>Frames without a message after which the ship sails on with nobody at the helm.</summary>
    private const uint LongestSilence = 15;

    /// <summary>Units/s² at which the speed allowed to a ship falls at least after it was slowed down.</summary>
    private const float SlowsBy = 1;

    /// <summary>Frames by which a client's clock may be ahead.</summary>
    private const int FramesAhead = 15;

    /// <summary>Frames after which the client is sent the ship's position in any case, in case it stood still or lost time.</summary>
    private const int CorrectEvery = Frames.PerSecond;

    private uint m_lastFrame = ship.Frame;
    private PhysicsState m_lastState = ship.State;
    private float m_credit = FullCredit;
    private float m_allowed;
    private uint m_nextCorrection;
    private uint m_nextLatencyCheck;
    private (uint From, int Latency)? m_nextLatency;

    public ServerShip Ship { get; } = ship;

    public Session Session { get; } = session;

    /// <summary>How the ship is sailed, by the client or by the server.</summary>
    public SimulationMode.SimMode Mode { get; private set; } = SimulationMode.SimMode.HEURISTIC;

    /// <summary>Number of times that the client was sent where its ship really is.</summary>
    public int Corrections { get; private set; }

    /// <summary>Changes who sails the ship, the client or the server, and tells the client.</summary>
    public void SetMode(SimulationMode.SimMode mode)
    {
        Mode = mode;
        Session.Send(new SimulationMode { mode = mode, from_frame = Ship.Frame });
    }

    private bool IsInputDriven => Mode == SimulationMode.SimMode.INPUT_DRIVEN;

    /// <summary>Takes over the position that the client sends if the ship can have got there; else corrects the client.</summary>
    public void Receive(PhysUpdate update, uint frame)
    {
        if (IsInputDriven || Ship.IsWreck || frame <= m_lastFrame || frame > sea.Frame + FramesAhead || update.position == null)
            return;
        var state = TransportExtensions.ToPhysicsState(update, new Frame(frame, ServerShip.TimeOf(frame)));
        state.TurretOrientation = update.turret_orientation;
        state.TurretAngularVelocity = update.turret_angular_velocity;
        state.TurretPitch = update.turret_pitch;
        state.TurretPitchVelocity = update.turret_pitch_velocity;
        // On the plane, whatever the client says: only the hull rides the waves.
        state.Position.Y = state.Velocity.Y = 0;
        var seconds = (frame - m_lastFrame) / (float)Frames.PerSecond;
        var way = (state.Position - m_lastState.Position).Length();
        AddCredit(seconds);
        var isPossible = IsPossible(state, way, seconds) && !(sea.AreShipsHeld && way > 0);
        if (!isPossible)
        {
            Correct();
            return;
        }
        Ship.Set(state, frame);
        AcceptState();
    }

    /// <summary>
    /// Makes the present state the one from which the client's next position is judged. All way is paid for, by whomever it was sailed; what a
    /// silence has earned beyond it is gone.
    /// </summary>
    private void AcceptState()
    {
        m_credit = Math.Clamp(m_credit - (Ship.State.Position - m_lastState.Position).Length(), 0, FullCredit);
        (m_lastFrame, m_lastState) = (Ship.Frame, Ship.State);
    }

    private bool IsPossible(in PhysicsState state, float way, float seconds)
    {
        if (!ShipCollider.Validate(state.Position.ToPlane()) || !ShipCollider.Validate(state.Velocity.ToPlane()) || !float.IsFinite(state.Orientation))
            return false;
        var fastest = Ship.Stats.Speed * FastestShare;
        if (state.Velocity.Length() > fastest + Slack || way > fastest * seconds + Slack || way > m_credit)
            return false;
        // A thinner ship may cut a cape between two updates, but not an island.
        var from = m_lastState;
        var to = state;
        from.Velocity = to.Position - from.Position;
        from.Time = ServerShip.TimeOf(0);
        to.Time = ServerShip.TimeOf(Frames.PerSecond);
        return sea.Simulation.Collider?.CollideNavMesh(Ship.Radius * 0.5f, from, ref to) != ShipCollider.CollisionResult.COLLISION;
    }

    /// <summary>Adds the distance that the ship may sail in some seconds. A wave may carry it for a moment, but over the seconds nobody gets farther than the ship sails.</summary>
    private void AddCredit(float seconds)
    {
        m_allowed = MathF.Max(Ship.Stats.Speed, m_allowed - SlowsBy * seconds);
        var waves = sea.File.Waves.Drift.Length() * Ship.Stats.WaterVelocityFactor / Ship.Stats.AccelerationForce;
        m_credit += m_allowed * (1.05f + waves) * seconds + Ship.Boost * Ship.Row.Speed * 2;
        Ship.Boost = 0;
    }

    /// <summary>Takes over the last samples of the client's steering, newest first; the newest is that of the frame before the message's own.</summary>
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
            // The client's own word moves the ship. Without one it drifts on and comes to rest, for everybody alike.
            Drift(sea.Frame - Math.Min(sea.Frame, LongestSilence));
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

    /// <summary>Adjusts after how many frames inputs act: late enough that most have arrived by then.</summary>
    private void CheckLatency()
    {
        m_nextLatencyCheck = Ship.Frame + 60;
        var wanted = Math.Clamp((int)MathF.Ceiling(Session.Link.RTT.Roundtrip / 2 * Frames.PerSecond / 1e6f) + 2, 2, 15);
        if (Math.Abs(wanted - Ship.InputLatency) < 2 || m_nextLatency != null)
            return;
        m_nextLatency = (Ship.Frame + Frames.PerSecond, wanted);
        Session.Send(new InputLatency { object_id = Ship.Id, latency = (uint)wanted, from_frame = Ship.Frame + Frames.PerSecond });
    }

    /// <summary>Simulates the ship up to a frame with nobody at the helm.</summary>
    private void Drift(uint until)
    {
        // A push is the client's to use.
        for (AddCredit(0); Ship.Frame < until;)
            Ship.Step(sea.Simulation);
    }

    /// <summary>Sends the client where the ship is now. From an older frame it would sail the same way once more.</summary>
    public void Correct()
    {
        if (!IsInputDriven)
        {
            Drift(sea.Frame);
            AcceptState();
        }
        Ship.NeedsCorrection = false;
        m_nextCorrection = Ship.Frame + CorrectEvery;
        Corrections++;
        Session.Send(Ship.MakeCorrection(), Proto.Channel.Semantic.Physics);
    }
}
