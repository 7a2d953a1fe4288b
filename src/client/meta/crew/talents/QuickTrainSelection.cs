/*
 * Represents one choice of a level count and passes clicks to its QuickTrainSelectionGroup, which
 * decides the selection and calls back SetSelected and SetEnabled.
 */
using System.Globalization;
using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>A button that selects how many levels are bought at once.</summary>
public sealed class QuickTrainSelection : Behaviour
{
    [Bound] private int m_value;
    [Bound] private Button m_button = null!;
    [Bound] private SceneObject m_highlight = null!;
    [Bound] private SceneObject m_glow = null!;
    [Bound] private SceneObject m_disabledMask = null!;
    [Bound] private Label m_text = null!;

    public int Value => m_value;

    /// <summary>
    /// Set by the group when it collects its buttons; until then, clicks do nothing.
    /// </summary>
    public QuickTrainSelectionGroup? InternalGroup { get; set; }

    /// <summary>
    /// A value of 5 is shown as +5.
    /// </summary>
    protected override void OnCreate() => m_text.Text = m_value.ToString("+0", CultureInfo.InvariantCulture);

    public void SetEnabled(bool enabled)
    {
        m_disabledMask.Active = !enabled;
        m_button.Interactable = enabled;
    }

    public void SetSelected(bool selected)
    {
        m_highlight.Active = selected;
        m_glow.Active = !selected;
    }

    public void Clicked() => InternalGroup?.SelectionClicked(this);
}
