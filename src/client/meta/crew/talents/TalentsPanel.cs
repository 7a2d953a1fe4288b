using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>Lists a crew member's talents, one for each level, and describes the selected one. At first that is the next one.</summary>
public sealed class TalentsPanel : Behaviour
{
    /// <summary>The number of levels that are visible at the same time.</summary>
    private const int VisibleLevels = 5;

    [Bound] private RecyclingScroll m_scrollRect = null!;
    [Bound] private TextLocalizer m_description = null!;

    /// <summary>The total bonus of all talents like the selected one, without it and with it. If the crew member has it, the bonus that there is.</summary>
    [Bound] private Label m_total = null!;

    private readonly List<CrewLevelRow> m_crewLevelRows = [];
    private readonly Dictionary<SceneObject, TalentEntry> m_entries = [];
    private CrewRow? m_row;
    private TalentIcon? m_currentSelection;
    private int m_bought;

    public TalentRow? SelectedTalent { get; private set; }

    /// <summary>The crew member's level that brings the selected talent.</summary>
    public int SelectedTalentLevel { get; private set; }

    /// <summary>Whether several levels are about to be bought. Then no talent is highlighted as selected.</summary>
    public bool IsBuying => m_bought > 0;

    protected override void OnEnable()
    {
        m_scrollRect.OnPopulate += PopulateEntry;
        AtEnd(() => m_scrollRect.OnPopulate -= PopulateEntry);
        if (m_row != null)
            Prepare(m_row);
    }

    public void Prepare(CrewRow row)
    {
        m_row = row;
        m_crewLevelRows.Clear();
        m_crewLevelRows.AddRange(StaticData.CrewLevels.Where(level => level.IDText == row.IDText));
        SelectNext();
        m_scrollRect.EntryTemplate.Rect.SetWidth(m_scrollRect.Viewport.Width / VisibleLevels);
        m_scrollRect.Prepare(m_crewLevelRows.Count);
        // Entries that keep their place still show another crew member.
        m_scrollRect.ForceUpdate(true);
        SetScroll();
        if (IsOn)
            StartRoutine(ScrollSoon());
    }

    /// <summary>Called when the window's size has changed.</summary>
    protected override void OnRectChanged()
    {
        if (m_row != null && IsOn)
            Prepare(m_row);
    }

    private void SelectNext()
    {
        SelectedTalentLevel = m_row == null ? 0 : Math.Min(CrewController.GetLevel(m_row.ID) + 1, CrewController.GetMaxLevel(m_row.ID));
        m_currentSelection = null;
    }

    /// <summary>Scrolls to the crew member's current level.</summary>
    public void SetScroll()
    {
        if (m_row == null)
            return;
        // Not during a tutorial, which points at an entry.
        m_scrollRect.Horizontal = !Account.Current.IsInTutorial;
        // So that all levels which are to be bought are visible.
        m_scrollRect.ScrollTo(CrewController.GetLevel(m_row.ID) + (m_bought > 0 ? VisibleLevels / 2 : 0));
        m_scrollRect.ForceUpdate(false);
    }

    /// <summary>Scrolls once more in the next frame, when the list's size is known.</summary>
    private IEnumerator ScrollSoon()
    {
        yield return null;
        SetScroll();
    }

    public void PopulateEntry(SceneObject go, int index)
    {
        if (m_row == null || index >= m_crewLevelRows.Count)
            return;
        var entry = go.Require<TalentEntry>();
        entry.Prepare(this, m_row, m_crewLevelRows[index]);
        entry.PreviewLevels(m_bought);
        m_entries[go] = entry;
        if (m_currentSelection == null && entry.Icon.LevelRow.Level == SelectedTalentLevel)
            SelectTalent(entry.Icon);
    }

    public void Refresh()
    {
        SelectNext();
        foreach (var (go, entry) in m_entries)
        {
            if (!go.Active)
                continue;
            if (entry.Icon.LevelRow.Level == SelectedTalentLevel)
                SelectTalent(entry.Icon);
            entry.RefreshIconStates();
        }
        SetScroll();
        if (IsOn)
            StartRoutine(ScrollSoon());
    }

    /// <summary>Highlights the levels that are about to be bought.</summary>
    /// <param name="levels">Their number; 0 for none.</param>
    public void PreviewLevels(int levels)
    {
        if (m_bought == levels)
            return;
        m_bought = levels;
        foreach (var entry in m_entries.Values)
            entry.PreviewLevels(levels);
        SetScroll();
    }

    public void SelectTalent(TalentIcon? icon)
    {
        if (m_currentSelection != icon && m_currentSelection.IsAlive())
            m_currentSelection.Select(false);
        if (icon != null)
            (SelectedTalent, SelectedTalentLevel) = (icon.Talent, icon.LevelRow.Level);
        if (m_currentSelection != icon)
        {
            m_currentSelection = icon;
            icon?.Select(true);
        }
        RefreshTalentInfo(m_currentSelection);
    }

    public void RefreshTalentInfo(TalentIcon? icon)
    {
        if (icon == null)
        {
            m_description.TextID = "";
            m_total.Text = "";
            return;
        }
        RefreshTalentInfo(icon.Talent);
        var own = m_row == null ? 0 : CrewController.GetLevel(m_row.ID);
        var isOwned = icon.LevelRow.Level <= own;
        var before = m_crewLevelRows.Count(row => (isOwned ? row.Level <= own : row.Level < icon.LevelRow.Level) && row.Talents[0] == icon.Talent.TalentID);
        m_total.SetText(() =>
        {
            var now = TalentIcon.ValueOf(icon.Talent, before);
            if (isOwned)
                return now;
            var with = TalentIcon.ValueOf(icon.Talent, before + 1);
            return before == 0 ? with : $"{now}  <color=soft>›</color>  <b>{with}</b>";
        });
    }

    public void RefreshTalentInfo(TalentRow talent)
    {
        var perk = talent.Type == Data.TalentType.Type.PERK ? CrewPerksRow.GetOrDefault(talent.PerkID.FirstOrDefault()) : null;
        m_description.SetTextAndArguments(talent.TalentDescription, perk?.GetDisplayValue() ?? 0, new LocalizedText(perk?.SkillGroupName),
            new LocalizedText(talent.IconDescription), 0, talent.SCCrewBonus, talent.SCItemBonus);
    }
}
