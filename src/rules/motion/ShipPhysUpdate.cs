using System.Buffers.Binary;

namespace Zorth.Rules.Motion;

/// <summary>
/// A ship's state packed by hand into 13 to 16 bytes: frame and ship little-endian, position in 1/256 big-endian, angles in 1/256 of a turn,
/// then a stream of bits from bit 6 of byte 12 on, the lowest first.
/// </summary>
public sealed class ShipPhysUpdate
{
    public const int ShortestLength = 13;
    public const int LongestLength = 16;

    private const float ByteAngle = Maths.Tau / 256;

    public uint ship;
    public PlaneVector position;
    public float orientation;
    public float? angular_velocity;
    public Velocity? velocity;
    public float turret_orientation;
    public float turret_pitch;
    public uint frame;

    /// <summary>Speed in units a second, direction in radians. For the player's own ship the direction is a heading; for other ships it counts from a quarter turn further.</summary>
    public readonly record struct Velocity(float magnitude, float direction);

    /// <summary>Reads a message into the fields; returns false if it is shorter than its flags say.</summary>
    public bool decode(ReadOnlySpan<byte> buf)
    {
        if (buf.Length < ShortestLength)
            return false;
        var flags = buf[12];
        var hasTurn = (flags & 16) != 0;
        var hasVelocity = (flags & 32) != 0;
        if (buf.Length < ShortestLength + (hasTurn ? 1 : 0) + (hasVelocity ? 2 : 0))
            return false;
        frame = BinaryPrimitives.ReadUInt32LittleEndian(buf);
        ship = BinaryPrimitives.ReadUInt16LittleEndian(buf[4..]);
        position = new PlaneVector(BinaryPrimitives.ReadInt16BigEndian(buf[6..]) / 256f, BinaryPrimitives.ReadInt16BigEndian(buf[8..]) / 256f);
        turret_orientation = buf[10] * ByteAngle;
        orientation = buf[11] * ByteAngle;
        turret_pitch = (flags & 15) / 15f * 0.25f * Maths.Tau;

        // Four bytes hold all the bits there can be.
        var bits = (uint)flags;
        for (var i = 13; i < Math.Min(buf.Length, LongestLength); i++)
            bits |= (uint)buf[i] << ((i - 12) * 8);
        bits >>= 6;
        angular_velocity = null;
        if (hasTurn)
        {
            var turn = ((bits & 63) + 1) / 64f * Maths.Tau * 0.2f;
            angular_velocity = (bits & 64) != 0 ? -turn : turn;
            bits >>= 7;
        }
        velocity = hasVelocity ? new Velocity((bits & 255) / 64f, (bits >> 8 & 255) * ByteAngle) : null;
        return true;
    }

    /// <summary>Writes the message and tells its length; what lies out of range is cut to it.</summary>
    public int encode(Span<byte> buf)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(buf, frame);
        BinaryPrimitives.WriteUInt16LittleEndian(buf[4..], (ushort)ship);
        BinaryPrimitives.WriteInt16BigEndian(buf[6..], Coordinate(position.x));
        BinaryPrimitives.WriteInt16BigEndian(buf[8..], Coordinate(position.y));
        buf[10] = Angle(turret_orientation);
        buf[11] = Angle(orientation);

        var bits = (uint)Math.Clamp(MathF.Round(turret_pitch * 4 / Maths.Tau * 15), 0, 15);
        var at = 6;
        var turn = (int)MathF.Round(MathF.Abs(angular_velocity ?? 0) * 64 / (Maths.Tau * 0.2f));
        if (turn > 0)
        {
            bits |= 16 | (uint)(Math.Min(turn, 64) - 1) << at | (angular_velocity < 0 ? 64u << at : 0);
            at += 7;
        }
        var speed = (uint)Math.Clamp(MathF.Round((velocity?.magnitude ?? 0) * 64), 0, 255);
        if (speed > 0)
        {
            bits |= 32 | speed << at | (uint)Angle(velocity!.Value.direction) << (at + 8);
            at += 16;
        }
        var length = 12 + (at + 7) / 8;
        for (var i = 12; i < length; i++)
            buf[i] = (byte)(bits >> ((i - 12) * 8));
        return length;
    }

    private static short Coordinate(float x) => (short)Math.Clamp(MathF.Round(x * 256), short.MinValue, short.MaxValue);

    private static byte Angle(float radians) => (byte)(int)MathF.Round(radians % Maths.Tau / ByteAngle);
}
