/*
 * Follows ranked seasons, a battle left early and a room of friends from the fight to what the
 * harbour tells of it. Begin opens a journey on the test's account file, if wanted at a later
 * time, and the caller then goes to the harbour. FightRanked puts the session into a battle on the
 * server, and End decides it there and brings the client home. Journeys on the same file follow
 * one another within a test, which is how a season can end between two of them.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Calendars;
using Zorth.Client.Meta.Leagues;
using Zorth.Client.Meta.Lobbies;
using Zorth.Client.Meta.Results;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Journeys;

/// <summary>What gives a battle a meaning beyond itself: a season from battle to reward, and a battle among friends.</summary>
public sealed class LeagueJourneys : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each test, so a test has a file of its own, while several
    /// journeys within it share that file.
    /// </summary>
    private readonly string m_account = Path.Combine(Path.GetTempPath(), $"gullwake-league-{Guid.NewGuid():N}.json");

    private static bool IsHome => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive();

    public void Dispose()
    {
        // The star also catches whatever lies beside the account under a name that begins with the
        // same text, be it a file or a folder.
        foreach (var file in Directory.GetFileSystemEntries(Path.GetDirectoryName(m_account)!, Path.GetFileName(m_account) + "*"))
        {
            if (Directory.Exists(file))
                Directory.Delete(file, true);
            else
                File.Delete(file);
        }
    }

    /// <summary>
    /// Opens the account and lifts the captain to at least 20,000 XP. Progress from an earlier
    /// journey on the same file is kept, since the higher number wins.
    /// </summary>
    private Journey Begin(DateTimeOffset? at = null)
    {
        var journey = new Journey(m_account, frameSeconds: 1 / 30f);
        // The clock belongs to the journey's loop, so it can be moved only once the journey
        // exists. It goes forward by the difference between the wanted time and its own, before
        // the client reaches the harbour.
        if (at is { } time)
            journey.Loop.Time.Advance((time - journey.Loop.Time.GetUtcNow()).TotalSeconds);
        var profile = journey.Server.Account.Get<ProfileState>();
        (profile.IsNamed, profile.Xp) = (true, Math.Max(profile.Xp, 20_000));
        journey.Server.Account.Get<CaptainLevelState>().PaidLevel = 30;
        return journey;
    }

    /// <summary>Lets one side of the battle win at once, and goes home with the result.</summary>
    private static ArenaResult End(Journey journey, bool isWon, Key? wayOut = null)
    {
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 90);
        var battle = (BattleMap)journey.Server.Realtime.Sessions.Single().Map!;
        // Reads as (same team as the player) != isWon. For a victory, an enemy gives false != true
        // and is sunk, while a mate gives true != true and is spared; for a defeat it is the other
        // way round. The list is copied because damage is dealt while going through it.
        foreach (var fighter in battle.Match.Fighters.Where(fighter => fighter.Team == battle.Player.Team != isWon).ToList())
            battle.Match.Damage(fighter, null, null, fighter.MaxHealth * 10);
        journey.Until(() => ArenaController.Instance?.ArenaResult != null, "The result", 30);
        // Taken before leaving, because the controller that holds the result belongs to the
        // battle.
        var result = ArenaController.Instance!.ArenaResult!;
        // With a key, the way home leads through the results page: the key stays down while the
        // loop steps, so that the client can see it pressed before it is let go. Without one, the
        // map is left directly.
        if (wayOut is { } key)
        {
            journey.Until(() => Scenes.FindOne<ArenaResultsUI>() != null, "The results", 30);
            journey.Loop.Run(1);
            Input.TellKey(key, true);
            journey.Loop.Step(2);
            Input.TellKey(key, false);
        }
        else
            PlayedMap.Exit();
        journey.Until(() => IsHome, "The harbour again", 60);
        return result;
    }

    /// <summary>
    /// Fights one ranked battle without a queue and returns the captain's own line of the result.
    /// Single fails the test if the captain is missing there or listed twice.
    /// </summary>
    private static ArenaResult.Player FightRanked(Journey journey, bool isWon)
    {
        var session = journey.Server.Realtime.Sessions.Single();
        var battle = new BattleMap(session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Ranked);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        var result = End(journey, isWon);
        return result.teams.SelectMany(team => team.players).Single(player => player.user_id == battle.Player.Id);
    }

    [Fact]
    public void ASeasonHasItsRiseItsFallAndItsReward()
    {
        // These outlive the first journey, because the later ones are timed by the next season's
        // start and compared with the old number and division.
        DateTimeOffset next;
        uint number;
        LeagueTierRow tier;
        using (var journey = Begin())
        {
            journey.Server.Account.Get<ProfileState>().Infamy = 1149;
            journey.ReachHarbour();
            var season = SeasonController.Instance!.ActiveSeason!;
            (number, next) = (season.season_id, GameDates.FindSeason((int)season.season_id + 1)!.Start);
            tier = SeasonController.OwnTier!;
            // One victory from the next division, and three battles from the prizes.
            var above = StaticData.LeagueTiers.Where(row => row.MinInfamy > tier.MinInfamy).MinBy(row => row.MinInfamy)!;
            // Five points below the threshold, so a victory worth five or more crosses it, and the
            // defeat that follows must lead back under it.
            journey.Server.Account.Get<ProfileState>().Infamy = (uint)above.MinInfamy - 5;
            // The three fights below, the lost one among them, make up exactly what is missing.
            journey.Server.Account.Get<SeasonState>().Battles = StaticData.GetConfigUInt("SEASON_REWARDS_RANKED_REQUIREMENT") - 3;

            var won = FightRanked(journey, true);
            Assert.True(won.new_infamy > won.old_infamy && won.new_infamy >= above.MinInfamy);
            // The result and the client's own captain must agree, or the harbour would show
            // another number than the battle did.
            Assert.Equal(won.new_infamy, Captain.Infamy);
            var lost = FightRanked(journey, false);
            Assert.True(lost.new_infamy < lost.old_infamy && lost.new_infamy < above.MinInfamy);
            Assert.Equal(FightRanked(journey, true).new_infamy, Captain.Infamy);
            Assert.Empty(journey.Errors);
        }

        // The season ends while nobody plays.
        using (var journey = Begin(next.AddHours(2)))
        {
            journey.ReachHarbour();
            SeasonRewardDialog? told = null;
            // The test has an effect of its own: whenever it is asked and another dialog is on
            // top, it closes that one, until the season's dialog comes to light.
            journey.Until(() =>
            {
                told = DialogManager.Instance!.TopMostDialog as SeasonRewardDialog;
                if (told == null && DialogManager.Instance.IsShowingDialog())
                    DialogManager.Instance.PopDialog();
                return told != null;
            }, "The season's end");
            Assert.Equal(number, told!.SeasonId);
            Assert.True(ZorthResources.Get(ResourceType.Type.SEASON_POINT) > 0);
            // The dialog speaks of the season that ended, while the active one is already its
            // successor.
            Assert.Equal(number + 1, SeasonController.Instance!.ActiveSeason!.season_id);
            // The division noted at the start was that of 1149 infamy. The last fight was won, so
            // the captain must still stand above it in the new season.
            Assert.True(SeasonController.OwnTier!.MinInfamy > tier.MinInfamy);
            Assert.Empty(journey.Errors);
        }

        // An hour later on the same account: the reward has been told and must not come a second
        // time.
        using (var journey = Begin(next.AddHours(3)))
        {
            journey.ReachHarbour();
            journey.Loop.Run(5);
            Assert.Null(Scenes.FindOne<SeasonRewardDialog>());
        }
    }

    /// <summary>The captain has left it when sunk, and sees the first win of the day and the league's page follow when it is won.</summary>
    [Fact]
    public void ABattleThatEndsWithoutItsCaptainCountsInTheOpenHarbour()
    {
        using var journey = Begin();
        journey.ReachHarbour();
        RealtimeConnection.Send(new JoinMatchmaking());
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 90);
        // Kept while the captain is aboard, because the session's map is another one after
        // leaving, and this battle still has to be decided.
        var battle = (BattleMap)journey.Server.Realtime.Sessions.Single().Map!;
        battle.Match.Damage(battle.Player, null, null, 99999);
        PlayedMap.Exit();
        journey.Until(() => IsHome, "The harbour again", 60);
        journey.Loop.Run(2);
        DialogManager.Instance!.PopAllDialogs();
        // Finds the entry anew at each call, so it can serve both as an assertion now and as a
        // condition to wait for.
        bool IsMarked() => Scenes.FindOne<DailyBonusTodoEntry>()!.Object.Find("Stars/One/Check")!.Active;
        // Shows that the mark isn't there beforehand; otherwise the wait below would prove
        // nothing.
        Assert.False(IsMarked());
        // Sinking the whole other side gives the victory to the captain's team, although the
        // captain is already in the harbour.
        foreach (var enemy in battle.Match.Enemies(battle.Player).ToArray())
            battle.Match.Damage(enemy, null, null, 99999);
        journey.Until(IsMarked, "The mark of the first win");
        Doors.Open("leaderboards");
        journey.Until(() => Scenes.FindOne<LeaderboardsDialog>()!.Object.Find("League/Battles/Text")!.Require<Label>().Text.Contains(": 1"), "The battle on the league's page");
        Assert.Empty(journey.Errors);
    }

    private static void Click(string path) => LobbyUI.Instance!.Object.Find(path)!.Require<Button>().Click();

    [Fact]
    public void FriendsFightByTheirOwnRulesAndMeetAgain()
    {
        using var journey = Begin();
        journey.ReachHarbour();
        journey.Loop.Run(2);
        Journey.CloseDialogs();
        Doors.Open("battle-menu");
        journey.Loop.Run(1);
        Scenes.FindOne<BattleMenuEntryCustom>()!.Require<Button>().Click();
        var controller = LobbyController.Instance!;
        journey.Until(() => controller.Lobby != null, "A room");
        // The number tells later whether it is the same room that comes back after the battle or a
        // new one.
        var id = controller.Lobby!.lobby_id;
        foreach (var captain in journey.Server.World.OnlineCaptains.Take(4))
            controller.InvitePlayer(captain.Id);
        // Waits for a ready guest first. The next wait alone would hold at once if the invited
        // weren't in the list yet.
        journey.Until(() => controller.Lobby.players.Exists(member => member.info.id != PlayedMap.PlayerID && member.state == State.Ready), "Somebody who is ready", 60);
        journey.Until(() => !controller.Lobby.players.Exists(member => member.state == State.InvitePending), "All answers", 90);
        controller.SelectMap(StaticData.Maps.First(map => map.FileName == "windmill"));
        Click("Bottom/Ready");
        var result = End(journey, true, Key.Escape);
        // A battle among friends counts as a victory but pays neither XP nor rewards.
        Assert.Equal((ArenaResult.Result.VICTORY, 0u, 0L), (result.result, result.xp, result.rewards.Sum(reward => reward.amount)));

        // The room is there again, and nobody ready.
        controller = LobbyController.Instance!;
        journey.Until(() => controller.Lobby?.lobby_id == id && LobbyUI.Instance!.Object.ActiveInScene, "The room again");
        Assert.False(controller.IsReady);
        DialogManager.Instance!.PopAllDialogs();

        // The next one without the host.
        controller.SetPlayerTeam(PlayedMap.PlayerID, 0);
        Click("Bottom/Ready");
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle of the others", 90);
        // The host was put into team 0 above, which makes the host an onlooker while the others
        // fight.
        Assert.True(PlayedMap.PlayerIsObserver);
        journey.Loop.Run(5);
        // Leaves without a decision, so the room must be found with its battle still going on.
        PlayedMap.Exit();
        journey.Until(() => IsHome, "The harbour once more", 60);
        // Fetched again after the battle, as the controller from before it needn't be the one that
        // serves this harbour.
        controller = LobbyController.Instance!;
        journey.Until(() => controller.Lobby is { is_game_ongoing: true } && LobbyUI.Instance!.Object.ActiveInScene, "The room, whose battle goes on");
        LobbyUI.Instance!.DisbandLobby();
        journey.Loop.Run(1);
        // Disbanding asks first, and the room ends after this answer.
        DialogManager.Instance!.TopMostDialog!.Require<ConfirmationDialog>().OkClicked();
        journey.Until(() => controller.Lobby == null, "The end of the room");
        Assert.Empty(journey.Errors);
    }
}
