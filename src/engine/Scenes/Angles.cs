using System.Numerics;

namespace Zorth.Engine;

/// <summary>Converts rotations between degrees (pitch, yaw, roll) and quaternions.</summary>
public static class Angles
{
    private const float ToRadians = MathF.PI / 180;

    public static Quaternion ToQuaternion(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * ToRadians, degrees.X * ToRadians, degrees.Z * ToRadians);

    public static Vector3 FromQuaternion(Quaternion q)
    {
        var m = Matrix4x4.CreateFromQuaternion(q);
        // The rows are the rotated axes: m.M32 is the Y of "forward".
        var pitch = MathF.Asin(Math.Clamp(-m.M32, -1, 1));
        float yaw, roll;
        if (MathF.Abs(m.M32) < 0.99999f)
        {
            yaw = MathF.Atan2(m.M31, m.M33);
            roll = MathF.Atan2(m.M12, m.M22);
        }
        else
        {
            yaw = MathF.Atan2(-m.M13, m.M11);
            roll = 0;
        }
        return new Vector3(pitch, yaw, roll) / ToRadians;
    }

    /// <summary>The rotation that looks along a direction, with the given one as upwards.</summary>
    public static Quaternion Look(Vector3 forward, Vector3 up)
    {
        if (forward.LengthSquared() < 1e-12f)
            return Quaternion.Identity;
        var z = Vector3.Normalize(forward);
        var x = Vector3.Cross(up, z);
        x = x.LengthSquared() < 1e-10f ? Vector3.Normalize(Vector3.Cross(Vector3.UnitZ, z) + new Vector3(1e-6f, 0, 0)) : Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }
}
