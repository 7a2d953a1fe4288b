using System.Globalization;
using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// A value that changes over time, of up to four numbers. It is written as keys with time and value: "0:0 0.2:1 out 1:0.5". A word after a key names the easing from the
/// key before it; without one it eases in and out.
/// </summary>
public sealed class AnimationCurve
{
    private readonly record struct Key(float Time, Vector4 Value, EaseKind Ease);

    private readonly List<Key> m_keys = [];

    public float Length => m_keys.Count == 0 ? 0 : m_keys[^1].Time;

    /// <summary>How many numbers each value has.</summary>
    public int Parts { get; private set; } = 1;

    /// <summary>Reads a curve as it is written in animations.</summary>
    public static AnimationCurve Parse(string text)
    {
        var curve = new AnimationCurve();
        foreach (var word in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var colon = word.IndexOf(':');
            if (colon < 0)
            {
                if (curve.m_keys.Count == 0 || !Enum.TryParse<EaseKind>(word, true, out var ease))
                    throw new FormatException($"\"{word}\" is neither a key (time:value) nor a kind of movement");
                curve.m_keys[^1] = curve.m_keys[^1] with { Ease = ease };
                continue;
            }
            if (!float.TryParse(word.AsSpan(0, colon), CultureInfo.InvariantCulture, out var time) || curve.m_keys.Count > 0 && time < curve.Length)
                throw new FormatException($"\"{word}\" has no time, or one before the last key's");
            curve.m_keys.Add(new Key(time, curve.ReadValue(word[(colon + 1)..]), EaseKind.InOut));
        }
        return curve;
    }

    private Vector4 ReadValue(string text)
    {
        if (text.Length > 0 && (text[0] == '#' || char.IsLetter(text[0])) && Colour.TryParse(text, out var colour))
        {
            Parts = 4;
            return colour.ToVector();
        }
        var value = Vector4.Zero;
        var parts = text.Split(',');
        Parts = Math.Max(Parts, parts.Length);
        for (var i = 0; i < parts.Length; i++)
        {
            if (i > 3 || !float.TryParse(parts[i], CultureInfo.InvariantCulture, out var number))
                throw new FormatException($"\"{text}\" is no value");
            value[i] = number;
        }
        if (parts.Length == 1 && Parts == 1)
            value = new Vector4(value.X);
        return value;
    }

    public Vector4 At(float time)
    {
        if (m_keys.Count == 0)
            return Vector4.Zero;
        if (time <= m_keys[0].Time)
            return m_keys[0].Value;
        for (var i = 1; i < m_keys.Count; i++)
        {
            var (from, to) = (m_keys[i - 1], m_keys[i]);
            if (time < to.Time)
                return from.Value + (to.Value - from.Value) * Ease.Apply(to.Ease, (time - from.Time) / (to.Time - from.Time));
        }
        return m_keys[^1].Value;
    }
}
