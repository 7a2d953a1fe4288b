/*
 * Keeps at most one running fade per graphic in a shared list, which Start fills and Step advances
 * until the time is up or the graphic is missing.
 */
namespace Zorth.Engine;

/// <summary>Runs the fades of graphics to another tint.</summary>
internal static class Fades
{
    private record struct Fade(Graphic Who, Colour From, Colour To, float Seconds, float Done, bool Real);

    private static readonly List<Fade> s_fades = [];

    public static void Start(Graphic who, Colour to, float seconds, bool real)
    {
        // The replacement begins at the tint reached so far, so nothing jumps.
        s_fades.RemoveAll(f => f.Who == who);
        if (seconds <= 0 || who.Tint == to)
            who.Tint = to;
        else
            s_fades.Add(new Fade(who, who.Tint, to, seconds, 0, real));
    }

    public static void Step()
    {
        // Backwards, since RemoveAt shifts only entries already stepped.
        for (var i = s_fades.Count - 1; i >= 0; i--)
        {
            var fade = s_fades[i];
            fade.Done += fade.Real ? GameTime.RealDelta : GameTime.Delta;
            // The struct was copied, so progress must be written back.
            s_fades[i] = fade;
            if (!fade.Who.Missing)
                fade.Who.Tint = Colour.Mix(fade.From, fade.To, Math.Min(1, fade.Done / fade.Seconds));
            if (fade.Who.Missing || fade.Done >= fade.Seconds)
                s_fades.RemoveAt(i);
        }
    }

    public static void Reset() => s_fades.Clear();
}
