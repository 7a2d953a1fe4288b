/*
 * Turns a line of recipe text into the settings of one layer. Parse takes the source first, then a
 * pitch unless the source is Noise or Pink, and sorts the remaining words by their shape: options
 * go to Set, comma lists to SetEnvelope, and a plain number is the volume in decibels. GetEnvelope
 * and NoteLength later fit the parsed envelope to the time for which a note is held.
 */
namespace Zorth.Engine;

internal enum SoundSource
{
    Sine,
    Tri,
    Saw,
    Square,
    Noise,
    Pink,
    Dust,
    Pluck,
}

/// <summary>One layer of a sound: a source with its pitch, envelope, volume and effects.</summary>
internal sealed class SoundLayer
{
    public SoundSource Source;

    /// <summary>The pitches that follow each other; empty for noise. If <see cref="Relative"/> is set they are multiples of the instrument's note.</summary>
    public Sweep[] Pitches = [];
    public bool Relative;

    public bool HasEnvelope;
    /// <summary>
    /// In milliseconds. A part written as "*" isn't stored here.
    /// </summary>
    public float Attack, Hold, Fall;

    /// <summary>The part of the envelope that is as long as the note: 'a' for attack, 'h' for hold, 0 for none.</summary>
    public char Stretches;

    public float Gain = 1;
    public float Every, At;
    public int Times = 1;
    public float FmRatio;
    public Sweep FmIndex;
    public float VibRate, VibDepth;
    public float TremRate, TremDepth;
    public float Wide, Drive, Q = 0.7f, Tone = 5000;
    /// <summary>
    /// Null unless the option was given. The flag is set when the cut-off was written with an "x".
    /// </summary>
    public (Sweep Cut, bool Relative)? Low, High, Band;

    public static SoundLayer Parse(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var layer = new SoundLayer();
        if (words.Length == 0 || !Enum.TryParse(words[0], true, out layer.Source))
            throw new FormatException($"\"{(words.Length == 0 ? "" : words[0])}\" is no source");
        var next = 1;
        if (layer.Source is not (SoundSource.Noise or SoundSource.Pink))
        {
            if (next >= words.Length)
                throw new FormatException($"{words[0]} needs a pitch");
            var pitch = words[next++];
            // The first character decides for the whole list: "x1,x2" gives the multiples 1 and 2.
            layer.Relative = pitch[0] == 'x';
            layer.Pitches = [.. pitch.Split(',').Select(p => Sweep.Parse(p.TrimStart('x')))];
        }
        for (; next < words.Length; next++)
        {
            var word = words[next];
            var equals = word.IndexOf('=');
            // The equals sign is looked for before the comma, because an option such as "fm=2,3"
            // contains both.
            if (equals > 0)
                layer.Set(word[..equals], word[(equals + 1)..]);
            else if (word.Contains(','))
                layer.SetEnvelope(word.Split(','));
            else
                layer.Gain = Decibels.ToGain(Sweep.Number(word));
        }
        return layer;
    }

    private void SetEnvelope(string[] parts)
    {
        if (parts.Length != 3)
            throw new FormatException("an envelope has three times: rise, hold, fall");
        HasEnvelope = true;
        for (var i = 0; i < 3; i++)
        {
            // For "5,*,200" Attack becomes 5 and Fall 200, while Hold stays 0 and Stretches
            // becomes 'h'.
            if (parts[i] == "*")
                Stretches = "ahf"[i];
            else
                (i == 0 ? ref Attack : ref i == 1 ? ref Hold : ref Fall) = Sweep.Number(parts[i]);
        }
    }

    private void Set(string name, string value)
    {
        var parts = value.Split(',');
        switch (name)
        {
            case "every": Every = Sweep.Number(value); break;
            case "at": At = Sweep.Number(value); break;
            // The cast drops the fraction, so 2.7 gives 2.
            case "times": Times = (int)Sweep.Number(value); break;
            case "fm": (FmRatio, FmIndex) = (Sweep.Number(parts[0]), Sweep.Parse(parts[1])); break;
            case "vib": (VibRate, VibDepth) = (Sweep.Number(parts[0]), Sweep.Number(parts[1])); break;
            case "trem": (TremRate, TremDepth) = (Sweep.Number(parts[0]), Sweep.Number(parts[1])); break;
            case "wide": Wide = Sweep.Number(value); break;
            case "drive": Drive = Sweep.Number(value); break;
            case "q": Q = Sweep.Number(value); break;
            case "tone": Tone = Sweep.Number(value); break;
            case "lp": Low = Cut(value); break;
            case "hp": High = Cut(value); break;
            case "bp": Band = Cut(value); break;
            default: throw new FormatException($"a layer has no option \"{name}\"");
        }
    }

    /// <summary>
    /// The "x" is taken out before parsing and kept only as the flag: "x2" gives a sweep of 2 and
    /// true.
    /// </summary>
    private static (Sweep, bool) Cut(string value) => (Sweep.Parse(value.Replace("x", "")), value.Contains('x'));

    /// <summary>The length of a note in milliseconds, with its decay.</summary>
    public float NoteLength(float held)
    {
        // With "5,*,200" and a note held for 100 ms this is 5 + 95 + 200 = 300.
        var (attack, hold) = GetEnvelope(held);
        return attack + hold + Fall;
    }

    /// <summary>
    /// A stretched hold shares the held time with the attack, so that the fall begins on release;
    /// if the note is shorter than the attack, the hold is 0 and the attack still runs in full. A
    /// stretched attack takes up the whole held time, and the hold follows it.
    /// </summary>
    public (float Attack, float Hold) GetEnvelope(float held) => Stretches switch
    {
        'a' => (held, Hold),
        'h' => (Attack, Math.Max(0, held - Attack)),
        _ => (Attack, Hold),
    };
}
