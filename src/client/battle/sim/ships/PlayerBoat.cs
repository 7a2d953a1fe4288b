using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using Physics = Zorth.Proto.Channel.Semantic;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;

namespace Zorth.Client.Battle.Sim;

/// <summary>
/// The ship of this client's player. It reacts to steering at once: each simulation frame is computed here and sent to the server.
/// If the server corrects a state, the frames since then are simulated again.
/// </summary>
public sealed partial class PlayerBoat : Boat
{
    private const int WindowSize = 30;

    /// <summary>If the client has been stopped for more frames than this, the older ones are skipped.</summary>
    private const int MaxFramesBehind = 900;

    /// <summary>A correction for an earlier frame than this is ignored, since the input of that time isn't stored any more.</summary>
    private const int MaxReplayFrames = 3000;

    private const float PhysUpdateFrequency = 0.2f;
    private const float PhysAngleTolerance = 0.01f;
    private const float PhysSpeedTolerance = 0.01f;
    private const float PhysTurretTolerance = 0.05f;

    /// <summary>The most seconds by which the shown state may be ahead of the simulated one. Beyond that it is reset to <see cref="ShownLead"/>.</summary>
    private const float MaxShownLead = 1 / 15f;
    private const float ShownLead = 0.04f;

    private readonly CircularBuffer<PlayerInput> m_inputHistory = new(1024);
    private readonly DeltaWindow<float> m_throttleWindow = new(WindowSize, 0);
    private readonly DeltaWindow<float> m_turningWindow = new(WindowSize, 0);
    private readonly PhysUpdate m_msg = new() { position = new Proto.Vector3() };
    private readonly Proto.Vector3 m_msgVelocity = new();

    private Frame m_inputHistoryLatestFrame;
    private (Frame From, int Latency)? m_nextLatency;
    private float m_turning, m_throttle;
    private float m_turretOrientation, m_turretAngularVelocity, m_turretPitch, m_turretPitchVelocity;
    private PhysicsState m_current, m_extrapolated, m_lastSent;
    private Frame m_lastSendFrame, m_lastUpdateFrame, m_lastInputChangeFrame;

    /// <summary>The frame of the server's last correction.</summary>
    private Frame m_lastCorrectionFrame;
    private float m_accumServer, m_accumRendered;
    private ShipSimulation? m_simulation;

    public override PhysicsState Canonical => m_current;

    public override PhysicsState Predicted => m_extrapolated;

    /// <summary>Whether the server simulates the ship itself and so needs the player's input instead of the ship's position.</summary>
    public bool InputDriven { get; set; }

    /// <summary>The number of frames after which the server applies input. The client applies it with the same delay.</summary>
    public int InputLatency { get; private set; }

    /// <summary>Set if something else moves the ship, such as a cutscene.</summary>
    public bool DisablePositionUpdate { get; set; }

    public ShipStats Stats => new()
    {
        AccelerationForce = ShipRow.AccelerationForce,
        DecelerationForce = ShipRow.DecelerationForce,
        WaterVelocityFactor = ShipRow.WaveFactor,
        Speed = Player.Speed,
        Agility = Player.Agility,
        TurretAngularVelocity = Player.TurretAngularVelocity,
        MaxTurretAngularVelocity = Player.MaxTurretAngulerVelocity,
        UphillEffect = ShipRow.UphillEffect,
        DownhillEffect = ShipRow.DownhillEffect,
        SlideFactor = ShipRow.SlideFactor,
    };

    private static Frame Now => BattleClock.Frame;

    /// <summary>The simulation with the current sea and coasts. It is created again if they change, since the sea may appear after the ship.</summary>
    private ShipSimulation Simulation
    {
        get
        {
            var (waves, collider) = (SubdivisionWater.Instance?.Field, InstanceController.Instance?.ShipCollider);
            if (m_simulation == null || m_simulation.Waves != waves || m_simulation.Collider != collider)
                m_simulation = new ShipSimulation(waves, collider, PlayedMap.WaveSpeed);
            return m_simulation;
        }
    }

    protected override void OnEnable()
    {
        // The camera is always near the player's ship.
        EnableLODForcing(0);
        base.OnEnable();
        var forward = Transform.Forward;
        m_current = new PhysicsState { Position = Transform.Position, Orientation = MathF.Atan2(forward.X, forward.Z), Time = m_lastUpdateFrame.Time };
        m_lastSent = m_extrapolated = m_current;
        m_lastInputChangeFrame = Now;
        m_turretOrientation = m_current.Orientation;
        m_turretPitch = 0;
        StartAutoPilot();
    }

    protected override void OnDisable() => EndAutoPilot();

    /// <summary>Sets the frame at which the simulation starts. Called once, before the ship is activated.</summary>
    public void SetInitialFrame(Frame frame)
    {
        m_lastUpdateFrame = m_lastInputChangeFrame = frame;
        m_accumServer = m_accumRendered = 0;
    }

    public void SetThrottle(float throttle, bool disturbAutoPilot)
    {
        m_throttle = Maths.ClampNaNSafe(throttle, -1, 1);
        if (disturbAutoPilot)
            AutoPilot?.DisturbAutoPilot();
    }

    public void SetTurning(float direction, bool disturbAutoPilot)
    {
        m_turning = Maths.ClampNaNSafe(direction, -1, 1);
        if (disturbAutoPilot)
            AutoPilot?.DisturbAutoPilot();
    }

    public float GetThrottle() => m_throttle;

    public float GetTurning() => m_turning;

    public void SetTurretOrientation(float orientation, float pitch)
    {
        if (Differs(orientation, m_lastSent.TurretOrientation) || Differs(pitch, m_lastSent.TurretPitch))
            m_lastInputChangeFrame = Before(31);
        m_turretOrientation = orientation;
        m_turretPitch = pitch;
    }

    public void SetTurretVelocity(float angularVelocity, float pitchVelocity)
    {
        // With 29 frames the change is sent exactly once, if the ship is updated later in this frame.
        if (Differs(angularVelocity, m_lastSent.TurretAngularVelocity) || Differs(pitchVelocity, m_lastSent.TurretPitchVelocity))
            m_lastInputChangeFrame = Before(29);
        m_turretAngularVelocity = angularVelocity;
        m_turretPitchVelocity = pitchVelocity;
    }

    private static bool Differs(float a, float b) => MathF.Abs(a - b) > PhysTurretTolerance;

    private static Frame Before(int frames) => Now is { Id: >= 32 } now ? now - frames : default;

    public void SetInputLatency(int latency, uint fromFrame)
    {
        var from = RealtimeConnection.Instance?.MakeFrame(fromFrame) ?? default;
        if (from > Now)
            m_nextLatency = (from, latency);
        else
            InputLatency = latency;
    }

    /// <summary>The player's current input. It doesn't change while a change of latency is pending.</summary>
    private PlayerInput InputState =>
        PlayedMap.IsCountdown ? default
        : m_nextLatency == null ? new PlayerInput(m_turning, m_throttle) : m_inputHistory.Count > 0 ? m_inputHistory[-1] : default;

    private PlayerInput InputForFrame(uint frame)
    {
        if (m_inputHistory.Count == 0)
            return InputState;
        var recorded = InputLatency < frame ? frame - (uint)InputLatency : 0;
        var back = (int)(m_inputHistoryLatestFrame.Id - recorded);
        return back < 0 ? InputState : m_inputHistory[Math.Max(m_inputHistory.Count - 1 - back, 0)];
    }

    protected override void UpdateImpl()
    {
        var now = Now;
        if (m_nextLatency is { } next && next.From <= now)
        {
            InputLatency = next.Latency;
            m_nextLatency = null;
        }
        if (now > m_lastUpdateFrame)
        {
            m_accumServer += Frame.FramesToSeconds(now - m_lastUpdateFrame);
            UpdatePhysics(now);
            if (InputDriven)
                SendInputUpdate(now);
            else
                SendPhysicsUpdate(false);
        }
        m_accumRendered += GameTime.Delta;
        UpdateTentativePhysicsState();
    }

    private void UpdatePhysics(Frame now)
    {
        // Not their difference, which is negative when a clock has been put right by more than two years.
        if (m_lastUpdateFrame + MaxFramesBehind < now)
            m_lastUpdateFrame = now - MaxFramesBehind;
        AutoPilot?.Update();
        var input = InputState;
        var stats = Stats;
        for (var frame = m_lastUpdateFrame; frame < now; frame += 1)
        {
            m_inputHistory.Add(InputState);
            m_inputHistoryLatestFrame = frame;
            // After a pause the server's correction may be newer than the last frame simulated here.
            if (now - frame < WindowSize && frame >= m_lastCorrectionFrame)
                Step(frame, stats);
            if (m_throttleWindow.Latest != m_throttle || m_turningWindow.Latest != m_turning)
                m_lastInputChangeFrame = frame;
            m_throttleWindow.Push(input.Throttle);
            m_turningWindow.Push(input.Turning);
        }
        m_current.TurretOrientation = m_turretOrientation;
        m_current.TurretAngularVelocity = m_turretAngularVelocity;
        m_current.TurretPitch = m_turretPitch;
        m_current.TurretPitchVelocity = m_turretPitchVelocity;
        m_lastUpdateFrame = now;
    }

    private void Step(Frame frame, in ShipStats stats)
    {
        var boost = PredictedImpulseForFrame(frame)?.Strength * ShipRow.Speed ?? 0;
        Simulation.Step(ref m_current, frame.Id, (frame + 1).Time, InputForFrame(frame.Id), stats, Radius, boost);
    }

    private void SendInputUpdate(Frame now)
    {
        if (now - m_lastInputChangeFrame > 29)
            return;
        var message = new InputUpdate
        {
            turret_orientation = m_current.TurretOrientation,
            turret_pitch = m_current.TurretPitch,
        };
        message.throttle.AddRange(m_throttleWindow.Data);
        message.turning.AddRange(m_turningWindow.Data);
        if (m_throttleWindow.Offset != 0)
            message.throttle_offset = m_throttleWindow.Offset;
        if (m_turningWindow.Offset != 0)
            message.turning_offset = m_turningWindow.Offset;
        if (m_current.TurretAngularVelocity != 0)
            message.turret_angular_velocity = m_current.TurretAngularVelocity;
        if (m_current.TurretPitchVelocity != 0)
            message.turret_pitch_velocity = m_current.TurretPitchVelocity;
        m_lastSent.TurretOrientation = m_current.TurretOrientation;
        m_lastSent.TurretAngularVelocity = m_current.TurretAngularVelocity;
        m_lastSent.TurretPitch = m_current.TurretPitch;
        m_lastSent.TurretPitchVelocity = m_current.TurretPitchVelocity;
        RealtimeConnection.Send(message, Physics.Physics);
    }

    private bool ShouldSendPhysicsUpdate =>
        m_lastSendFrame != Now && !PlayedMap.IsHub
        && (SyncedTime.FrameFixedNow - m_lastSent.Time >= PhysUpdateFrequency
            || MathF.Abs(m_current.Orientation - m_lastSent.Orientation) > PhysAngleTolerance
            || (m_current.Velocity - m_lastSent.Velocity).Length() > PhysSpeedTolerance
            || Differs(m_current.TurretOrientation, m_lastSent.TurretOrientation)
            || Differs(m_current.TurretAngularVelocity, m_lastSent.TurretAngularVelocity)
            || Differs(m_current.TurretPitch, m_lastSent.TurretPitch)
            || Differs(m_current.TurretPitchVelocity, m_lastSent.TurretPitchVelocity));

    /// <summary>Sends the ship's state to the server if it has changed enough.</summary>
    /// <param name="force">Whether to send it in any case.</param>
    public void SendPhysicsUpdate(bool force)
    {
        if (!force && !ShouldSendPhysicsUpdate)
            return;
        m_lastSendFrame = Now;
        m_lastSent = m_current;
        var position = m_msg.position!;
        (position.x, position.y, position.z) = (m_lastSent.Position.X, m_lastSent.Position.Y, m_lastSent.Position.Z);
        m_msg.orientation = m_lastSent.Orientation;
        (m_msgVelocity.x, m_msgVelocity.y, m_msgVelocity.z) = (m_lastSent.Velocity.X, m_lastSent.Velocity.Y, m_lastSent.Velocity.Z);
        m_msg.velocity = m_lastSent.Velocity.Length() > 0 ? m_msgVelocity : null;
        m_msg.angular_velocity = m_lastSent.AngularVelocity;
        m_msg.angular_velocitySpecified = m_lastSent.AngularVelocity != 0;
        m_msg.turret_angular_velocity = m_lastSent.TurretAngularVelocity;
        m_msg.turret_angular_velocitySpecified = m_lastSent.TurretAngularVelocity != 0;
        m_msg.turret_pitch_velocity = m_lastSent.TurretPitchVelocity;
        m_msg.turret_pitch_velocitySpecified = m_lastSent.TurretPitchVelocity != 0;
        m_msg.turret_orientation = m_lastSent.TurretOrientation;
        m_msg.turret_pitch = m_lastSent.TurretPitch;
        RealtimeConnection.Send(m_msg, Physics.Physics);
    }

    /// <summary>Applies the server's correction of an earlier state, and simulates the frames since then again.</summary>
    public void OverridePhysicsState(PhysUpdate update)
    {
        // Without a frame it isn't known to which moment the state belongs.
        if (!update.timestampSpecified || RealtimeConnection.Instance is not { } connection)
            return;
        var frame = connection.MakeFrame(update.timestamp);
        Replay(update.ToPhysicsState(frame), frame);
    }

    public void OverridePhysicsState(ShipPhysUpdate update, Frame frame) => Replay(PhysUtil.ToPhysicsState(update), frame);

    private void Replay(PhysicsState state, Frame frame)
    {
        if (Dead || m_lastUpdateFrame - frame > MaxReplayFrames)
            return;
        m_current = state;
        m_current.Time = frame.Time;
        m_lastCorrectionFrame = frame;
        var stats = Stats;
        for (; frame < m_lastUpdateFrame; frame += 1)
            Step(frame, stats);
    }

    private void UpdateTentativePhysicsState()
    {
        m_extrapolated = m_current;
        if (m_accumServer > m_accumRendered || m_accumRendered > m_accumServer + MaxShownLead)
            m_accumRendered = m_accumServer + ShownLead;
        var seconds = m_accumRendered - m_accumServer;
        var simulation = Simulation;
        simulation.Integrate(ref m_extrapolated, seconds, ShipSimulation.WaveTime(m_lastUpdateFrame.Id), m_lastUpdateFrame.Time + seconds, InputState, Stats);
        if (seconds > 1 / 120f)
            simulation.Collider?.CollideNavMesh(Radius, m_current, ref m_extrapolated);
        if (m_extrapolated.Contact is { } contact)
        {
            m_extrapolated.Position += contact;
            m_extrapolated.Contact = null;
        }
        m_extrapolated.TurretOrientation = m_turretOrientation;
        m_extrapolated.TurretAngularVelocity = m_turretAngularVelocity;
        m_extrapolated.TurretPitch = m_turretPitch;
        m_extrapolated.TurretPitchVelocity = m_turretPitchVelocity;
        if (DisablePositionUpdate)
            return;
        Transform.Position = m_extrapolated.Position;
        Transform.Rotation = m_extrapolated.Rotation;
    }

    protected override void ComeToRest(in PhysicsState place)
    {
        base.ComeToRest(place);
        m_current = m_extrapolated = place;
    }

    public override void Kill(bool showExplosionEffect, System.Numerics.Vector3 position, float orientation)
    {
        base.Kill(showExplosionEffect, position, orientation);
        Enabled = false;
    }
}
