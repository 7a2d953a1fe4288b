namespace Zorth.Rules.Motion;

/// <summary>Removes the jumps by a full turn from a series of angles in radians, so that neighbours differ by half a turn at most.</summary>
public struct Unwrap
{
    public float? Prev;
    public int Rotations;

    /// <summary>The next angle of the series, moved by whole turns next to the one before.</summary>
    public float ProcessSample(float sample)
    {
        var r = sample + Rotations * Maths.Tau;
        if (Prev is { } prev)
        {
            if (r - prev > MathF.PI)
            {
                Rotations--;
                r -= Maths.Tau;
            }
            else if (r - prev < -MathF.PI)
            {
                Rotations++;
                r += Maths.Tau;
            }
        }
        Prev = r;
        return r;
    }
}
