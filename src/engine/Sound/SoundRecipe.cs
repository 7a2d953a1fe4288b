namespace Zorth.Engine;

/// <summary>The description of a sound: options for the whole, and its layers.</summary>
public sealed class SoundRecipe
{
    internal readonly List<SoundLayer> Layers = [];

    public string Name { get; private init; } = "";

    /// <summary>The loudness of the rendered sound, in decibels.</summary>
    public float Loud { get; private set; } = -25;

    public int Versions { get; private set; } = 1;

    /// <summary>The names of the sounds that end when this one begins.</summary>
    public string[] Stops { get; private set; } = [];

    /// <summary>Whether it is played only if it ends another sound, such as the hiss of a fire that is put out.</summary>
    public bool IsEcho { get; private set; }

    public bool Loops => LoopMs > 0;

    /// <summary>The time in which a loop is faded in and out, in milliseconds.</summary>
    internal float FadeMs { get; private set; } = 5;

    internal float LoopMs { get; private set; }
    internal float Spread { get; private set; } = 0.6f;
    internal float Up { get; private set; }

    /// <summary>By how many decibels the layers differ between the versions of the sound.</summary>
    internal float Loose { get; private set; }

    /// <summary>Whether both channels get different noise, so that the sound seems to come from all sides.</summary>
    internal bool Around { get; private set; }
    internal (float Delay, float Gain, float Cut)? Echo { get; private set; }
    internal (float Gain, float Length)? ReverbSettings { get; private set; }

    internal static SoundRecipe Parse(string text)
    {
        var parts = text.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        var words = parts[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var recipe = new SoundRecipe { Name = words[0] };
        foreach (var word in words.Skip(1))
            recipe.Set(word);
        foreach (var part in parts.Skip(1))
            recipe.Layers.Add(SoundLayer.Parse(part));
        if (recipe.Layers.Count == 0)
            throw new FormatException($"\"{recipe.Name}\" has no layer");
        return recipe;
    }

    private void Set(string word)
    {
        var equals = word.IndexOf('=');
        if (equals < 1)
            throw new FormatException($"\"{word}\" is no option");
        var value = word[(equals + 1)..];
        var parts = value.Split(',');
        switch (word[..equals])
        {
            case "loud": Loud = Sweep.Number(value); break;
            case "vary": Versions = (int)Sweep.Number(value); break;
            case "spread": Spread = Sweep.Number(value); break;
            case "loop": LoopMs = Sweep.Number(value); break;
            case "after": (Stops, IsEcho) = (parts, true); break;
            case "loose": Loose = Sweep.Number(value); break;
            case "around": Around = value == "1"; break;
            case "fade": FadeMs = Sweep.Number(value); break;
            case "up": Up = Sweep.Number(value); break;
            case "stop": Stops = parts; break;
            case "echo": Echo = (Sweep.Number(parts[0]), Sweep.Number(parts[1]), Sweep.Number(parts[2])); break;
            case "room": ReverbSettings = (Sweep.Number(parts[0]), Sweep.Number(parts[1])); break;
            default: throw new FormatException($"a sound has no option \"{word[..equals]}\"");
        }
    }

    /// <summary>The same sound with other options, such as "up=5 loud=-28".</summary>
    internal SoundRecipe With(string name, IEnumerable<string> options)
    {
        var changed = new SoundRecipe
        {
            Name = name,
            Loud = Loud,
            Versions = Versions,
            Stops = Stops,
            IsEcho = IsEcho,
            LoopMs = LoopMs,
            FadeMs = FadeMs,
            Loose = Loose,
            Around = Around,
            Spread = Spread,
            Up = Up,
            Echo = Echo,
            ReverbSettings = ReverbSettings,
        };
        changed.Layers.AddRange(Layers);
        foreach (var option in options)
            changed.Set(option);
        return changed;
    }

    public SoundBuffer Render(int version)
    {
        var off = Versions > 1 ? Spread * (2f * version / (Versions - 1) - 1) : 0;
        var tune = MathF.Pow(2, (Up + off) / 12);
        var seed = version * 104729 + Name.Aggregate(17, (h, c) => h * 31 + c);
        var loop = Synth.ToSamples(LoopMs);
        float[][] channels = Around ? [Dry(tune, seed, version, loop), Dry(tune, seed + 15485863, version, loop)] : [Dry(tune, seed, version, loop)];
        if (ReverbSettings is { } settings)
        {
            // The echo differs between left and right, while the sound itself stays in the middle.
            if (channels.Length == 1)
                channels = [channels[0], (float[])channels[0].Clone()];
            for (var side = 0; side < 2; side++)
            {
                var reverb = new Reverb(settings.Length, side * 0.7f);
                for (var i = 0; i < channels[side].Length; i++)
                    channels[side][i] += settings.Gain * reverb.Next(channels[side][i]);
            }
        }
        foreach (var channel in channels)
            CutRumble(channel);
        if (loop > 0)
            channels = [.. channels.Select(c => c[loop..])];
        // Each of two channels has half of the loudness.
        Loudness.Scale(channels, 400, channels.Length == 1 ? Loud : Loud + 3);
        return new SoundBuffer(channels, loop > 0);
    }

    private float[] Dry(float tune, int seed, int version, int loop)
    {
        var tail = (ReverbSettings is { } reverb ? reverb.Length * 0.7f : 0) + (Echo is { } echo ? echo.Delay * 4 : 0);
        var buffer = new float[loop > 0 ? loop * 2 : Layers.Max(l => Synth.Length(l)) + Synth.ToSamples(tail)];
        var random = new Random(seed);
        for (var i = 0; i < Layers.Count; i++)
        {
            // The layers have different volumes in each version, so that shots don't all sound the same.
            var gain = version == 0 ? 1 : Decibels.ToGain(Loose * (2 * random.NextSingle() - 1));
            Synth.Add(Layers[i], buffer, loop, tune, seed + i * 1299709, gain: gain);
        }
        if (Echo is { } repeats)
            AddEcho(buffer, repeats);
        return buffer;
    }

    /// <summary>Removes frequencies below 30 hertz, which nobody hears but which add to the level.</summary>
    private static void CutRumble(float[] samples) => new SoundFilter(FilterKind.High, new Sweep(30, 30, 0), 0.7f).Run(samples, 0);

    private static void AddEcho(float[] buffer, (float Delay, float Gain, float Cut) echo)
    {
        var delay = Synth.ToSamples(echo.Delay);
        var smooth = 1 - MathF.Exp(-2 * MathF.PI * echo.Cut / Synth.Rate);
        var low = 0f;
        for (var i = delay; i < buffer.Length; i++)
        {
            low += (buffer[i - delay] - low) * smooth;
            buffer[i] += echo.Gain * low;
        }
    }
}
