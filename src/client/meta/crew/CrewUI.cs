using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The officers: who they are, what they add, and their training.</summary>
public sealed class CrewUI : SingletonBehaviour<CrewUI>
{
    [Bound] private SceneObject m_crewButtonPrefab = null!;
    [Bound] private SceneObject m_layoutGroup = null!;
    [Bound] private CrewPanel m_crewMemberPanel = null!;
    [Bound] private TalentsPanel m_talentPanel = null!;
    private readonly List<CrewButton> m_buttons = [];
    private CrewRow? m_current;

    protected override void OnCreate()
    {
        base.OnCreate();
        foreach (var row in StaticData.Crew.Where(row => !row.Obsolete).OrderBy(row => row.Order ?? int.MinValue))
        {
            var button = m_crewButtonPrefab.Copy(m_layoutGroup).Require<CrewButton>();
            button.Prepare(row);
            m_buttons.Add(button);
        }
    }

    protected override void OnEnable()
    {
        this.Listen(CrewController.OnChanged, Refresh);
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        if (CrewController.Crew == null)
            return;
        if (m_current != null)
            Refresh();
        else if ((m_buttons.Find(button => CrewController.IsTraining(button.Row.ID)) ?? m_buttons.FirstOrDefault()) is { } first)
            first.Clicked();
    }

    public void Select(CrewRow row)
    {
        m_current = row;
        m_crewMemberPanel.Prepare(row);
        m_talentPanel.Prepare(row);
    }

    public void Refresh()
    {
        if (m_current == null)
            return;
        m_crewMemberPanel.Refresh();
        m_talentPanel.Refresh();
        foreach (var button in m_buttons)
            button.Refresh();
    }

    /// <summary>Back to the harbour.</summary>
    public void Close()
    {
        if (GetInParents<HubView>() is { } view)
            view.Object.Active = false;
        DialogManager.Instance?.PopAllDialogs();
    }
}
