/*
 * Copies vectors component by component between message and game types, builds physics states from
 * updates, and writes bytes as hexadecimal text.
 */
using System.Numerics;

namespace Zorth.Rules.Net;

/// <summary>Converts between the vectors of messages and those of the game.</summary>
public static class TransportExtensions
{
    public static Vector2 ToEngine(this Proto.Vector2 v) => new(v.x, v.y);

    public static Vector3 ToEngine(this Proto.Vector3 v) => new(v.x, v.y, v.z);

    public static Quaternion ToEngine(this Proto.Quaternion q) => new(q.x, q.y, q.z, q.w);

    public static Proto.Vector2 ToProto(this Vector2 v) => new() { x = v.X, y = v.Y };

    public static Proto.Vector3 ToProto(this Vector3 v) => new() { x = v.X, y = v.Y, z = v.Z };

    /// <summary>
    /// A position or velocity missing from the update becomes zero instead of failing. The time
    /// comes from the frame passed in, not from the update.
    /// </summary>
    public static PhysicsState ToPhysicsState(this Proto.PhysUpdate update, Frame frame) => new()
    {
        Position = update.position?.ToEngine() ?? Vector3.Zero,
        Orientation = update.orientation,
        Velocity = update.velocity?.ToEngine() ?? Vector3.Zero,
        AngularVelocity = update.angular_velocity,
        Time = frame.Time,
    };

    public static string ToHexString(this byte[] bytes) => Convert.ToHexStringLower(bytes);

    /// <summary>
    /// Offset and length count bytes, not digits: for the bytes 0A FF, offset 1 and length 1 give
    /// "ff". A range outside the array throws.
    /// </summary>
    public static string ToHexString(this byte[] bytes, int offset, int length) => Convert.ToHexStringLower(bytes, offset, length);
}
