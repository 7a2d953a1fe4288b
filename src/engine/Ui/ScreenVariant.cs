using System.Globalization;
using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Changes a screen's layout for narrower or wider windows, by a list of properties such as "Hangar width=228; Items GridLayout.Columns=4; Hangar/Title active=0".
/// When the window changes back, the old values are restored.
/// </summary>
public sealed class ScreenVariant : Behaviour
{
    private sealed record Change(string Path, string What, Vector4 Value);

    [Bound] private float m_below;
    [Bound] private float m_above;
    [Bound] private string m_changes = "";
    private readonly List<(AnimatedValue Value, Vector4 New)> m_values = [];
    private bool m_isOn;

    /// <summary>Whether the window has the proportions for which this variant is meant.</summary>
    public bool Applies
    {
        get
        {
            var shape = GetInParents<Canvas>()?.Camera?.Aspect ?? Device.ScreenWidth / (float)Device.ScreenHeight;
            return (m_below <= 0 || shape < m_below) && (m_above <= 0 || shape >= m_above);
        }
    }

    protected internal override void OnCreate()
    {
        foreach (var text in m_changes.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            if (Parse(text) is { } change && AnimatedValue.Find(Object, change.Path, change.What) is { } value)
                m_values.Add((value, change.Value));
            else
                Log.Error($"{this}: \"{text}\" names nothing that could be changed");
        }
    }

    private static Change? Parse(string text)
    {
        var equals = text.LastIndexOf('=');
        var space = equals < 0 ? -1 : text.LastIndexOf(' ', equals);
        if (equals < 0)
            return null;
        var value = Vector4.Zero;
        var parts = text[(equals + 1)..].Split(',');
        for (var i = 0; i < parts.Length && i < 4; i++)
        {
            if (!float.TryParse(parts[i], CultureInfo.InvariantCulture, out var number))
                return null;
            value[i] = number;
        }
        return new Change(space < 0 ? "" : text[..space].Trim(), text[(space + 1)..equals].Trim(), value);
    }

    protected internal override void OnEnable()
    {
        Device.ScreenChanged += Apply;
        Apply();
    }

    protected internal override void OnDisable() => Device.ScreenChanged -= Apply;

    private void Apply()
    {
        if (m_isOn == Applies)
            return;
        m_isOn = !m_isOn;
        foreach (var (value, changed) in m_values)
            value.Set(m_isOn ? changed : value.First);
        if (m_isOn)
            return;
        // Another variant may set the same properties, and may have been applied before this one was undone: apply it again.
        foreach (var other in Object.ComponentList.OfType<ScreenVariant>().Where(other => other.m_isOn))
        {
            foreach (var (value, changed) in other.m_values)
                value.Set(changed);
        }
    }
}
