using Zorth.Client.Accounts;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>The screen with the crew members, their talents and their training. Behind it they stand on a pier in the harbour.</summary>
public sealed class CrewUI : SingletonBehaviour<CrewUI>
{
    [Bound] private SceneObject m_crewButtonPrefab = null!;
    [Bound] private SceneObject m_layoutGroup = null!;
    [Bound] private CrewPanel m_crewMemberPanel = null!;
    [Bound] private TalentsPanel m_talentPanel = null!;
    private readonly List<CrewButton> m_buttons = [];
    private CrewPier? m_talents3D;
    private CrewRow? m_current;

    /// <summary>All crew members, in the order in which they are shown.</summary>
    public static IEnumerable<CrewRow> Members => StaticData.Crew.Where(row => !row.Obsolete).OrderBy(row => row.Order ?? int.MinValue);

    protected override void OnCreate()
    {
        base.OnCreate();
        m_talents3D = Scenes.FindOne<CrewPier>(true);
        foreach (var row in Members)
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
        ShowPier(true);
        if (CrewController.Crew == null)
            return;
        if (m_current != null)
            Refresh();
        else if ((m_buttons.Find(button => CrewController.IsTraining(button.Row.ID)) ?? m_buttons.FirstOrDefault()) is { } first)
        {
            first.Clicked();
            // In a narrow window the button may lie outside the visible part.
            if (m_layoutGroup.GetInParents<ScrollView>() is { } scroll)
                scroll.HorizontalPosition = m_buttons.IndexOf(first) / Math.Max(1f, m_buttons.Count - 1);
        }
    }

    protected override void OnDisable() => ShowPier(false);

    private void ShowPier(bool show)
    {
        if (m_talents3D.IsAlive())
            m_talents3D.Object.Active = show;
    }

    public void Select(CrewRow row)
    {
        m_current = row;
        m_crewMemberPanel.Prepare(row);
        m_talentPanel.Prepare(row);
        if (m_talents3D.IsAlive())
            m_talents3D.Choose(row.ID);
    }

    public void Refresh()
    {
        if (m_current == null)
        {
            // The server has sent the crew only after the screen was opened.
            if (CrewController.Crew != null)
                m_buttons.FirstOrDefault()?.Clicked();
            return;
        }
        m_crewMemberPanel.Refresh();
        m_talentPanel.Refresh();
        foreach (var button in m_buttons)
            button.Refresh();
    }
}
