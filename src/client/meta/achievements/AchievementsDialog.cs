/*
 * Chooses the page that the achievements dialog starts with and logs each opening with the
 * player's level, balances and claimable achievements. The pages fill themselves; the dialog only
 * activates one of them and asks their tabs whether they have something to claim.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Achievements;

/// <summary>The dialog with all achievements. It opens at the first group with a reward to claim.</summary>
public sealed class AchievementsDialog : Dialog
{
    private const int MaxLoggedIds = 20;

    [Bound] private List<SceneObject> m_pages = [];

    [Door("achievements")]
    private static void Open() => Create().Show();

    public static AchievementsDialog Create() => GetInstance<AchievementsDialog>(DialogAssets.Require(nameof(AchievementsDialog)));

    protected override void OnEnable()
    {
        // Without a claimable reward the current tab's page is kept, and the first page is the
        // last resort, so the list must not be empty. A dialog that is being restored skips the
        // choice.
        if (!IsBeingRestored)
            (m_pages.Find(page => page.Require<AchievementsDialogTab>().HasClaimable) ?? CurrentTab?.Object ?? m_pages[0]).Active = true;
    }

    public override void Pushed()
    {
        static string Text(long value) => value.ToString(CultureInfo.InvariantCulture);
        var parameters = new Dictionary<string, string>
        {
            ["captain_level"] = Text(Captain.Level),
            ["pearl_balance"] = Text(ZorthResources.Get(ResourceType.Type.HC)),
            ["gold_balance"] = Text(ZorthResources.Get(ResourceType.Type.SC_ITEM)),
            ["sugar_balance"] = Text(ZorthResources.Get(ResourceType.Type.SC_CREW)),
        };
        // Each id gets its own numbered key, from claimable_achievement_0 up to
        // claimable_achievement_19, which bounds the size of the event.
        foreach (var (i, id) in AchievementsController.GetUnclaimedAchievementsIDs().Take(MaxLoggedIds).Index())
            parameters[$"claimable_achievement_{i}"] = Text(id);
        Analytics.Log("achievements_enter", parameters, true);
    }
}
