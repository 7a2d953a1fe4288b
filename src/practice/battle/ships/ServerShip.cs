using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

/// <summary>A ship on a map: simulates its movement, and keeps its latest inputs and states.</summary>
public sealed class ServerShip
{
    private const float ToRadians = MathF.PI / 180;

    /// <summary>Frames for which inputs and states are kept.</summary>
    private const int HistoryLength = 256;

    private readonly PlayerInput[] m_inputs = new PlayerInput[HistoryLength];
    private readonly PhysicsState[] m_states = new PhysicsState[HistoryLength];
    private uint m_newestInput, m_oldestState;

    public ServerShip(uint id, uint clientId, uint team, ShipRow row, Vector3 position, float heading, uint frame)
    {
        (Id, ClientId, Team, Row) = (id, clientId, team, row);
        HitBox = new HitBox(Vector3.Zero, new Vector3(row.HalfWidth ?? 0.4f, 0.5f, row.HalfLength ?? 0.9f));
        // The tables have angles in degrees.
        Stats = new ShipStats
        {
            AccelerationForce = row.AccelerationForce,
            DecelerationForce = row.DecelerationForce,
            WaterVelocityFactor = row.WaveFactor,
            Speed = row.Speed,
            Agility = row.Agility * ToRadians,
            TurretAngularVelocity = row.TurretAngularVelocity * ToRadians,
            MaxTurretAngularVelocity = row.MaxTurretAngularVelocity * ToRadians,
            UphillEffect = row.UphillEffect,
            DownhillEffect = row.DownhillEffect,
            SlideFactor = row.SlideFactor,
        };
        Place(position, heading, frame);
    }

    public uint Id { get; }

    /// <summary>The user id of the ship's captain.</summary>
    public uint ClientId { get; }

    public uint Team { get; }

    public ShipRow Row { get; }

    public HitBox HitBox { get; }

    public float Radius => HitBox.Radius;

    public ShipStats Stats;

    /// <summary>The ship's state at the beginning of <see cref="Frame"/>.</summary>
    public PhysicsState State;

    /// <summary>The frame up to which the ship is simulated.</summary>
    public uint Frame { get; private set; }

    /// <summary>Number of frames after which an input takes effect.</summary>
    public int InputLatency { get; set; }

    /// <summary>True if a frame was simulated with an assumed input, and another one has arrived since: the client then needs the ship's real position.</summary>
    public bool NeedsCorrection { get; set; }

    /// <summary>Returns the time at which a frame begins.</summary>
    public static SyncedTime TimeOf(uint frame) => SyncedTime.FromRemoteClock((long)frame * 1_000_000 / Frames.PerSecond);

    /// <summary>Puts the ship somewhere, at rest.</summary>
    public void Place(Vector3 position, float heading, uint frame) =>
        Set(new PhysicsState { Position = position, Orientation = heading, TurretOrientation = heading }, frame);

    /// <summary>True once it has sunk. It stays where it is, and ignores its helm.</summary>
    public bool IsWreck { get; private set; }

    /// <summary>Stops the ship and makes it a wreck.</summary>
    public void Sink(uint frame)
    {
        Place(State.Position, State.Orientation, frame);
        IsWreck = true;
    }

    /// <summary>Puts the ship into a state at a frame, and forgets all earlier states.</summary>
    public void Set(PhysicsState state, uint frame)
    {
        state.Time = TimeOf(frame);
        (State, Frame, m_oldestState) = (state, frame, frame);
        m_states[frame % HistoryLength] = state;
        m_newestInput = Math.Max(m_newestInput, frame);
    }

    /// <summary>Sets the input for a frame. It also holds for later frames until another is set.</summary>
    public void Steer(uint frame, PlayerInput input)
    {
        for (var f = m_newestInput + 1; f < frame; f++)
            m_inputs[f % HistoryLength] = m_inputs[m_newestInput % HistoryLength];
        if (frame + HistoryLength <= m_newestInput)
            return;
        if (m_inputs[frame % HistoryLength] != input && frame + InputLatency < Frame)
            NeedsCorrection = true;
        m_inputs[frame % HistoryLength] = input;
        m_newestInput = Math.Max(m_newestInput, frame);
    }

    /// <summary>Returns the input that takes effect in a frame, or the newest one if that hasn't arrived.</summary>
    private PlayerInput InputFor(uint frame)
    {
        var inputFrame = (uint)Math.Max(0, frame - InputLatency);
        return m_inputs[Math.Min(inputFrame, m_newestInput) % HistoryLength];
    }

    /// <summary>Speed added along the heading in the next frame, as a share of the ship type's speed.</summary>
    public float Boost { get; set; }

    /// <summary>Simulates the ship for one frame.</summary>
    public void Step(ShipSimulation simulation)
    {
        simulation.Step(ref State, Frame, TimeOf(Frame + 1), InputFor(Frame), Stats, Radius, Boost * Row.Speed);
        Boost = 0;
        Frame++;
        m_states[Frame % HistoryLength] = State;
        if (Frame - m_oldestState >= HistoryLength)
            m_oldestState = Frame - HistoryLength + 1;
    }

    /// <summary>Returns the ship's state at a frame: the oldest that is kept for an earlier frame, an estimate for one in the future.</summary>
    public PhysicsState StateAt(uint frame) => frame <= Frame ? m_states[Math.Max(frame, m_oldestState) % HistoryLength] : State.After((frame - Frame) / (float)Frames.PerSecond);

    /// <summary>Makes the message that puts the ship on the map of clients.</summary>
    public NewBoat MakeNewBoat(uint health) => new()
    {
        object_id = Id,
        client_id = ClientId,
        boat_item = Row.ID,
        position = State.Position.ToProto(),
        direction = State.Orientation,
        health = (int)health,
        hitbox = new AABB3 { centre = HitBox.Centre.ToProto(), extent = HitBox.Extents.ToProto() },
    };

    /// <summary>Makes the message that corrects the client, with the ship's state in full precision.</summary>
    public PhysUpdate MakeCorrection() => new()
    {
        object_id = Id,
        timestamp = Frame,
        position = State.Position.ToProto(),
        orientation = State.Orientation,
        velocity = State.Velocity.ToProto(),
        angular_velocity = State.AngularVelocity,
        turret_orientation = State.TurretOrientation,
        turret_pitch = State.TurretPitch,
    };

    public ShipStatsData MakeStats(uint health) => new()
    {
        id = ClientId,
        speed = Stats.Speed,
        agility = Stats.Agility,
        hp = health,
        turret_angular_velocity = Stats.TurretAngularVelocity,
        max_turret_angular_velocity = Stats.MaxTurretAngularVelocity,
    };
}
