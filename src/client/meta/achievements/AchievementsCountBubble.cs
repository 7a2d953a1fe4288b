using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Achievements;

/// <summary>A badge with the number of achievements whose reward can be claimed, in one group or in all.</summary>
public sealed class AchievementsCountBubble : CountBubble
{
    [Bound] private Achievement.Group m_group;

    protected override void OnCreate()
    {
        base.OnCreate();
        Refresh();
    }

    protected internal override void RegisterListeners()
    {
        UnregisterListeners();
        AchievementsController.OnChanged.AddListener(Refresh);
    }

    protected internal override void UnregisterListeners() => AchievementsController.OnChanged.RemoveListener(Refresh);

    private void Refresh() => Count = AchievementsController.CountUnclaimedAchievements(m_group == 0 ? null : m_group);
}
