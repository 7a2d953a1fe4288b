using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>Lets the slider on the same object show and store an option. In the template <see cref="OnValueChanged"/> must be the slider's first handler.</summary>
public sealed class OptionsSlider : Behaviour
{
    [Bound] private string m_id = "";

    /// <summary>The configuration key of the default, and the default if that has no value.</summary>
    [Bound] private string m_defaultValueConfigId = "";
    [Bound] private float m_defaultValue;

    protected override void OnCreate() =>
        Require<Slider>().Value = ZorthPrefs.GetFloat(m_id, StaticData.GetConfigFloatOrDefault(m_defaultValueConfigId, m_defaultValue));

    public void OnValueChanged(float value) => ZorthPrefs.SetFloat(m_id, value);
}
