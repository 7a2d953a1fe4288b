/*
 * Plays through the achievements dialog with messages that stand in for the server's. The steps
 * build on each other: the first message sets levels and claims, a tap fetches the one open tier
 * of the Combat page, and later messages open another tier and a map. The tier that is left
 * unfetched is what the last step relies on when the cabinet is opened again.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Achievements;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Achievement = Zorth.Proto.Achievement;

namespace Zorth.Scenes;

/// <summary>The cabinet of medals: a tier is fetched, another is reached meanwhile, and a new map opens with the rating.</summary>
public sealed class AchievementScreen : GameScene
{
    /// <summary>
    /// Throws if the table has no row of that name.
    /// </summary>
    private static uint IdOf(string name) => StaticData.Achievements.First(row => row.IDText == name).ID;

    /// <summary>
    /// A level above the claimed number means a tier waits to be fetched: SINKER with 3 and 2 has
    /// one, WINS with 2 and 2 has none.
    /// </summary>
    private static Achievement Make(string name, uint level, uint claimed, ulong progress) => new() { id = IdOf(name), level = level, rewards_claimed = claimed, progress = progress };

    protected override void Play()
    {
        Listen<AchievementsController>();
        Account.Current.IsMapShown = true;
        foreach (var (type, amount) in new[] { (ResourceType.Type.SC_ITEM, 870), (ResourceType.Type.SC_CREW, 630), (ResourceType.Type.HC, 1240) })
            ZorthResources.Set(type, amount);
        Captain.Level = 17;
        var data = new AchievementData();
        data.achievements.AddRange([
            Make("SINKER", 3, 2, 162), Make("GUNSMOKE", 2, 2, 1_412_300), Make("WINS", 2, 2, 87), Make("BATTLES", 2, 2, 151), Make("MENDER", 1, 1, 21_700), Make("STANDARD", 3, 3, 41),
            Make("DOUBLE", 2, 1, 12), Make("FIRST_HIT", 1, 0, 3), Make("INFAMY", 2, 2, 290), Make("WEAPON_TORPEDO", 1, 1, 64_000),
        ]);
        const string hall = "AchievementsDialog/Hall/";
        // Looks the list up anew at every call, so a step sees the entries as they are then. It
        // needs the dialog to be open.
        SceneObject Shelf(int i) => ((RecyclingScroll)Dialogs.Find(hall + "Cabinet/Pages/Combat/List")!.Require<ScrollView>()).Entries[i];
        Then("the server tells", () => Tell(data));
        Then("open the cabinet", () => AchievementsDialog.Create().Show(), 0.5f);
        ThenSee("where something waits", () => Dialogs.Find(hall + "Cabinet/Pages/Combat")!.Active);
        ThenSee("what can be fetched stands first", () => Shelf(0).Find("Claim")!.Active && !Shelf(1).Find("Claim")!.Active);
        Then("fetch it", () => Tap(Shelf(0).Find("Claim")!));
        // A count of 0 after one tap holds because a single tier waited in this group. Another
        // unclaimed one there in the data above would break this step and the count of 1 below.
        ThenSee("the next tier shows", () => !Shelf(0).Find("Claim")!.Active && AchievementsController.CountUnclaimedAchievements(Data.Achievement.Group.COMBAT) == 0);
        // WINS has 2 tiers claimed, so reaching tier 3 leaves 1 to fetch.
        Then("another tier is reached", () => Tell(new AchievementUnlocked { id = IdOf("WINS"), tier = 3 }), 0.8f);
        ThenSee("it can be fetched", () => AchievementsController.CountUnclaimedAchievements(Data.Achievement.Group.COMBAT) == 1);
        Then("the rating opens a map", () => Tell(new AchievementProgress { achievement_id = AchievementRow.BestInfamy, progress = 400 }), 0.5f);
        ThenTap("MapUnlockedDialog/Ok");
        ThenSee("the cabinet again", () => Manager.TopMostDialog is AchievementsDialog);
        // Leaves the cabinet on a page where it wouldn't open by itself, so the last check proves
        // that the page is chosen anew and not remembered.
        Then("another page", () => Dialogs.Find(hall + "Cabinet/Pages/Weapons")!.Active = true);
        Then("and away", Manager.PopAllDialogs);
        Then("open it later", () => AchievementsDialog.Create().Show(), 0.5f);
        ThenSee("again where something waits", () => Dialogs.Find(hall + "Cabinet/Pages/Combat")!.Active && !Dialogs.Find(hall + "Cabinet/Pages/Weapons")!.Active);
    }
}
