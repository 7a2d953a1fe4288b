using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets the toggle on the same object show and store an option, and enables or disables the options that depend on it.</summary>
public class OptionsToggle : Behaviour
{
    [Bound] private string m_id = "";

    /// <summary>Options that work only while this one is on.</summary>
    [Bound] private List<ControlGroup> m_depends = [];

    /// <summary>Options that work only while this one is off.</summary>
    [Bound] private List<ControlGroup> m_negativeDepends = [];

    public string Id => m_id;

    protected Toggle Toggle => Require<Toggle>();

    protected override void OnCreate() => Refresh();

    /// <summary>Updates the toggle from the stored value.</summary>
    public virtual void Refresh()
    {
        // One that another option has switched off already stays so.
        Toggle.Value = GetValue() && Get<ControlGroup>() is not { Interactable: false };
        SetDependencies(Toggle.Value);
    }

    public bool GetValue() => ZorthOptions.GetBool(m_id);

    /// <summary>Stores what the player chose.</summary>
    public void OnValueChanged(bool value)
    {
        Toggle.Value = value;
        ZorthPrefs.SetBool(m_id, value);
        SetDependencies(value);
    }

    public void SetDependencies(bool value)
    {
        foreach (var group in m_depends)
            SetDependency(group, value);
        foreach (var group in m_negativeDepends)
            SetDependency(group, !value);
    }

    private static void SetDependency(ControlGroup group, bool enabled)
    {
        UIUtils.SetInteractable(group, enabled);
        UpdateCheckMarkStatus(group, enabled);
    }

    /// <summary>Shows a disabled toggle as switched off, whatever is stored, and an enabled one with its stored value.</summary>
    public static void UpdateCheckMarkStatus(ControlGroup group, bool enabled)
    {
        if (group.GetInChildren<OptionsToggle>(true) is { } option)
            option.Toggle.Value = enabled && option.GetValue();
    }
}
