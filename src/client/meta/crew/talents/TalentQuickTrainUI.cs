/*
 * Sells several levels of one crew member in a single purchase. Refresh stores the row and resets
 * the selection group to the number of steps possible for it; each ValueChanged event then updates
 * the stored steps, the price, the XP and the highlighted levels in the talents panel. Activating
 * the object hides the crew member's panel and deactivating it brings that back, so confirming and
 * cancelling both just switch the object off.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>Lets the player buy several levels of a crew member at once. Replaces the crew member's panel while it is shown.</summary>
public sealed class TalentQuickTrainUI : Behaviour
{
    [Bound] private QuickTrainSelectionGroup m_quickTrainSelectionGroup = null!;
    [Bound] private TextLocalizer m_upgradeValueText = null!;
    [Bound] private PriceLabel m_priceText = null!;
    [Bound] private CaptainIcon m_captainIcon = null!;
    [Bound] private TextLocalizer m_captainXP = null!;
    [Bound] private List<SceneObject> m_uiToHideIfDisabled = [];

    /// <summary>The crew member's panel, which is hidden meanwhile.</summary>
    [Bound] private SceneObject m_front = null!;

    [Bound] private TalentsPanel m_talents = null!;
    private CrewRow? m_row;
    private int m_upgradeSteps;

    public static bool IsOffered => CrewTrainingCosts.IsQuickOffered(Captain.Level);

    protected override void OnCreate() => m_quickTrainSelectionGroup.ValueChanged.AddListener(SelectionValueChanged);

    protected override void OnDestroy() => m_quickTrainSelectionGroup.ValueChanged.RemoveListener(SelectionValueChanged);

    protected override void OnEnable()
    {
        ShowInsteadOfPanel(true);
        if (!IsOffered)
            Object.Active = false;
        Refresh(m_row);
    }

    protected override void OnDisable() => ShowInsteadOfPanel(false);

    private void ShowInsteadOfPanel(bool isShown)
    {
        m_front.Active = !isShown;
        // Passing 0 ends the highlighting without clearing m_upgradeSteps, which the next
        // activation passes on again.
        m_talents.PreviewLevels(isShown ? m_upgradeSteps : 0);
    }

    public void Refresh(CrewRow? row)
    {
        m_row = row;
        if (row == null)
            return;
        SetEnabled(CrewController.CanQuickTrain(row.ID));
        m_quickTrainSelectionGroup.Reset(CrewController.MaxQuickTrainSteps(row.ID));
    }

    public void SetEnabled(bool enabled)
    {
        foreach (var part in m_uiToHideIfDisabled)
            part.Active = enabled;
    }

    public void SelectionValueChanged(int value)
    {
        // A value above the crew member's current maximum is ignored as a whole: with a maximum of
        // 4, a 5 leaves the stored steps, the price and the XP as they were.
        if (m_row is not { } row || CrewController.MaxQuickTrainSteps(row.ID) < value)
            return;
        m_upgradeSteps = value;
        m_upgradeValueText.SetArguments(value);
        m_priceText.Prepare(CrewController.GetQuickTrainPriceHC(row.ID, value), ResourceType.Type.HC, overrideColor: true);
        m_captainIcon.Prepare(Captain.Badge);
        m_captainXP.SetArguments(CrewController.GetQuickTrainXP(row.ID, value));
        // While this panel is hidden the list must not highlight levels; OnEnable hands over the
        // stored steps later.
        if (Object.ActiveInScene)
            m_talents.PreviewLevels(value);
    }

    public void QuickTrainClicked()
    {
        // Closing this panel resets the selection.
        var steps = m_upgradeSteps;
        Object.Active = false;
        if (m_row != null)
            CrewController.QuickTrain(m_row, steps);
    }

    public void CancelClicked() => Object.Active = false;
}
