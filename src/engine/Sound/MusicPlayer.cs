namespace Zorth.Engine;

/// <summary>An instrument: the layers of its sound, its position between left and right, and its share of reverb.</summary>
internal sealed class MusicPlayer
{
    public string Name = "";
    public readonly List<SoundLayer> Layers = [];
    public int Reference = -1;
    public float Pan, Send = -10;

    /// <summary>The distance between two players of the same part, from left to right; 0 for a single player.</summary>
    public float Width;
    public int Octave = 3;
    private float m_scale;

    public static MusicPlayer Parse(string text)
    {
        var parts = text.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        var words = parts[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var player = new MusicPlayer { Name = words[0] };
        foreach (var word in words.Skip(1))
        {
            var equals = word.IndexOf('=');
            var value = word[(equals + 1)..];
            switch (equals < 0 ? word : word[..equals])
            {
                case "ref": player.Reference = Notes.Parse(value); break;
                case "pan": player.Pan = Sweep.Number(value); break;
                case "width": player.Width = Sweep.Number(value); break;
                case "send": player.Send = Sweep.Number(value); break;
                case "oct": player.Octave = (int)Sweep.Number(value); break;
                default: throw new FormatException($"a player has no option \"{word}\"");
            }
        }
        foreach (var part in parts.Skip(1))
            player.Layers.Add(SoundLayer.Parse(part));
        return player;
    }

    /// <summary>How many variants of each note are rendered, since strings and drums never sound the same twice.</summary>
    public int Versions => Reference < 0 ? 4 : Layers.Any(l => l.Source is SoundSource.Pluck or SoundSource.Noise) ? 2 : 1;

    /// <summary>Renders a note. Its loudness is scaled so that all instruments are equally loud at their reference note.</summary>
    public float[] Play(int note, float milliseconds, int seed, float tune)
    {
        if (m_scale == 0)
            m_scale = Decibels.ToGain(-20 - Loudness.Measure([Raw(Reference, 400, 1, 1)], 400));
        var samples = Raw(note, milliseconds, seed, tune);
        for (var i = 0; i < samples.Length; i++)
            samples[i] *= m_scale;
        return samples;
    }

    private float[] Raw(int note, float milliseconds, int seed, float tune)
    {
        var buffer = new float[Layers.Max(l => Synth.Length(l, milliseconds))];
        var hertz = note < 0 ? 220 : Notes.Hertz(note);
        for (var i = 0; i < Layers.Count; i++)
            Synth.Add(Layers[i], buffer, 0, tune, seed + i * 31, milliseconds, hertz);
        return buffer;
    }
}
