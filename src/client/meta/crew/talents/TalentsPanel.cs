using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>A crew member's way of talents: one for each level. The chosen one is described; at first that is the next.</summary>
public sealed class TalentsPanel : Behaviour
{
    /// <summary>Levels that are seen at a time.</summary>
    private const int Seen = 5;

    [Bound] private RecyclingScroll m_scrollRect = null!;
    [Bound] private TextLocalizer m_description = null!;

    /// <summary>What all talents of the chosen one's kind add up to, before it and with it.</summary>
    [Bound] private Label m_total = null!;

    private readonly List<CrewLevelRow> m_crewLevelRows = [];
    private readonly Dictionary<SceneObject, TalentEntry> m_entries = [];
    private CrewRow? m_row;
    private TalentIcon? m_currentSelection;
    private int m_bought;

    public TalentRow? SelectedTalent { get; private set; }

    /// <summary>The crew member's level that brings the chosen talent.</summary>
    public int SelectedTalentLevel { get; private set; }

    /// <summary>The levels that could be bought are lit up, and no talent is described.</summary>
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
        m_scrollRect.EntryTemplate.Rect.SetWidth(m_scrollRect.Viewport.Width / Seen);
        m_scrollRect.Prepare(m_crewLevelRows.Count);
        // Entries that stay where they are have shown somebody else.
        m_scrollRect.ForceUpdate(true);
        SetScroll();
        if (IsOn)
            StartRoutine(ScrollSoon());
    }

    /// <summary>The window has another shape.</summary>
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

    public void SetScroll()
    {
        if (m_row == null)
            return;
        // A tutorial points at what stands here.
        m_scrollRect.Horizontal = !Account.Current.IsInTutorial;
        // All that could be bought is seen.
        m_scrollRect.ScrollTo(CrewController.GetLevel(m_row.ID) + (m_bought > 0 ? Seen / 2 : 0));
        m_scrollRect.ForceUpdate(false);
    }

    /// <summary>The list gets its size in the next frame at the latest.</summary>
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
        entry.ShowBought(m_bought);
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

    /// <summary>Lights up the levels that could be bought at once.</summary>
    public void ShowBought(int levels)
    {
        if (m_bought == levels)
            return;
        m_bought = levels;
        foreach (var entry in m_entries.Values)
            entry.ShowBought(levels);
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
        var before = m_crewLevelRows.Count(row => row.Level < icon.LevelRow.Level && row.Talents[0] == icon.Talent.TalentID);
        m_total.SetText(() =>
        {
            var with = TalentIcon.ValueOf(icon.Talent, before + 1);
            return before == 0 ? with : $"{TalentIcon.ValueOf(icon.Talent, before)}  <color=soft>›</color>  <b>{with}</b>";
        });
    }

    public void RefreshTalentInfo(TalentRow talent)
    {
        var perk = talent.Type == Data.TalentType.Type.PERK ? CrewPerksRow.GetOrDefault(talent.PerkID.FirstOrDefault()) : null;
        m_description.SetTextAndArguments(talent.TalentDescription, perk?.GetDisplayValue() ?? 0, new LocalizedText(perk?.SkillGroupName),
            new LocalizedText(talent.IconDescription), 0, talent.SCCrewBonus, talent.SCItemBonus);
    }
}
