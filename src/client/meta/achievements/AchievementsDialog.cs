using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Achievements;

/// <summary>The cabinet of medals. It opens at the group in which something waits.</summary>
public sealed class AchievementsDialog : Dialog
{
    private const int MostTold = 20;

    [Bound] private List<SceneObject> m_pages = [];

    [Door("achievements")]
    private static void Open() => Create().Show();

    public static AchievementsDialog Create() => GetInstance<AchievementsDialog>(DialogAssets.Require(nameof(AchievementsDialog)));

    protected override void OnEnable()
    {
        if (!IsBeingRestored)
            (m_pages.Find(page => page.Require<AchievementsDialogTab>().Waits) ?? CurrentTab?.Object ?? m_pages[0]).Active = true;
    }

    public override void Pushed()
    {
        static string Text(long value) => value.ToString(CultureInfo.InvariantCulture);
        var told = new Dictionary<string, string>
        {
            ["captain_level"] = Text(Captain.Level),
            ["pearl_balance"] = Text(ZorthResources.Get(ResourceType.Type.HC)),
            ["gold_balance"] = Text(ZorthResources.Get(ResourceType.Type.SC_ITEM)),
            ["sugar_balance"] = Text(ZorthResources.Get(ResourceType.Type.SC_CREW)),
        };
        foreach (var (i, id) in AchievementsController.GetUnclaimedAchievementsIDs().Take(MostTold).Index())
            told[$"claimable_achievement_{i}"] = Text(id);
        Analytics.Log("achievements_enter", told, true);
    }
}
