/*
 * Advances a value by one time step along a critically damped spring, with separate code for
 * single numbers and for vectors. Both limit the distance to the target, apply the damping factor
 * from Decay, and stop at the target once the result has passed it. The caller must pass the same
 * speed variable in each step, since it carries the motion on.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Moves a value towards a target like a spring that never swings over. The speed is kept by the caller.</summary>
public static class SmoothDamp
{
    public static float Step(float current, float target, ref float speed, float smoothTime, float seconds, float maxSpeed = float.PositiveInfinity)
    {
        if (seconds <= 0)
            return current;
        // Keeps the division in Decay finite when the smooth time is zero.
        smoothTime = Math.Max(0.0001f, smoothTime);
        var maxDistance = maxSpeed * smoothTime;
        // Limits the speed by pulling towards a nearer goal: from 0 to 100 with a maximum speed of
        // 10 and a smooth time of 0.5, the goal is 5.
        var change = Math.Clamp(current - target, -maxDistance, maxDistance);
        var goal = current - change;
        var (moved, newSpeed) = Spring(change, speed, smoothTime, seconds);
        speed = newSpeed;
        var result = goal + moved;
        // While rising, the result may be at most the target; while falling, it must stay above
        // it. Otherwise the value lands on the target and the speed is cleared.
        if (target - current > 0 != result > target)
            return result;
        speed = 0;
        return target;
    }

    public static Vector2 Step(Vector2 current, Vector2 target, ref Vector2 speed, float smoothTime, float seconds, float maxSpeed = float.PositiveInfinity)
    {
        var long3 = new Vector3(speed, 0);
        var result = Step(new Vector3(current, 0), new Vector3(target, 0), ref long3, smoothTime, seconds, maxSpeed);
        speed = new Vector2(long3.X, long3.Y);
        return new Vector2(result.X, result.Y);
    }

    public static Vector3 Step(Vector3 current, Vector3 target, ref Vector3 speed, float smoothTime, float seconds, float maxSpeed = float.PositiveInfinity)
    {
        if (seconds <= 0)
            return current;
        smoothTime = Math.Max(0.0001f, smoothTime);
        var change = current - target;
        var maxDistance = maxSpeed * smoothTime;
        // Shortens the vector as a whole, since limiting each axis alone would bend the path.
        if (change.Length() > maxDistance)
            change *= maxDistance / change.Length();
        var goal = current - change;
        var (decay, omega) = Decay(smoothTime, seconds);
        // Needs the old speed, so it comes before the assignment below.
        var push = (speed + omega * change) * seconds;
        speed = (speed - omega * push) * decay;
        var result = goal + (change + push) * decay;
        // A positive product means that the result lies beyond the target, seen from the current
        // position.
        if (Vector3.Dot(target - current, result - target) <= 0)
            return result;
        speed = Vector3.Zero;
        return target;
    }

    /// <summary>For angles in degrees: takes the shorter way round.</summary>
    public static float StepAngle(float current, float target, ref float speed, float smoothTime, float seconds, float maxSpeed = float.PositiveInfinity) =>
        Step(current, current + MathF.IEEERemainder(target - current, 360), ref speed, smoothTime, seconds, maxSpeed);

    private static (float Decay, float Omega) Decay(float smoothTime, float seconds)
    {
        // The polynomial approximates exp(x) without calling it: a smooth time of 0.2 and a step
        // of 0.02 give omega 10, x 0.2 and a decay of about 0.819.
        var omega = 2 / smoothTime;
        var x = omega * seconds;
        return (1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x), omega);
    }

    private static (float Moved, float Speed) Spring(float change, float speed, float smoothTime, float seconds)
    {
        var (decay, omega) = Decay(smoothTime, seconds);
        var push = (speed + omega * change) * seconds;
        return ((change + push) * decay, (speed - omega * push) * decay);
    }
}
