using System.Numerics;

namespace Zorth.Rules.Motion;

/// <summary>Computes how ships move, and converts their states to and from messages. Client and server must get the same results, so the order of the operations counts.</summary>
public static class PhysUtil
{
    /// <summary>Moves a ship on by a time step: turning, thrust, waves and the slide along a wall.</summary>
    public static void IntegrateBoatMovement(ref PhysicsState current, float deltaTime, Vector3 waterSurfaceNormal, PlayerInput input, in MapStats map, in ShipStats ship, in PhysicsConstants consts)
    {
        var velocity = current.Velocity;
        var over = velocity.Length() - 1;
        var loss = over < 0 ? 0 : MathF.Min(over, 1) * 0.5f;
        var rate = input.Turning * ship.Agility * (1 - 0.7f * loss);
        current.Orientation = Maths.WrapAngle(current.Orientation + rate * deltaTime);
        current.AngularVelocity = rate;

        var forward = current.MovementVector;
        var side = new Vector3(-forward.Z, 0, forward.X);
        var along = Vector3.Dot(velocity, forward);
        float newAlong;
        if (input.Throttle != 0 && ship.Speed != 0)
        {
            var slope = Vector3.Dot(waterSurfaceNormal, forward) * consts.Gravity;
            var effect = slope < 0 ? ship.UphillEffect : ship.DownhillEffect;
            var wave = map.WaveVelocity;
            var drift = wave.magnitude * Math.Clamp(-(wave.x * forward.X + wave.y * forward.Z), 0, 1) * ship.WaterVelocityFactor;
            newAlong = along + deltaTime * (slope * effect + input.Throttle * ship.AccelerationForce - along / ship.Speed * ship.AccelerationForce + drift);
        }
        else
        {
            var force = along >= ship.Speed && ship.Speed != 0 ? along / ship.Speed * ship.AccelerationForce : ship.DecelerationForce;
            newAlong = TowardZero(along, force * deltaTime);
        }

        var slide = current.Contact is { } contact && contact.Length() > 0.00001f ? Vector3.Normalize(contact) : Vector3.Zero;
        var across = Vector3.Dot(velocity, side);
        var newAcross = 0f;
        if (across != 0)
        {
            var force = ship.DecelerationForce;
            if (current.Contact != null)
                force *= 1 - Math.Clamp(Vector3.Dot(forward, slide), 0, 1);
            newAcross = TowardZero(across, force * deltaTime) * MathF.Pow(ship.SlideFactor, deltaTime);
        }
        if (newAlong != along || newAcross != across)
            current.Velocity = forward * newAlong + side * newAcross;

        if (current.Contact is { } left)
        {
            current.Position += left + slide * (current.Velocity.Length() * deltaTime);
            current.Contact = null;
        }
        else
        {
            current.Position += current.Velocity * deltaTime;
        }
    }

    private static float TowardZero(float x, float by) => x > 0 ? MathF.Max(x - by, 0) : x < 0 ? MathF.Min(x + by, 0) : 0;

    /// <summary>The state in a message about the player's own ship; the caller sets its time.</summary>
    public static PhysicsState ToPhysicsState(ShipPhysUpdate message)
    {
        var state = Unpack(message);
        if (message.velocity is { } velocity)
            state.Velocity = Heading(velocity.direction) * velocity.magnitude;
        return state;
    }

    /// <summary>The state in a message about another ship: with its turret, and with the direction of its velocity counted from +x.</summary>
    public static PhysicsState ToRemotePhysicsState(ShipPhysUpdate message)
    {
        var state = Unpack(message);
        state.TurretOrientation = message.turret_orientation;
        state.TurretPitch = message.turret_pitch;
        if (message.velocity is { } velocity)
            state.Velocity = Heading(velocity.direction + QuarterTurn) * velocity.magnitude;
        return state;
    }

    /// <summary>Makes the message about a ship. Its owner and all others read the direction of the velocity a quarter turn apart, so they need different ones.</summary>
    public static ShipPhysUpdate Pack(in PhysicsState state, uint ship, uint frame, bool forOwner)
    {
        var speed = state.Velocity.Length();
        var direction = MathF.Atan2(state.Velocity.X, state.Velocity.Z);
        return new ShipPhysUpdate
        {
            ship = ship,
            frame = frame,
            position = state.Position.ToPlane(),
            orientation = state.Orientation,
            angular_velocity = state.AngularVelocity,
            velocity = new ShipPhysUpdate.Velocity(speed, forOwner ? direction : direction - QuarterTurn),
            turret_orientation = state.TurretOrientation,
            turret_pitch = state.TurretPitch,
        };
    }

    private const float QuarterTurn = MathF.PI / 2;

    private static PhysicsState Unpack(ShipPhysUpdate message) => new()
    {
        Position = message.position.ToWorld(0),
        Orientation = message.orientation,
        AngularVelocity = message.angular_velocity ?? 0,
    };

    private static Vector3 Heading(float radians)
    {
        var (sin, cos) = MathF.SinCos(radians);
        return new Vector3(sin, 0, cos);
    }
}
