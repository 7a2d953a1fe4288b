namespace Zorth.Engine;

/// <summary>Converts the names of notes to numbers. These count semitones; 69 is the A with 440 hertz.</summary>
internal static class Notes
{
    private static readonly int[] s_steps = [9, 11, 0, 2, 4, 5, 7];

    /// <summary>Reads a note such as "D5", "C#4" or "Bb3".</summary>
    public static int Parse(string text, int octave = 4)
    {
        if (text.Length == 0 || text[0] is < 'A' or > 'G')
            throw new FormatException($"\"{text}\" is no note");
        var note = s_steps[text[0] - 'A'];
        var at = 1;
        if (at < text.Length && text[at] is '#' or 'b')
            note += text[at++] == '#' ? 1 : -1;
        if (at < text.Length)
            octave = int.TryParse(text[at..], out var given) ? given : throw new FormatException($"\"{text}\" is no note");
        return note + 12 * (octave + 1);
    }

    public static float Hertz(float note) => 440 * MathF.Pow(2, (note - 69) / 12);
}
