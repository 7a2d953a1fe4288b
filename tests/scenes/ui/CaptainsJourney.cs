/*
 * Opens the captain's journey dialog for a captain of level 4, then the level-up dialog, and last
 * the journey again at the highest level and badge. Play sets the captain's state first and lines
 * up steps that tap, press Escape and check. Entry and Size measure the level plates in whatever
 * dialog is topmost, so they need one that holds such entries.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Crews;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>What each captain level brings: from the harbour, and after a new level.</summary>
public sealed class CaptainsJourney : GameScene
{
    /// <summary>
    /// Gives null when the topmost dialog has no entry for the level; with no dialog open it
    /// throws.
    /// </summary>
    private static CaptainLevelScrollEntry? Entry(int level) => Manager.TopMostDialog!.Object.GetAllInChildren<CaptainLevelScrollEntry>()
        .Find(entry => entry.CaptainRow?.LevelID == level);

    private static float Size(int level) => Entry(level)!.Object.Find("Plate")!.Transform.LocalScale.X;

    protected override void Play()
    {
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 20);
        // Puts the captain 30 % of the way from level 4 to 5: the list counts from zero, so
        // Captain[4] is the fifth row.
        var below = StaticData.Captain.Where(row => row.LevelID <= 4).Sum(row => row.XPReq);
        (Captain.Level, Captain.XP, Captain.Badge) = (4, (uint)(below + 0.3 * StaticData.Captain[4].XPReq), 2);

        Then("the journey", () => CaptainJourneyDialog.Create().Show(), 0.6f);
        ThenSee("the own level is under the arrow", () => Math.Abs(Size(4) - 1.4f) < 0.01f && Math.Abs(Size(5) - 1) < 0.01f);
        // Each half of an entry shows half of the way, so 0.3 of it fills 0.3 / 0.5 = 0.6 of level
        // 4's right half and nothing of level 5's left half.
        ThenSee("the way to the next is in its own half", () => Math.Abs(Entry(4)!.Object.Find("Right/Way/Fill")!.Rect.AnchorMax.X - 0.6f) < 0.02f
            && Entry(5)!.Object.Find("Left/Way/Fill")!.Rect.AnchorMax.X == 0);
        Then("look at level 6", () => Tap(Entry(6)!.Object), 2.5f);
        // Level 6 has index 5, and positions run from 0 to 1 over Count - 1 gaps.
        ThenSee("its rewards come along", () =>
            Math.Abs(Manager.TopMostDialog!.Object.Find("Journey/Rewards")!.Require<ScrollView>().HorizontalPosition - 5f / (StaticData.Captain.Count - 1)) < 0.002f && Size(6) > 1.38f);
        ThenTap("CaptainJourneyDialog/Badge");
        ThenSee("what the next level and the next badge take", () => Tip.Contains("experience to the next") && Tip.Contains("4 to the next badge"));
        ThenEscape();
        ThenEscape();
        Then("a new level", CaptainLevelUpDialog.ShowNew, 0.6f);
        Then("what the next one brings", () => Tap(Dialogs.Find("CaptainLevelUpDialog/Panel/Go")!), 2.5f);
        ThenSee("it is under the arrow", () => Size(5) > 1.38f);
        Then("on", () => Tap(Dialogs.Find("CaptainLevelUpDialog/Panel/Go")!));
        ThenSee("it is closed", () => !Manager.IsShowingDialog());
        Then("the journey of who has all", () =>
        {
            (Captain.Level, Captain.Badge) = ((uint)StaticData.Captain.Count, StaticData.BadgeLevels.Where(row => !row.Special).Max(row => row.BadgeLevel));
            CaptainJourneyDialog.Create().Show();
        }, 0.6f);
        ThenTap("CaptainJourneyDialog/Badge");
        ThenSee("there is no next", () => Tip.Contains("The highest level") && Tip.Contains("The highest badge"));
    }
}
