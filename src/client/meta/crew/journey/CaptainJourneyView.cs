/*
 * Shows the player's place among the levels and keeps a list of levels and a list of rewards side
 * by side in step. OnCreate sizes the padding and fills both lists through the populate handlers,
 * and OnEnable then fills the header and brings both lists to the player's level. Scroll positions
 * run from 0 at level 1 to 1 at the last level. The two scroll handlers let the list that was
 * dragged last move the other one.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>Two scrolling lists: all player levels, and below them the rewards of each. Scrolling one of them moves the other.</summary>
public sealed class CaptainJourneyView : Behaviour
{
    [Bound] private RectTransform m_arrow = null!;
    [Bound] private RecyclingScroll m_captainLevels = null!;
    [Bound] private SnappingScroll m_topScroll = null!;
    [Bound] private RecyclingScroll m_captainLevelUpRewards = null!;
    [Bound] private SnappingScroll m_bottomScroll = null!;
    [Bound] private RectTransform m_captainLevelsLeftPadding = null!;
    [Bound] private RectTransform m_captainLevelsRightPadding = null!;
    /// <summary>
    /// This field and those below may be unset, and the code skips them then. Without
    /// m_nextLevelGroup the whole of ShowNextLevel is skipped, the tooltip included.
    /// </summary>
    [Bound] private Label? m_captainLevel;
    [Bound] private CaptainIcon? m_captainIcon;
    [Bound] private SceneObject? m_nextLevelGroup;
    [Bound] private TextLocalizer? m_nextLevelXP;
    [Bound] private Gauge? m_nextLevelBar;
    [Bound] private ToolTip? m_captainLevelToolTip;

    private static int Count => StaticData.Captain.Count;

    protected override void OnCreate()
    {
        // With space at both ends, the first and the last level can be scrolled to the arrow, too.
        var (view, entry) = (m_captainLevels.Viewport.Width, m_captainLevels.EntryTemplate.Rect.Width);
        // The arrow's x within the viewport. With a view of 1000, entries of 200 and an arrow
        // anchored at 0.5 without an offset, this is 500, and both paddings become 400.
        var centre = m_arrow.AnchoredPosition.X + (m_arrow.AnchorMin.X + m_arrow.AnchorMax.X) * 0.5f * view;
        m_captainLevelsLeftPadding.SetWidth(MathF.Truncate(centre - entry / 2));
        m_captainLevelsRightPadding.SetWidth(MathF.Truncate(view - centre - entry / 2));
        m_topScroll.FakeChildCount = m_bottomScroll.FakeChildCount = Count;
        // The handlers are attached before Prepare, so that entries filled during that call reach
        // them.
        m_captainLevels.OnPopulate += OnPopulateLevel;
        m_captainLevelUpRewards.OnPopulate += OnPopulateLevelRewards;
        m_captainLevels.Prepare(Count);
        m_captainLevelUpRewards.Prepare(Count);
    }

    protected override void OnDestroy()
    {
        m_captainLevels.OnPopulate -= OnPopulateLevel;
        m_captainLevelUpRewards.OnPopulate -= OnPopulateLevelRewards;
    }

    protected override void OnEnable()
    {
        if (m_captainLevel != null)
            m_captainLevel.Text = Captain.Level.ToString(System.Globalization.CultureInfo.InvariantCulture);
        m_captainIcon?.Prepare(Captain.Badge);
        if (m_nextLevelGroup != null)
            ShowNextLevel(m_nextLevelGroup);
        // Maps levels 1 to Count onto 0 to 1: with 11 levels, level 6 gives 0.5.
        var at = (Captain.Level - 1f) / (Count - 1);
        m_bottomScroll.ScrollTo(at, true, false);
        m_topScroll.ScrollTo(at, true, false);
        m_captainLevels.ForceUpdate(false);
        // Sizes the entries for the position just set, without waiting for a scroll.
        OnLevelsScroll();
        this.Listen(Captain.OnCaptainLevelChanged, OnCaptainLevelChanged);
    }

    private void ShowNextLevel(SceneObject group)
    {
        var isHighest = CrewController.IsCaptainMaxLevel(Captain.Level);
        group.Active = !isHighest;
        var missing = 0u;
        if (!isHighest)
        {
            var (xp, need) = (CrewController.CaptainXP(Captain.Level), CrewController.CaptainXPMax(Captain.Level));
            m_nextLevelXP?.SetArguments(xp, need);
            // A need of 0 shows a full bar and avoids a division by zero.
            m_nextLevelBar?.Jump(need == 0 ? 1 : (float)xp / need);
            // The values are unsigned, so Min keeps the difference from wrapping round when the XP
            // exceeds the need.
            missing = need - Math.Min(xp, need);
        }
        var points = ZorthResources.Get(ResourceType.Type.SEASON_POINT);
        // Null if there is no such badge level. The patterns below then fail and toBadge stays 0.
        BadgeLevelRow? Badge(uint level) => StaticData.BadgeLevels.FirstOrDefault(row => row.BadgeLevel == level);
        // Nobody gets a special badge for points.
        var toBadge = Badge(Captain.Badge) is { Special: false } && Badge(Captain.Badge + 1) is { Special: false } next ? (long)next.MinSeasonPoints - points : 0;
        m_captainLevelToolTip?.SetArguments(Captain.Level, missing, points, toBadge);
    }

    public void OnCaptainLevelChanged() => m_captainLevels.ForceUpdate(true);

    /// <summary>
    /// Null outside the table, which is how the first and the last entry learn that they lack a
    /// neighbour.
    /// </summary>
    private static CaptainRow? RowAt(int index) => index >= 0 && index < Count ? StaticData.Captain[index] : null;

    public void OnPopulateLevel(SceneObject go, int index) => go.Require<CaptainLevelScrollEntry>().Prepare(RowAt(index)!, RowAt(index - 1), RowAt(index + 1), m_topScroll);

    public void OnPopulateLevelRewards(SceneObject go, int index) => go.Require<CaptainLevelUpRewards>().Prepare(RowAt(index)!);

    /// <summary>Enlarges the level at the arrow.</summary>
    public void OnLevelsScroll()
    {
        // The level at the arrow as a fractional index. With 11 levels and a scroll position of
        // 0.25 it is 2.5, so levels 3 and 4 both get 0.5 and the others 0. This relies on LevelID
        // being the index plus 1.
        var position = Math.Clamp(m_captainLevels.HorizontalPosition, 0, 1) * (Count - 1);
        foreach (var entry in m_captainLevels.Entries)
        {
            if (entry.Active && entry.Get<CaptainLevelScrollEntry>() is { CaptainRow: { } row } level)
                level.SetSelected(Math.Clamp(1 - Math.Abs(row.LevelID - 1 - position), 0, 1));
        }
        // Only the list dragged last leads. Without this check, each list's handler would push the
        // other one back.
        if (m_topScroll.Dragging || m_topScroll.LastDragTime > m_bottomScroll.LastDragTime)
            m_bottomScroll.ScrollTo(m_captainLevels.HorizontalPosition, true, false);
    }

    public void OnLevelRewardsScroll()
    {
        if (m_bottomScroll.Dragging || m_bottomScroll.LastDragTime > m_topScroll.LastDragTime)
            m_topScroll.ScrollTo(m_captainLevelUpRewards.HorizontalPosition, true, false);
    }

    /// <summary>Scrolls to the player's next level.</summary>
    public void ScrollToNextLevel() => ScrollTo((int)Captain.Level + 1);

    /// <summary>
    /// Expects a level from 1 to Count. CaptainLevelUpDialog checks for the highest level before it
    /// asks for the next one.
    /// </summary>
    public void ScrollTo(int level)
    {
        var at = (level - 1f) / (Count - 1);
        m_topScroll.ScrollTo(at, false, false);
        m_bottomScroll.ScrollTo(at, false, false);
    }

    /// <summary>Updates all levels, after the player has reached a new one.</summary>
    public void UpdateLevels() => m_captainLevels.ForceUpdate(true);
}
