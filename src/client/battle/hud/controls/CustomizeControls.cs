/*
 * Opens with the stored camera sensitivity and leaves the layout to its CustomizableControl
 * objects, which store their own edits. Closing therefore has nothing to apply or discard: it
 * gathers the changes for statistics, destroys the editor and makes the option toggles and the
 * battle's controls read the preferences again. The preferences are saved when the editor is
 * disabled.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>The editor in which the player moves, resizes and switches off the controls of the battle.</summary>
public sealed class CustomizeControls : Behaviour
{
    public const string CameraSensitivity = "controls.camera_sensitivity";

    [Bound] private CustomizableControl[] m_controls = [];
    [Bound] private Slider m_cameraSensitivity = null!;
    [Bound] private Label m_cameraSensitivityNumber = null!;

    protected override void OnEnable()
    {
        this.TakeKeys();
        m_cameraSensitivity.Value = ZorthPrefs.GetFloat(CameraSensitivity, 1);
        ShowSensitivity(m_cameraSensitivity.Value);
    }

    protected override void OnDisable() => ZorthPrefs.Save();

    private void ShowSensitivity(float value) => m_cameraSensitivityNumber.SetText(() => value.ToString("0.00", StringUtils.Culture));

    public void OnCameraSensitivityChange(float value)
    {
        // CameraTurningButton reads this at the start of each drag, so a new value counts from the
        // next drag on.
        ZorthPrefs.SetFloat(CameraSensitivity, value);
        ShowSensitivity(value);
    }

    public void ResetDefaults()
    {
        foreach (var control in m_controls)
            control.ResetDefaults();
    }

    protected override void OnUpdate()
    {
        // Escape comes first, so that no main button is clicked in a frame that closes the editor.
        if (ScreenKeys.UseEscape(this))
            Close();
        else
            ScreenKeys.ClickMain(this, Object);
    }

    public void Close()
    {
        // Gathered before the editor is destroyed, since the controls hold the old values. Keys
        // start with each control's preference name, which keeps differently named controls apart.
        var changes = new Dictionary<string, string>();
        foreach (var control in m_controls)
        {
            foreach (var (key, value) in control.GetAnalyticArgs())
                changes[key] = value;
        }
        // The level is added only after this check, since it would otherwise count as a change
        // itself.
        if (changes.Count > 0)
        {
            changes["captain_level"] = Captain.Level.ToString(CultureInfo.InvariantCulture);
            Analytics.Log("control_customizations_changed", changes, true);
        }
        Object.DestroyNow();
        foreach (var toggle in Scenes.FindAll<OptionsToggle>(true))
            toggle.Refresh();
        // During a battle the new layout is applied at once.
        foreach (var control in Scenes.FindAll<CustomizedControl>(true))
            control.Refresh();
    }
}
