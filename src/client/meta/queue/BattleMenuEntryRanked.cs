/*
 * Shows ranked battles as a menu entry and leads to their queue. Refresh redraws everything from
 * the captain's state and the configuration, when the entry is enabled, when infamy or season
 * change, and on the fleet and level changes that the base class listens to. While ranked battles
 * are locked, a lock with the needed level replaces the icon, the infamy and the season, and a
 * click explains the lock instead of queueing.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Queues;

/// <summary>The entry for ranked battles in the battle menu.</summary>
public sealed class BattleMenuEntryRanked : BattleMenuEntry
{
    [Bound] private Label m_infamy = null!;
    [Bound] private SceneObject m_infamyGroup = null!;
    [Bound] private SceneObject m_lockIcon = null!;
    [Bound] private Label m_lockLevel = null!;
    [Bound] private TextLocalizer m_lockInfo = null!;
    [Bound] private SceneObject m_icon = null!;
    [Bound] private SceneObject m_matchBonusTitle = null!;
    [Bound] private TextLocalizer m_matchBonusText = null!;
    [Bound] private SceneObject m_season = null!;
    [Bound] private CountdownTimer m_seasonEndTimer = null!;

    protected override uint? QueueID => null;

    protected override void OnEnable()
    {
        this.Listen(Captain.OnInfamyChanged, Refresh);
        this.Listen(Captain.OnSeasonChanged, Refresh);
        base.OnEnable();
    }

    protected override void Refresh()
    {
        // Must run before the season is handled below, as it updates what IsMateWaiting returns.
        base.Refresh();
        // A factor of 1 means no bonus and hides the title. A factor of 1.5 is shown as 1.5X, with
        // a point in every language.
        var factor = StaticData.GetConfigFloatOrDefault("REWARD_RANKED_BONUS_FACTOR", 1);
        m_matchBonusTitle.Active = factor != 1;
        m_matchBonusText.SetTextAndArguments("TXT_UPDATED_REWARDS", factor.ToString(CultureInfo.InvariantCulture) + "X");
        var isUnlocked = Captain.IsRankedGameModeUnlocked;
        m_infamy.Text = StringUtils.FormatInfamy(Captain.Infamy);
        m_infamyGroup.Active = Captain.Infamy != null && isUnlocked;
        // Used only for the label; whether the entry is locked comes from the captain's own flag
        // above.
        var level = StaticData.GetConfigIntOrDefault("INFAMY_ACTIVE_CAPTAIN_LEVEL", 5);
        m_lockLevel.Text = level.ToString(CultureInfo.InvariantCulture);
        m_lockInfo.SetArguments(level);
        m_lockIcon.Active = m_lockInfo.Object.Active = !isUnlocked;
        m_icon.Active = isUnlocked;
        m_season.Active = Captain.Season != null && isUnlocked && !IsMateWaiting;
        if (Captain.Season is { } season)
            m_seasonEndTimer.TargetFrame = season.EndFrame;
    }

    public void OnClick()
    {
        if (!Captain.IsRankedGameModeUnlocked)
        {
            FeatureLockedDialog.Create().PrepareRanked().Show();
            return;
        }
        DialogManager.Instance?.PopAllDialogs();
        // Without an event the queue is the one for ranked battles.
        Doors.Open("queue");
    }
}
