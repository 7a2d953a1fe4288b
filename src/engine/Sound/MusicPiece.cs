/*
 * Turns the text of a score into a piece: fields are separated by "|", the first holds the name
 * and options, and each later one becomes a Line. Parse reads the whole first field before it
 * hands the bar count to ParseLine, which takes it as the default end of a line. An unknown option
 * throws a FormatException, which SoundBook records as a problem.
 */
namespace Zorth.Engine;

/// <summary>The score of a piece of music: which instruments play which parts, and how loud, over a number of bars.</summary>
public sealed class MusicPiece
{
    /// <summary>
    /// From and To count bars from 1, and both are played. Gain is a factor, not decibels; Up is in
    /// semitones, and Hold is the share of a note's written length that is rendered.
    /// </summary>
    internal sealed record Line(string Player, string Part, float Gain, int From, int To, float Up, float Hold, int? Octave);

    internal readonly List<Line> Lines = [];

    public string Name { get; private init; } = "";
    public int Bars { get; private set; }

    /// <summary>The tempo in beats a minute; 0 to use that of the set.</summary>
    public float Bpm { get; private set; }

    public bool Once { get; private set; }
    public float Loud { get; private set; } = -24;
    /// <summary>
    /// Null leaves the choice to the set, while an empty text overrides the set with no sharps or
    /// flats.
    /// </summary>
    internal string? Scale { get; private set; }
    internal string Chords { get; private set; } = "chords";
    internal float ReverbMs { get; private set; } = 1400;

    internal static MusicPiece Parse(string text)
    {
        var parts = text.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        var words = parts[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var piece = new MusicPiece { Name = words[0] };
        foreach (var word in words.Skip(1))
        {
            var equals = word.IndexOf('=');
            var value = word[(equals + 1)..];
            switch (equals < 0 ? word : word[..equals])
            {
                case "bars": piece.Bars = (int)Sweep.Number(value); break;
                case "bpm": piece.Bpm = Sweep.Number(value); break;
                case "loud": piece.Loud = Sweep.Number(value); break;
                case "once": piece.Once = value == "1"; break;
                case "scale": piece.Scale = value; break;
                case "chords": piece.Chords = value; break;
                case "room": piece.ReverbMs = Sweep.Number(value); break;
                default: throw new FormatException($"a piece has no option \"{word}\"");
            }
        }
        foreach (var part in parts.Skip(1))
            piece.Lines.Add(ParseLine(part, piece.Bars));
        return piece;
    }

    private static Line ParseLine(string text, int bars)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length < 3)
            throw new FormatException($"\"{text}\" needs a player, a part and a gain");
        // Without options, a line plays from the first bar to the last.
        var line = new Line(words[0], words[1], Decibels.ToGain(Sweep.Number(words[2])), 1, bars, 0, 0.9f, null);
        foreach (var word in words.Skip(3))
        {
            var equals = word.IndexOf('=');
            var value = word[(equals + 1)..];
            // "bars=5-8" gives 5 and 8; "bars=5" splits into a single text that is both first and
            // last, so only bar 5 is played.
            line = (equals < 0 ? word : word[..equals]) switch
            {
                "bars" => line with { From = (int)Sweep.Number(value.Split('-')[0]), To = (int)Sweep.Number(value.Split('-')[^1]) },
                "up" => line with { Up = Sweep.Number(value) },
                "hold" => line with { Hold = Sweep.Number(value) },
                "oct" => line with { Octave = (int)Sweep.Number(value) },
                _ => throw new FormatException($"a line of a piece has no option \"{word}\""),
            };
        }
        return line;
    }
}
