/*
 * Checks the movement of a ship over single frames, and the packed form in which ship updates
 * travel. The movement tests build a state with Sailing, pass it through Step and compare the
 * result with figures worked out by hand from s_stats. The packing tests first decode fixed bytes,
 * then send random updates through encode and decode, and allow for each value the loss that its
 * rounding can cause.
 */
using System.Numerics;
using Zorth.Rules.Motion;

namespace Zorth.Client.Tests;

public class MotionTests
{
    private const float Dt = Frame.FrameLength;

    /// <summary>
    /// Plain figures keep the sums short: a frame of throttle adds 2 * Dt to the speed, and a frame
    /// of coasting takes off 1 * Dt.
    /// </summary>
    private static readonly ShipStats s_stats = new()
    {
        AccelerationForce = 2,
        DecelerationForce = 1,
        Speed = 5,
        Agility = 1,
        SlideFactor = 1,
        UphillEffect = 0.5f,
        DownhillEffect = 0.35f,
        WaterVelocityFactor = 0.2f
    };

    /// <summary>
    /// Unless told otherwise, the water is level, nothing drifts and one frame passes.
    /// </summary>
    private static PhysicsState Step(PhysicsState state, PlayerInput input, ShipStats? stats = null, Vector3? normal = null, PlaneVector drift = default, float seconds = Dt)
    {
        PhysUtil.IntegrateBoatMovement(ref state, seconds, normal ?? Vector3.UnitY, input, new MapStats(drift), stats ?? s_stats, new PhysicsConstants());
        return state;
    }

    /// <summary>
    /// Heading 0 looks along Z and a quarter turn along X. A negative speed keeps the heading and
    /// moves her astern.
    /// </summary>
    private static PhysicsState Sailing(float speed, float heading = 0) => new() { Orientation = heading, Velocity = speed * new Vector3(MathF.Sin(heading), 0, MathF.Cos(heading)) };

    [Fact]
    public void FullAheadSettlesAtTheShipsSpeed()
    {
        var state = Step(new PhysicsState(), new PlayerInput(0, 1));
        Assert.Equal(2 * Dt, state.Velocity.Z, 6);
        // A thousand frames are enough to reach the limit of 5, which holds astern as well.
        for (var i = 0; i < 1000; i++)
            state = Step(state, new PlayerInput(0, 1));
        Assert.Equal(5, state.Velocity.Z, 3);
        Assert.Equal(-5, Enumerable.Range(0, 2000).Aggregate(state, (s, _) => Step(s, new PlayerInput(0, -1))).Velocity.Z, 3);
    }

    /// <summary>
    /// Coasting never carries her through zero: 0.01 is less than a frame takes off, so she ends at
    /// 0 and not astern. Going astern the same braking works the other way, from -2 towards 0.
    /// </summary>
    [Theory]
    [InlineData(10, 10 - 4 * Dt)] // faster than she goes herself: braked by the water
    [InlineData(2, 2 - Dt)]
    [InlineData(0.01, 0)]
    [InlineData(-2, -2 + Dt)]
    public void WithoutThrottleSheCoastsToAStop(float speed, float after) =>
        Assert.Equal(after, Step(Sailing(speed), new PlayerInput(0, 0)).Velocity.Z, 5);

    [Fact]
    public void TheHelmAnswersLessAtSpeed()
    {
        Assert.Equal(1, Step(Sailing(0.5f), new PlayerInput(1, 0)).AngularVelocity);
        Assert.Equal(0.65f, Step(Sailing(3), new PlayerInput(1, 0)).AngularVelocity, 5);
        // Starting 0.01 short of half a turn, one frame carries her across, and the heading must
        // come out near -PI instead of growing beyond PI.
        var turned = Step(Sailing(0, MathF.PI - 0.01f), new PlayerInput(1, 0));
        Assert.InRange(turned.Orientation, -MathF.PI, -3.1f);
    }

    [Fact]
    public void SlopesAndDriftPush()
    {
        var ahead = new PlayerInput(0, 1);
        var flat = Step(Sailing(1), ahead).Velocity.Z;
        // A normal leaning forward means that the water falls away ahead, so she gains speed;
        // leaning back it is a climb.
        Assert.True(Step(Sailing(1), ahead, normal: new Vector3(0, 1, 0.2f)).Velocity.Z > flat);
        Assert.True(Step(Sailing(1), ahead, normal: new Vector3(0, 1, -0.2f)).Velocity.Z < flat);
        // The drift acts against its sign: -2 along her course adds 2 * Dt times the
        // WaterVelocityFactor of 0.2. A drift of +2 leaves her speed exactly as on still water.
        Assert.Equal(flat + Dt * 2 * 0.2f, Step(Sailing(1), ahead, drift: new(0, -2)).Velocity.Z, 5);
        Assert.Equal(flat, Step(Sailing(1), ahead, drift: new(0, 2)).Velocity.Z);
    }

    [Fact]
    public void SidewaysSpeedSlidesOut()
    {
        var stats = s_stats with { DecelerationForce = 0, SlideFactor = 0.5f };
        // She moves along X while her hull points along Z, so the whole speed is sideways. With
        // DecelerationForce at 0 the slide alone can reduce it, from 2 to 1 in thirty frames.
        var state = Sailing(2, MathF.PI / 2) with { Orientation = 0 };
        for (var i = 0; i < 30; i++)
            state = Step(state, default, stats);
        Assert.Equal(1, state.Velocity.X, 4);
    }

    [Fact]
    public void ASlideLeftByAWallIsUsedUp()
    {
        // The contact is added to the position once and then cleared. It also gives the direction
        // for this frame: the velocity points along Z, but the way is made along X.
        var state = Step(Sailing(3) with { Contact = new Vector3(0.1f, 0, 0) }, default);
        Assert.Null(state.Contact);
        Assert.Equal(0.1f + state.Velocity.Length() * Dt, state.Position.X, 5);
        Assert.Equal(0, state.Position.Z);
    }

    [Fact]
    public void PackedUpdatesDecode()
    {
        byte[] bytes = [1, 2, 0, 0, 0x34, 0x12, 0x06, 0x40, 0xFF, 0x00, 64, 128, 0x0F];
        var update = new ShipPhysUpdate();
        Assert.True(update.decode(bytes));
        // Frame and ship have their low byte first: 1, 2, 0, 0 is 1 + 2 * 256 = 513.
        Assert.Equal((513u, 0x1234u), (update.frame, update.ship));
        // Coordinates have the high byte first and count in 1/256: 0x06, 0x40 is 6 + 64/256, and
        // 0xFF, 0x00 is -1 as a signed number.
        Assert.Equal(new PlaneVector(6.25f, -1), update.position);
        Assert.Equal((MathF.PI, MathF.PI / 2, MathF.PI / 2), (update.orientation, update.turret_orientation, update.turret_pitch));
        // Bits 4 and 5 of byte 12 tell whether turning and speed follow; 0x0F has neither, so both
        // stay null.
        Assert.True(update is { angular_velocity: null, velocity: null });

        Assert.True(update.decode([.. bytes[..12], 0x50, 0x10]));
        Assert.Equal(-2 / 64f * 0.4f * MathF.PI, update.angular_velocity!.Value, 6);

        // Speed and direction begin at bit 6 of byte 12.
        Assert.True(update.decode([.. bytes[..12], 0x20, 64 >> 2, 64 >> 2]));
        Assert.Equal(new ShipPhysUpdate.Velocity(1, MathF.PI / 2), update.velocity);
        Assert.Equal(1, PhysUtil.ToPhysicsState(update).Velocity.X, 5);

        // Bytes that end too early give false: first the flag byte is missing, then the turning
        // that bit 4 announces, then room for both values.
        Assert.False(update.decode(bytes.AsSpan(0, 12)));
        Assert.False(update.decode([.. bytes[..12], 0x10]));
        Assert.False(update.decode([.. bytes[..12], 0x30, 0, 0]));
    }

    [Fact]
    public void PackedUpdatesComeBackAsTheyWent()
    {
        var random = new Random(3);
        // The buffer is used again for each update, so decode gets just the length that encode
        // returned and no leftovers.
        var buffer = new byte[ShipPhysUpdate.LongestLength];
        for (var i = 0; i < 2000; i++)
        {
            var sent = new ShipPhysUpdate
            {
                frame = (uint)random.Next(),
                ship = (uint)random.Next(65536),
                position = new(random.NextSingle() * 255 - 127, random.NextSingle() * 255 - 127),
                orientation = random.NextSingle() * 12 - 6,
                turret_orientation = random.NextSingle() * 12 - 6,
                turret_pitch = random.NextSingle() * MathF.PI / 2,
                angular_velocity = i % 2 == 0 ? null : random.NextSingle() * 2.4f - 1.2f,
                velocity = i % 3 == 0 ? null : new(random.NextSingle() * 3.9f + 0.02f, random.NextSingle() * 6),
            };
            var length = sent.encode(buffer);
            var got = new ShipPhysUpdate();
            Assert.True(got.decode(buffer.AsSpan(0, length)));
            Assert.Equal((sent.frame, sent.ship), (got.frame, got.ship));
            // The limits are half a step plus a little. A coordinate is off by at most 1/512,
            // which makes 0.0028 across both axes; an angle by PI/256 = 0.0123; the pitch by a
            // thirtieth of PI/2 = 0.0524; the speed by 1/128 = 0.0078.
            Assert.InRange((sent.position - got.position).magnitude, 0, 0.003f);
            // Sent angles run from -6 to 6, so they are compared the short way round and not by
            // plain subtraction.
            Assert.InRange(MathF.Abs(Maths.DeltaAngle(sent.orientation, got.orientation)), 0, 0.0124f);
            Assert.InRange(MathF.Abs(Maths.DeltaAngle(sent.turret_orientation, got.turret_orientation)), 0, 0.0124f);
            Assert.InRange(MathF.Abs(sent.turret_pitch - got.turret_pitch), 0, 0.053f);
            Assert.InRange(MathF.Abs((sent.angular_velocity ?? 0) - (got.angular_velocity ?? 0)), 0, 0.0101f);
            Assert.InRange(MathF.Abs((sent.velocity?.magnitude ?? 0) - (got.velocity?.magnitude ?? 0)), 0, 0.0079f);
            if (sent.velocity is { } velocity)
                Assert.InRange(MathF.Abs(Maths.DeltaAngle(velocity.direction, got.velocity!.Value.direction)), 0, 0.0124f);
        }
    }
}
