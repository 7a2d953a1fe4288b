namespace Zorth.Rules.Motion;

/// <summary>Keeps a row of angles continuous: neighbours stay within half a turn.</summary>
public struct Unwrap
{
    public float? Prev;
    public int Rotations;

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
