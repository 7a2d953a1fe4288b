/*
 * Turns a score into sound in two steps. WriteNotes walks through lines, bars and events, lets
 * Pitches find the notes of each event, and lists their samples with a start and gains; Render
 * then mixes that list block by block, adds reverb and sets the loudness. Samples come from a
 * cache and are shared by repeated notes, so they must not be changed. The list is never cleared,
 * so an instance serves for one call of Render.
 */
namespace Zorth.Engine;

/// <summary>Renders the score of a piece to stereo samples.</summary>
internal sealed class MusicRenderer(SoundBook book, MusicPiece piece, MusicSet? set)
{
    /// <summary>The difference in tuning between two players: five cents.</summary>
    private const float Apart = 1.0029f;

    /// <summary>The number of samples that are mixed at once.</summary>
    private const int Bit = 16384;

    private readonly float m_bpm = piece.Bpm > 0 ? piece.Bpm : set?.Bpm ?? 120;
    private readonly Dictionary<char, int> m_scale = ReadScale(piece.Scale ?? set?.Scale ?? "");
    private readonly Dictionary<(string, int, int, int), float[]> m_notes = [];

    /// <summary>All notes of the piece, in the order of the score's lines.</summary>
    private readonly List<Played> m_played = [];

    private readonly record struct Played(float[] Samples, int At, float Left, float Right, float Send);

    /// <summary>
    /// "F#,Bb" raises each F and lowers each B by a semitone. A letter given twice throws.
    /// </summary>
    private static Dictionary<char, int> ReadScale(string text) =>
        text.Split(',', StringSplitOptions.RemoveEmptyEntries).ToDictionary(s => s[0], s => s.EndsWith('#') ? 1 : -1);

    /// <summary>The length of a third of a beat, in milliseconds.</summary>
    private float Third => 60000 / m_bpm / 3;

    /// <summary>Renders the piece in small parts: all of it at once would need several times its memory, which is slower.</summary>
    public SoundBuffer Render()
    {
        var length = Synth.ToSamples(piece.Bars * MusicPart.BarLength * Third);
        // The extra time lets the last notes and the reverb fade out. A loop has no room for it in
        // its buffers, so there it wraps around to the start.
        var whole = length + Synth.ToSamples(piece.ReverbMs + 2500);
        WriteNotes();
        float[] left = new float[piece.Once ? whole : length], right = new float[left.Length];
        float[] bitLeft = new float[Bit], bitRight = new float[Bit], sendLeft = new float[Bit], sendRight = new float[Bit];
        // Both keep their state from block to block. The right one has loops 0.7 ms longer, so
        // that the two sides differ.
        var (reverbLeft, reverbRight) = (new Reverb(piece.ReverbMs), new Reverb(piece.ReverbMs, 0.7f));
        for (var start = 0; start < whole; start += Bit)
        {
            foreach (var bit in (float[][])[bitLeft, bitRight, sendLeft, sendRight])
                Array.Clear(bit);
            foreach (var note in m_played)
            {
                // For a note at 20000 with 5000 samples and a block from 16384, i runs from 3616
                // to 8615. If the note lies outside the block, end is not above the first i and
                // nothing is added.
                var end = Math.Min(note.At + note.Samples.Length, start + Bit) - start;
                for (var i = Math.Max(note.At - start, 0); i < end; i++)
                {
                    var sample = note.Samples[start + i - note.At];
                    bitLeft[i] += sample * note.Left;
                    bitRight[i] += sample * note.Right;
                    sendLeft[i] += sample * note.Left * note.Send;
                    sendRight[i] += sample * note.Right * note.Send;
                }
            }
            for (var i = 0; i < Math.Min(Bit, whole - start); i++)
            {
                // Notes that sound beyond the end of a loop are added to its start.
                var at = (start + i) % left.Length;
                // The reverb must get each sample once and in order, silent ones too, since its
                // tail comes out only as it is fed.
                left[at] += bitLeft[i] + reverbLeft.Next(sendLeft[i]);
                right[at] += bitRight[i] + reverbRight.Next(sendRight[i]);
            }
        }
        float[][] channels = [left, right];
        Loudness.Scale(channels, 3000, piece.Loud);
        return new SoundBuffer(channels, !piece.Once);
    }

    private void WriteNotes()
    {
        // Fetched before any line, so a piece needs this part even if none of its notes uses
        // chords.
        var chords = book.Part(piece.Chords);
        foreach (var line in piece.Lines)
        {
            var player = book.Player(set != null && set.Roles.TryGetValue(line.Player, out var cast) ? cast : line.Player);
            var part = book.Part(line.Part);
            var send = Decibels.ToGain(player.Send);
            // Two players of the same part differ a little in tuning and time.
            (float Pan, float Tune, float Late, float Gain)[] seats = player.Width > 0
                ? [(player.Pan - player.Width, Apart, 0, 0.71f), (player.Pan + player.Width, 1 / Apart, 9, 0.71f)]
                : [(player.Pan, 1, 0, 1)];
            // The fixed seed makes a score sound the same at each rendering. One more or one less
            // draw below changes all later notes of the line.
            var random = new Random(line.Part.Length * 31 + line.Player.Length);
            for (var bar = line.From - 1; bar < Math.Min(line.To, piece.Bars); bar++)
            {
                // The part repeats by the bar of the piece, not of the line: with four bars, a
                // line that begins in bar 3 starts with the part's third bar.
                foreach (var e in part.Bars[bar % part.Bars.Count])
                {
                    var strength = e.Stroke > 0 ? e.Stroke : e.At == 0 ? 1 : e.At % 3 == 0 ? 0.9f : 0.75f;
                    // Each group of eight bars swells from -2 to 0 decibels.
                    strength *= line.Gain * Decibels.ToGain(2f * (bar % 8) / 7 - 2);
                    var late = e.At == 0 ? 0 : random.NextSingle() * 6;
                    strength *= 1 + 0.16f * (random.NextSingle() - 0.5f);
                    foreach (var note in Pitches(e, chords, bar, line, player))
                    {
                        var version = random.Next(player.Versions);
                        for (var seat = 0; seat < seats.Length; seat++)
                        {
                            var (pan, tune, behind, share) = seats[seat];
                            // Each seat gets its own number and so its own seed: variant 1 gives 2
                            // for the first seat and 3 for the second.
                            var samples = Note(player, note, e.Length * Third * line.Hold, version * 2 + seat, tune);
                            var at = Synth.ToSamples((bar * MusicPart.BarLength + e.At) * Third + late + behind);
                            // Keeps the power equal across the pan: the middle gives both sides a
                            // gain of about 1, and far left gives 1.414 and 0.
                            var angle = (Math.Clamp(pan, -1, 1) + 1) * MathF.PI / 4;
                            var gain = strength * share;
                            m_played.Add(new Played(samples, at, MathF.Cos(angle) * 1.414f * gain, MathF.Sin(angle) * 1.414f * gain, send));
                        }
                    }
                }
            }
        }
    }

    private float[] Note(MusicPlayer player, int note, float milliseconds, int version, float tune)
    {
        // The tuning is not in the key because the player and the version, which includes the
        // seat, determine it. Lengths are cut to whole milliseconds, so nearly equal notes share
        // samples.
        var key = (player.Name, note, (int)milliseconds, version);
        if (!m_notes.TryGetValue(key, out var samples))
            m_notes[key] = samples = player.Play(note, milliseconds, version * 977 + note, tune);
        return samples;
    }

    private IEnumerable<int> Pitches(MusicPart.Event e, MusicPart chords, int bar, MusicPiece.Line line, MusicPlayer player)
    {
        if (e.Stroke > 0 || player.Reference < 0)
        {
            // Drums and players without a reference have no pitch; MusicPlayer renders a negative
            // note at 220 hertz.
            yield return -1;
            yield break;
        }
        if (e.Degrees == null)
        {
            yield return Scaled((char)e.Letter, e.Octave, e.Accidental) + (int)line.Up;
            yield break;
        }
        // A bar's chords share it equally: with "C/G", units 0 to 5 take C and 6 to 11 take G.
        var names = chords.Words[bar % chords.Words.Count].Split('/');
        var name = names[e.At * names.Length / MusicPart.BarLength];
        var octave = line.Octave ?? player.Octave;
        foreach (var digit in e.Degrees)
            yield return Degree(name, digit, octave) + (int)line.Up;
    }

    /// <summary>
    /// A written accidental replaces that of the scale instead of adding to it.
    /// </summary>
    private int Scaled(char letter, int octave, int accidental) =>
        Notes.Parse(letter.ToString(), octave) + (accidental != 0 ? accidental : m_scale.GetValueOrDefault(letter));

    /// <summary>
    /// Counts scale steps up from the chord's root. For chord "A", digit 3 and octave 3, letter is
    /// 5 + 2 = 7, which gives C in octave 4.
    /// </summary>
    private int Degree(string chord, char digit, int octave)
    {
        var root = chord[0];
        var steps = digit switch { '1' => 0, '3' => 2, '5' => 4, '8' => 7, '0' => 9, _ => throw new FormatException($"a chord has no note {digit}") };
        // Letters run A to G, octaves begin at C.
        var letter = (root - 'C' + 7) % 7 + steps;
        var note = Scaled((char)('A' + (letter + 2) % 7), octave + letter / 7, 0);
        if (!chord.EndsWith('+') || digit is not ('3' or '0'))
            return note;
        // A final "+" forces a major third, four semitones above the root, whatever the scale
        // says; digit 0 is the same note an octave higher.
        return Scaled(root, octave, 0) + 4 + (digit == '0' ? 12 : 0);
    }
}
