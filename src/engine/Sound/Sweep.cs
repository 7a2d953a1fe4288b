using System.Globalization;

namespace Zorth.Engine;

/// <summary>A value that changes from one number to another within a time and then stays: "125&gt;45/300" is from 125 to 45 in 300 ms.</summary>
internal readonly record struct Sweep(float From, float To, float Milliseconds)
{
    public bool Moves => Milliseconds > 0 && From != To;

    /// <summary>The value at a time: b·(a/b)^((1−t/s)²), or linear if one end is 0.</summary>
    public float At(float milliseconds)
    {
        if (milliseconds >= Milliseconds || !Moves)
            return To;
        var left = 1 - milliseconds / Milliseconds;
        return From > 0 && To > 0 ? To * MathF.Pow(From / To, left * left) : To + (From - To) * left * left;
    }

    public Sweep Times(float factor) => this with { From = From * factor, To = To * factor };

    public static Sweep Parse(string text)
    {
        var over = 0f;
        var slash = text.IndexOf('/');
        if (slash >= 0)
        {
            over = Number(text[(slash + 1)..]);
            text = text[..slash];
        }
        var arrow = text.IndexOf('>');
        return arrow < 0 ? new Sweep(Pitch(text), Pitch(text), 0) : new Sweep(Pitch(text[..arrow]), Pitch(text[(arrow + 1)..]), over);
    }

    public static float Number(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out var value) ? value : throw new FormatException($"\"{text}\" is no number");

    /// <summary>Reads a pitch in hertz or as the name of a note.</summary>
    public static float Pitch(string text) => text.Length > 0 && text[0] is >= 'A' and <= 'G' ? Notes.Hertz(Notes.Parse(text)) : Number(text);
}
