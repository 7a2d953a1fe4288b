using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Achievements;

/// <summary>A page with one group of achievements: first those with a reward to claim, then by their progress, at last the complete ones.</summary>
public sealed class AchievementsDialogTab : DialogTab
{
    [Bound] private Achievement.Group m_group;
    [Bound] private RecyclingScroll m_scrollRect = null!;
    [Bound] private TextLocalizer m_counter = null!;
    private List<uint> m_achievements = [];
    private float m_oldScrollPosition = 1;

    /// <summary>How many achievements of a group are complete, and how many there are.</summary>
    public static (int Done, int All) Count(Achievement.Group group)
    {
        var ids = IdsOf(group).ToList();
        return (ids.Count(IsDone), ids.Count);
    }

    /// <summary>Whether the group has a reward to claim.</summary>
    public bool HasClaimable => AchievementsController.HasUnclaimedAchievements(m_group);

    private static IEnumerable<uint> IdsOf(Achievement.Group group) =>
        StaticData.Achievements.Where(row => row.Group == group && row.Status == AchievementRow.AchievementStatus.ENABLED).OrderBy(row => row.Order).Select(row => row.ID).Distinct();

    private static bool IsDone(uint id) => AchievementEntry.Find(id, AchievementsController.GetAchievementStatus(id).Claimed + 1) == null;

    protected override void OnCreate() => m_scrollRect.OnPopulate += (entry, i) => entry.Require<AchievementEntry>().Prepare(m_achievements[i]);

    protected override void OnEnable()
    {
        base.OnEnable();
        m_achievements = [.. IdsOf(m_group).OrderBy(SortKey)];
        m_scrollRect.Prepare(m_achievements.Count);
        m_scrollRect.VerticalPosition = m_oldScrollPosition;
        this.Listen(AchievementsController.OnChanged, Refresh);
        Refresh();
    }

    protected override void OnDisable()
    {
        m_oldScrollPosition = m_scrollRect.VerticalPosition;
        base.OnDisable();
    }

    /// <summary>A number to sort by: -1 with a reward to claim, 2 if complete, in between by what is missing for the next tier.</summary>
    private static float SortKey(uint id)
    {
        var status = AchievementsController.GetAchievementStatus(id);
        if (AchievementEntry.Find(id, status.Claimed + 1) is not { } next)
            return 2;
        return status.Claimed < status.Tier ? -1 : 1 - status.Progress / (float)next.Requirement;
    }

    private void Refresh()
    {
        var (done, all) = Count(m_group);
        m_counter.SetArguments(done, all);
    }
}
