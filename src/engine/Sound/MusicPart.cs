namespace Zorth.Engine;

/// <summary>The notes of one part of a piece, such as a melody, a drum or the chords, by bars. A bar has twelve units: thirds of a beat.</summary>
internal sealed class MusicPart
{
    public const int BarLength = 12;

    /// <summary>One event: a note by its name, before the scale is applied, some degrees of the chord, or a drum stroke.</summary>
    public readonly record struct Event(int At, float Length, int Letter, int Accidental, int Octave, string? Degrees, float Stroke);

    public readonly List<Event[]> Bars = [];

    /// <summary>For a part with chords: the text of each bar.</summary>
    public readonly List<string> Words = [];

    public static MusicPart Parse(string name, string text)
    {
        var part = new MusicPart();
        var octave = 4;
        foreach (var bar in text.Split('|', StringSplitOptions.TrimEntries))
        {
            var words = bar.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            part.Words.AddRange(words);
            if (bar == "%")
            {
                part.Bars.Add(part.Bars.Count > 0 ? part.Bars[^1] : throw new FormatException($"{name}: there is no bar before \"%\""));
                continue;
            }
            if (words.Length == 1 && words[0].Length == BarLength && words[0].All(c => c is 'X' or 'x' or 'o' or '.'))
            {
                part.Bars.Add([.. words[0].Select((c, i) => (c, i)).Where(s => s.c != '.')
                    .Select(s => new Event(s.i, 1, 0, 0, 0, null, s.c switch { 'X' => 1, 'x' => Decibels.ToGain(-5), _ => Decibels.ToGain(-11) }))]);
                continue;
            }
            part.AddNotes(name, words, ref octave);
        }
        return part;
    }

    /// <summary>Adds notes, which may be longer than a bar; each belongs to the bar in which it begins.</summary>
    private void AddNotes(string name, string[] words, ref int octave)
    {
        var events = new List<Event>();
        var at = 0f;
        foreach (var word in words)
        {
            var colon = word.IndexOf(':');
            var what = colon < 0 ? word : word[..colon];
            var length = colon < 0 ? 1 : Sweep.Number(word[(colon + 1)..]);
            if (what[0] is >= 'A' and <= 'G')
            {
                var next = 1;
                var accidental = 0;
                if (next < what.Length && what[next] is '#' or 'b')
                    accidental = what[next++] == '#' ? 1 : -1;
                if (next < what.Length && int.TryParse(what[next..], out var given))
                    octave = given;
                events.Add(new Event((int)at, length, what[0], accidental, octave, null, 0));
            }
            else if (char.IsDigit(what[0]))
            {
                events.Add(new Event((int)at, length, 0, 0, 0, what, 0));
            }
            else if (what != "-" && !what.Contains('/') && !what.Contains('+'))
            {
                throw new FormatException($"{name}: \"{word}\" is no note");
            }
            at += length;
        }
        for (var bar = 0; bar * BarLength < Math.Max(at, 1); bar++)
        {
            var from = bar * BarLength;
            Bars.Add([.. events.Where(e => e.At >= from && e.At < from + BarLength).Select(e => e with { At = e.At - from })]);
        }
    }
}
