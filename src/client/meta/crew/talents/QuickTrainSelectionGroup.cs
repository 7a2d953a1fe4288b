using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>The choice of how many levels to buy at once.</summary>
public sealed class QuickTrainSelectionGroup : Behaviour
{
    private List<QuickTrainSelection> m_quickTrainSelections = [];

    /// <summary>With the number of levels.</summary>
    public ZorthEvent<int> ValueChanged { get; } = new();

    protected override void OnCreate() => PrepareSelectionButtons();

    public void PrepareSelectionButtons()
    {
        m_quickTrainSelections = Object.GetAllInChildren<QuickTrainSelection>();
        foreach (var selection in m_quickTrainSelections)
            selection.InternalGroup = this;
    }

    /// <summary>Chooses the smallest number, and greys out what is too much.</summary>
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
