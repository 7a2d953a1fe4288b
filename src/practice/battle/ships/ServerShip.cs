using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

/// <summary>A ship as the server has it.</summary>
public sealed class ServerShip
{
    private const float ToRadians = MathF.PI / 180;

    /// <summary>Inputs and states are kept for this many frames.</summary>
    private const int Memory = 256;

    private readonly PlayerInput[] m_inputs = new PlayerInput[Memory];
    private readonly PhysicsState[] m_states = new PhysicsState[Memory];
    private uint m_newestInput, m_oldestState;

    public ServerShip(uint id, uint clientId, uint team, ShipRow row, Vector3 position, float heading, uint frame)
    {
        (Id, ClientId, Team, Row) = (id, clientId, team, row);
        HitBox = new HitBox(Vector3.Zero, new Vector3(row.HalfWidth ?? 0.4f, 0.5f, row.HalfLength ?? 0.9f));
        // The tables hold degrees, as the screens print them.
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

    public uint ClientId { get; }

    public uint Team { get; }

    public ShipRow Row { get; }

    public HitBox HitBox { get; }

    public float Radius => HitBox.Radius;

    public ShipStats Stats;

    /// <summary>As it is at the beginning of <see cref="Frame"/>.</summary>
    public PhysicsState State;

    public uint Frame { get; private set; }

    /// <summary>Frames between an input's own and that in which it acts.</summary>
    public int InputLatency { get; set; }

    /// <summary>A frame was simulated with a guess that has proved wrong since: the owner must be told where the ship is.</summary>
    public bool GuessedWrong { get; set; }

    public static SyncedTime TimeOf(uint frame) => SyncedTime.FromRemoteClock((long)frame * 1_000_000 / Frames.PerSecond);

    /// <summary>Puts the ship somewhere, at rest.</summary>
    public void Place(Vector3 position, float heading, uint frame) =>
        Set(new PhysicsState { Position = position, Orientation = heading, TurretOrientation = heading }, frame);

    /// <summary>It lies where it sank, and nobody steers it any more.</summary>
    public bool IsWreck { get; private set; }

    public void Sink(uint frame)
    {
        Place(State.Position, State.Orientation, frame);
        IsWreck = true;
    }

    /// <summary>Takes a state as the ship's own from a frame on.</summary>
    public void Set(PhysicsState state, uint frame)
    {
        state.Time = TimeOf(frame);
        (State, Frame, m_oldestState) = (state, frame, frame);
        m_states[frame % Memory] = state;
        m_newestInput = Math.Max(m_newestInput, frame);
    }

    /// <summary>The helm for a frame and, until another comes, for all after it.</summary>
    public void Steer(uint frame, PlayerInput input)
    {
        for (var f = m_newestInput + 1; f < frame; f++)
            m_inputs[f % Memory] = m_inputs[m_newestInput % Memory];
        if (frame + Memory <= m_newestInput)
            return;
        if (m_inputs[frame % Memory] != input && frame + InputLatency < Frame)
            GuessedWrong = true;
        m_inputs[frame % Memory] = input;
        m_newestInput = Math.Max(m_newestInput, frame);
    }

    private PlayerInput InputFor(uint frame)
    {
        var wanted = (uint)Math.Max(0, frame - InputLatency);
        return m_inputs[Math.Min(wanted, m_newestInput) % Memory];
    }

    /// <summary>A push along the heading in the next frame, in shares of the type's speed.</summary>
    public float Boost { get; set; }

    /// <summary>Sails the ship through one frame.</summary>
    public void Step(ShipSimulation simulation)
    {
        simulation.Step(ref State, Frame, TimeOf(Frame + 1), InputFor(Frame), Stats, Radius, Boost * Row.Speed);
        Boost = 0;
        Frame++;
        m_states[Frame % Memory] = State;
        if (Frame - m_oldestState >= Memory)
            m_oldestState = Frame - Memory + 1;
    }

    /// <summary>Where the ship was at a frame; before its memory, the oldest that it knows.</summary>
    public PhysicsState StateAt(uint frame) => frame <= Frame ? m_states[Math.Max(frame, m_oldestState) % Memory] : State.After((frame - Frame) / (float)Frames.PerSecond);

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

    /// <summary>The whole state in full floats, for the owner.</summary>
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
