/*
 * Plays two seasons and the gaps around them, and checks which dialog is on top at each turn.
 * Season and Result build the messages, SeasonController receives them, and SeenSeasonPopup
 * remembers which season was greeted. Results, new seasons and welcomes can be due together, so
 * the scene taps through them in the order they must appear. The later steps rely on the tier and
 * ids told before.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Leagues;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A season begins, runs and ends.</summary>
public sealed class Seasons : GameScene
{
    /// <summary>
    /// The league number is looked up from the tier, so the two agree; a tier that TierOf doesn't
    /// know fails here.
    /// </summary>
    private static ActiveSeason Season(uint id, uint tier, bool isOver = false) => new()
    {
        season_id = id,
        league_id = SeasonController.TierOf(tier)!.LeagueNumber,
        league_tier = tier,
        start_time = unchecked((uint)(-30 * 86400)),
        end_time = isOver ? unchecked((uint)-1) : 30 * 86400 * 12,
    };

    /// <summary>
    /// The season is fixed at 7, the first one that runs in this scene, so a result told later
    /// still speaks of that one.
    /// </summary>
    private static SeasonReward Result(uint infamy, uint rank, uint tier, bool isEligible = true) =>
        new() { season_id = 7, league_id = 3, reward = new OpenResult(), final_infamy = infamy, final_ranking = rank, previous_tier = tier, is_eligible_for_reward = isEligible };

    protected override void Play()
    {
        // Distinct drops names that share a value, which GetValues would give more than once.
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 90);
        (Captain.Level, Captain.Infamy, Account.Current.IsMapShown) = (14, 1149, true);
        // No season counts as greeted yet, so that the explanation comes up before the first one.
        SeasonController.SeenSeasonPopup = 0;
        // Only the eye needs the harbour behind it.
        if (Device.HasPicture)
        {
            var world = Content.Load<SceneObject>("World")!.CopyDetached();
            world.Find("Eye")!.Tag = "MainCamera";
            Engine.Scenes.Add(world);
        }
        var view = SceneObject.Create("Season", Canvas, rect: true);
        view.Active = false;
        view.AddComponent<LeaguePillars>();
        Listen<SeasonController>();

        // Season 6 is over before anything was greeted. The door still leads to its page.
        Then("the hours before the first season", () => Tell(Season(6, 6, isOver: true)));
        Then("the page of the last one", () => Doors.Open("season"), 0.6f);
        ThenTap("NewSeasonDialog/Back", 0.6f);
        Then("the first season", () => Tell(Season(7, 6)), 0.6f);
        ThenSee("seasons are explained first", () => Manager.TopMostDialog is IntroducingSeasonsDialog);
        ThenTap("IntroducingSeasonsDialog/Ok", 1);
        // The greeting is noted as soon as the dialog is up, not when it is left.
        ThenSee("then comes the season", () => Manager.TopMostDialog is NewSeasonDialog && SeasonController.SeenSeasonPopup == 7);
        ThenTap("NewSeasonDialog/Season/Next");
        ThenSee("that was all", () => !Manager.IsShowingDialog());

        Then("the season ends", () => Tell(Result(1236, 4, 6)), 0.2f);
        // Told while the result is opening: the new season has to wait beneath it. Tier 1 after
        // tier 6 is what earns the welcome at the end.
        Then("the next begins among the best", () => Tell(Season(8, 1)), 4);
        ThenSee("the result is on top", () => Manager.TopMostDialog is SeasonRewardDialog);
        ThenTap("SeasonRewardDialog/Foot/Ok", 0.6f);
        ThenSee("the new season", () => Manager.TopMostDialog is NewSeasonDialog);
        ThenTap("NewSeasonDialog/Season/Next", 0.6f);
        ThenSee("a welcome", () => Manager.TopMostDialog is WelcomeToTopLeagueDialog);
        ThenTap("WelcomeToTopLeagueDialog/Ok");

        Then("a result, below something that closes all", () =>
        {
            ConfirmationDialog.Create().Show();
            Tell(Result(980, 90, 6));
        }, 0.6f);
        Then("that goes, and all with it", Manager.PopAllDialogs);
        // The result was closed together with the dialog above it, unseen, so it must stay in the
        // prefs.
        ThenSee("who saw nothing of the result finds it next time", () => ZorthPrefs.HasKey("seasons.result"));
        Then("too few battles", () => Tell(Result(980, 90, 6, false)), 0.6f);
        ThenTap("SeasonRewardDialog/Foot/Ok");
        Then("from the harbour", () => Doors.Open("season"), 0.6f);
        // Season 8 was told with tier 1, and the captain's league of today is another one, which
        // this text says.
        ThenSee("today's league is named beside that of the season", () => Dialogs.Find("NewSeasonDialog/Season/Description")!.Require<TextLocalizer>().TextID == "MI_OTHER_LEAGUE_TODAY");
        ThenSee("it runs", () => Dialogs.Find("NewSeasonDialog/Season/Time/Ends")!.Active);
        ThenTap("NewSeasonDialog/Back");
        ThenSee("it is closed", () => !Manager.IsShowingDialog());
        Then("the hours between two seasons", () =>
        {
            Tell(Season(9, 1, isOver: true));
            BattleMenu.Create().Show();
        }, 0.6f);
        // Season 9 is new by its id but already over, so no dialog may cover the menu.
        ThenSee("what is over isn't greeted", () => Manager.TopMostDialog is BattleMenu);
        ThenSee("ranked battles have none", () => Dialogs.Find("BattleMenu/Modes/Ranked/Season/Ended")!.Active && !Dialogs.Find("BattleMenu/Modes/Ranked/Season/Ends")!.Active);
        // Season 8 was greeted before. Here the open menu has to follow the message without being
        // made anew.
        Then("the next begins", () => Tell(Season(8, 1)));
        ThenSee("it counts again", () => Dialogs.Find("BattleMenu/Modes/Ranked/Season/Ends")!.Active);
    }
}
