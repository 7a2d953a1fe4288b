/*
 * Queues a notification for a tier that the server has just reported as reached;
 * AchievementsController calls Show for each such message.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Achievements;

/// <summary>A notification that the player has reached a tier of an achievement.</summary>
public sealed class AchievementPopup : NotificationPopup
{
    [Bound] private Label m_name = null!;
    [Bound] private TextLocalizer m_desc = null!;
    [Bound] private AchievementMedal m_medal = null!;

    public static void Show(uint id, uint tier)
    {
        // The popup is made last, so that none is created during the tutorial or for a tier that
        // is missing or not enabled.
        if (Account.Current.IsInTutorial || AchievementEntry.Find(id, tier) is not { Status: AchievementRow.AchievementStatus.ENABLED } row
            || Make<AchievementPopup>(nameof(AchievementPopup)) is not { } popup)
            return;
        popup.m_name.SetText(() => Localization.Instance.Get(row.Name));
        popup.m_desc.SetTextAndArguments(row.Description, StringUtils.ToStringWithThousandSeparators(row.Requirement));
        // The medal lights one star per claimed tier. The reached tier is passed instead, so that
        // its star is lit although its reward is still unclaimed.
        popup.m_medal.Prepare(row, tier);
        popup.Enqueue();
    }
}
