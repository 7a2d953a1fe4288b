/*
 * Shows a name with an on or off picture and runs an action when clicked. DebugMenu makes a button
 * for an entry and calls Prepare first, since OnClick needs the action.
 */
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>One switch or action in the developers' console.</summary>
public sealed class DebugButton : Behaviour
{
    [Bound] private Sprite m_active = null!;
    [Bound] private Sprite m_deactive = null!;
    [Bound] private Label m_name = null!;
    [Bound] private Image m_image = null!;
    private Func<bool, bool> m_action = null!;
    private bool m_state;

    public string Name { get => m_name.Text; set => m_name.Text = value; }

    /// <summary>
    /// Setting it changes state and picture without running the action.
    /// </summary>
    public bool ActiveState
    {
        get => m_state;
        set
        {
            m_state = value;
            m_image.Sprite = value ? m_active : m_deactive;
        }
    }

    public void Prepare(string name, Func<bool, bool> action, bool state) => Prepare(() => name, action, state);

    public void Prepare(Func<string> name, Func<bool, bool> action, bool state)
    {
        m_action = action;
        m_name.SetText(name);
        ActiveState = state;
    }

    /// <summary>
    /// The action receives the opposite state, but its answer is what is shown: entries of
    /// DebugMenu.AddAction return true, so their button shows on after a click.
    /// </summary>
    public void OnClick() => ActiveState = m_action(!m_state);
}
