using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>Lets the player choose how many levels to buy at once.</summary>
public sealed class QuickTrainSelectionGroup : Behaviour
{
    private List<QuickTrainSelection> m_quickTrainSelections = [];

    /// <summary>Raised with the chosen number of levels.</summary>
    public ZorthEvent<int> ValueChanged { get; } = new();

    protected override void OnCreate() => PrepareSelectionButtons();

    public void PrepareSelectionButtons()
    {
        m_quickTrainSelections = Object.GetAllInChildren<QuickTrainSelection>();
        foreach (var selection in m_quickTrainSelections)
            selection.InternalGroup = this;
    }

    /// <summary>Selects the smallest number, and disables those above <paramref name="maxValue"/>.</summary>
    public void Reset(int maxValue)
    {
        if (m_quickTrainSelections.Count == 0)
            PrepareSelectionButtons();
        if (m_quickTrainSelections.Count == 0)
            return;
        SelectionClicked(m_quickTrainSelections[0]);
        foreach (var selection in m_quickTrainSelections)
            selection.SetEnabled(selection.Value <= maxValue);
    }

    public void SelectionClicked(QuickTrainSelection selection)
    {
        foreach (var other in m_quickTrainSelections)
            other.SetSelected(other == selection);
        ValueChanged.Invoke(selection.Value);
    }
}
