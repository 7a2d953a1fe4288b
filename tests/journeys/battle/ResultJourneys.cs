/*
 * Fights a short staged battle in each of five modes and reads its outcome from three places,
 * which must agree: the results page, the details in the battle log, and the results page after
 * the replay. Fight arranges who sinks whom and ends the match. ReadResults reads the page, goes
 * home and opens the log, so the log's entries are there for the next step. Read turns the tables
 * into a Told, whose equality by value compares all of them at once.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Results;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>What a battle brought is told three times: at its end, in the log, and when it is watched again.</summary>
public class ResultJourneys
{
    /// <summary>
    /// The hub alone is not enough: its map must have arrived and the loading screen be gone before
    /// dialogs and doors are used.
    /// </summary>
    private static bool IsHome => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive();

    [Fact]
    public void ResultsLogAndReplayTellTheSameOfEachMode()
    {
        using var journey = new Journey(frameSeconds: 1 / 30f);
        journey.Server.Account.Get<ProfileState>().IsNamed = true;
        journey.ReachHarbour();
        foreach (var (mode, rules) in new[]
        {
            ("elimination", BattleRules.Ranked), ("deathmatch", BattleRules.Deathmatch), ("point", BattleRules.PointControl()), ("flags", BattleRules.CaptureTheFlag),
            ("alone", BattleRules.FreeForAll),
        })
        {
            Fight(journey, mode, rules);
            var (fought, score) = ReadResults(journey);
            // What the captains of a side have done adds up to its score. The ring's points are rounded.
            if (mode is "deathmatch" or "flags")
                Assert.Equal(fought.Score, $"{fought.OwnPoints}-{fought.OtherPoints}");
            // The page's head sets the score with spaces, the tables without: "2-1" there is "2 -
            // 1" here. Alone it is the rank that is shown.
            Assert.Equal(mode == "alone" ? "#3" : fought.Score.Replace("-", " - "), score);

            // The battle just fought is expected at the head of the list, which ReadResults has
            // waited for.
            var entry = BattleLogController.Instance!.Entries[0];
            BattleInfoDialog.Create(entry.battle_id, entry.rules_flagsSpecified ? entry.rules_flags : null).Show();
            journey.Until(() => Tables != null, $"The log's details ({mode})");
            Assert.Equal(fought, Read(Tables!));

            // A replay ends on the same results page, so the same reader serves for it and also
            // brings the client home for the next mode.
            BattleLogController.WatchReplay(entry.battle_id);
            journey.Until(() => PlayedMap.PlayerIsObserver, $"The replay ({mode})", 60);
            Assert.Equal((fought, score), ReadResults(journey));
        }
        Assert.Empty(journey.Errors);
    }

    /// <summary>A short battle with something to tell: the player is sunk, and yet has won, alone as the third.</summary>
    private static void Fight(Journey journey, string mode, ArenaRules rules)
    {
        var session = journey.Server.Realtime.Sessions.Single();
        var battle = new BattleMap(session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA && MapFiles.Load(map.FileName)!.Modes.Contains(mode)), rules, null);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, $"The battle ({mode})", 90);
        var match = battle.Match;
        var foes = match.Enemies(battle.Player).ToList();
        // Without a team there is no mate. The last foe then fills the place, and the steps that
        // need a mate are not taken in that mode.
        var mate = match.Fighters.FirstOrDefault(fighter => fighter != battle.Player && fighter.Team == battle.Player.Team) ?? foes[^1];
        // Without its bot the ship stays where it is put, and the pause gives the match time to
        // notice it there.
        void Put(Fighter fighter, float x, float z)
        {
            fighter.Bot = null;
            fighter.Ship!.Place(new Vector3(x, 0, z), 0, match.Frame);
            journey.Loop.Run(1.5);
        }
        void Sink(IEnumerable<Fighter> fighters, Fighter by)
        {
            foreach (var fighter in fighters)
                match.Damage(fighter, by, null, 99999);
        }
        if (match.IsFreeForAll)
        {
            // All but the first two foes go down, and the player after them: two are still afloat,
            // which makes the player the third. The pause keeps the player's end apart from
            // theirs.
            Sink(foes[2..], foes[0]);
            journey.Loop.Run(1.5);
        }
        Sink([battle.Player], foes[0]);
        // Long enough for the camera to leave the sunk ship.
        journey.Loop.Run(5);
        // Two foes for the one ship that the player's side has lost, so that side is ahead. Needs
        // at least three foes.
        if (!match.IsFreeForAll)
            Sink(foes[1..3], mate);
        if (mode == "point")
            Put(mate, match.Map.Rings[0].Place.X, match.Map.Rings[0].Place.Y);
        if (match.Objectives.OfType<FlagGame>().SingleOrDefault() is { } flags)
        {
            // The order matters: first to the foe's base for the flag, then home with it. The y of
            // a base is the z of the sea.
            foreach (var home in new[] { flags.BasePosition(foes[0].Team), flags.BasePosition(mate.Team) })
                Put(mate, home.x, home.y);
        }
        // Ends the match while the staged lead stands, without waiting for the time limit.
        match.EndNow();
    }

    /// <summary>
    /// A record, so that two readings are equal when all their parts are.
    /// </summary>
    private sealed record Told(string Outcome, string Score, string Mode, int OwnPoints, int OtherPoints, string Captains);

    /// <summary>
    /// Null as long as no tables are in the scene, which makes it the condition to wait for.
    /// </summary>
    private static ArenaTeamResults? Tables => Scenes.FindOne<ArenaTeamResults>();

    /// <summary>Reads the page at the end of a battle, and goes home.</summary>
    private static (Told Tables, string Score) ReadResults(Journey journey)
    {
        journey.Until(() => Scenes.FindOne<ArenaResultsUI>() != null, "The results", 120);
        var page = Scenes.FindOne<ArenaResultsUI>()!;
        page.GotoPage2();
        journey.Until(() => Tables != null, "Their tables");
        journey.Loop.Run(1);
        // Read before the exit, while the page is still there. The markup goes, as only the bare
        // text is compared.
        var told = (Read(Tables!), Markup.Strip(page.Object.Find("Head/Score/Value")!.Require<Label>().Text));
        PlayedMap.Exit();
        journey.Until(() => IsHome, "The harbour again", 60);
        // Whatever waits at home is closed first, so that the log isn't opened beneath it.
        DialogManager.Instance!.PopAllDialogs();
        Doors.Open("log");
        journey.Until(() => BattleLogController.Instance is { IsWaiting: false, Entries.Count: > 0 }, "The log");
        return told;
    }

    private static Told Read(ArenaTeamResults tables)
    {
        var captains = tables.GetAllInChildren<ResultPlayerStats>();
        // Labels that are hidden are left out: only what the player sees is compared.
        string Line(ResultPlayerStats captain) => string.Join(' ', captain.GetAllInChildren<Label>().Where(label => label.Object.ActiveInScene).Select(label => label.Text));
        // A captain belongs to the side whose name his row's grandparent bears. Summed per side,
        // the scores can be held against the team score.
        int Points(string side) => captains.Where(captain => captain.Object.Parent!.Parent!.Name == side).Sum(captain => int.Parse(captain.Columns.Object.Find("Score")!.Require<Label>().Text));
        return new Told(tables.OutcomeID!, tables.ScoreText, tables.Object.Find("Head/Left/Mode")!.Require<Label>().Text, Points("Own"), Points("Rivals"), string.Join('\n', captains.Select(Line)));
    }
}
