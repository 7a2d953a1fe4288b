/*
 * Each test brings a battle to a sinking, a sighting or a capture and then checks what is told of
 * it. Most drive a Duel step by step and read either the match itself or the messages caught by a
 * MessageRecorder set as its listener. The last one goes through a player's session instead, since
 * a spectator hears of ships only after joining.
 */
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Practice.Tests;

/// <summary>What others hear of the sunk, and of those who return.</summary>
public class SunkTests
{
    private sealed class MessageRecorder : IMatchListener
    {
        /// <summary>
        /// Only is kept beside the message because some tests must know whom it was addressed to.
        /// </summary>
        public List<(object Message, Fighter? Only)> Heard { get; } = [];

        public void OnMessage(object message, Fighter? only, Fighter? except) => Heard.Add((message, only));
    }

    [Fact]
    public void WhoReturnsIsToldOfAgainWhenSeen()
    {
        var rules = BattleRules.Deathmatch;
        var duel = new Duel("DECK_GUN", 6, rules: rules);
        var recorder = new MessageRecorder();
        duel.Match.Listener = recorder;
        duel.Run(1);
        duel.Match.Damage(duel.Other, duel.Me, null, 99999);
        while (!duel.Other.IsAfloat)
            duel.Match.Step();
        duel.Put(duel.Other, -31, 2);
        // Cleared after her return, so a sighting from before the sinking can't satisfy the check.
        recorder.Heard.Clear();
        duel.Run(1);
        Assert.Contains(recorder.Heard, heard => heard.Only == duel.Me && heard.Message is VisibilityGained seen && seen.ship_id == duel.Other.Ship!.Id);
    }

    [Fact]
    public void WhoCarriesAFlagIsSeenWhereverSheIs()
    {
        var duel = new Duel("DECK_GUN", 8, rules: BattleRules.CaptureTheFlag, map: "glass-reef");
        var home = duel.Match.Objectives.OfType<FlagGame>().Single().BasePosition(1);
        // The point opposite the base through the map's origin puts twice the base's distance from
        // there between the two ships, and the check below makes sure that she isn't seen without
        // the flag.
        duel.Put(duel.Me, -home.x, -home.y);
        duel.Run(3);
        Assert.False(duel.Match.Sees(1, duel.Other));
        var recorder = new MessageRecorder();
        duel.Match.Listener = recorder;
        duel.Put(duel.Other, home.x, home.y);
        duel.Run(4);
        // Messages for the carrier alone are left out of the list below, which must match in order
        // and number: a second sighting or a VisibilityLost would fail it.
        Assert.True(duel.Match.Sees(1, duel.Other));
        // The client learns where she is before it hangs the flag on her, and no word takes her away again.
        Assert.Equal([typeof(VisibilityGained), typeof(PlayerHasFlag)],
            recorder.Heard.Where(heard => heard.Only != duel.Other && heard.Message is VisibilityGained or VisibilityLost or PlayerHasFlag).Select(heard => heard.Message.GetType()));
    }

    [Fact]
    public void AWreckLiesStillAndStopsShells()
    {
        var duel = new Duel("DECK_GUN", 6, rules: BattleRules.Deathmatch);
        // Sailing comes before the sinking, since a ship at rest would prove nothing by lying
        // still.
        duel.Sail(MathF.PI / 2, 1.5f);
        duel.Run(0.5f);
        duel.Match.Damage(duel.Other, duel.Me, null, 99999);
        var wreck = duel.Other.Ship!.State.Position;
        var foe = duel.AddFoe(2);
        duel.Run(1);
        // Looks 30 frames ahead as well, so neither the second just run nor the predicted course
        // may move the wreck.
        Assert.Equal(wreck, duel.Other.Ship.StateAt(duel.Match.Frame + 30).Position);
        // The shot is aimed at the foe, so her full health afterwards shows that it never reached
        // her.
        duel.Use("DECK_GUN", foe);
        duel.Run(2);
        Assert.Equal(foe.MaxHealth, foe.Health);
    }

    /// <summary>Where ships return and a ring can be taken too, sinkings count.</summary>
    [Fact]
    public void EachSinkingIsToldWithTheScoreThatTheResultWillHave()
    {
        var duel = new Duel("DECK_GUN", 6, rules: BattleRules.Deathmatch);
        duel.Match.Rules.capture = true;
        var recorder = new MessageRecorder();
        duel.Match.Listener = recorder;
        duel.Match.Damage(duel.Other, duel.Me, null, 99999);
        // Single also fails if the one sinking is told twice.
        Assert.Equal((1u, 1u), recorder.Heard.Select(heard => heard.Message).OfType<ScoreChange>().Select(score => (score.team, score.score)).Single());
        Assert.Equal(1u, BattlePay.MakeResult(duel.Match).teams[1].score);
    }

    [Fact]
    public void PointsAreThePerCentsOfTheScreenInTheResultToo()
    {
        var duel = new Duel("DECK_GUN", 6, rules: BattleRules.PointControl(), map: "shark-fins", captures: true);
        var ring = duel.Match.Map.Rings[0].Place;
        duel.Put(duel.Me, ring.X, ring.Y);
        duel.Run(25);
        var told = ((CapturePoints)duel.Match.Objectives.Single(objective => objective is CapturePoints)).MakeState().scores.Single(score => score.team_index == 1).score;
        // Rounded up: 401 points of a threshold of 1000 would be 40.1 per cent and show as 41.
        var shown = (uint)MathF.Ceiling(told * 100f / duel.Match.Rules.CaptureThreshold());
        var result = BattlePay.MakeResult(duel.Match).teams[1];
        // Keeps the comparison away from 0 and 100, where wrong sums could agree by chance.
        Assert.InRange(shown, 30u, 60u);
        Assert.Equal((shown, shown), (result.capture_points, result.score));
        Assert.Equal(shown, result.players[0].capture_points);
    }

    /// <summary>Who comes later to watch hears of the sunk as of all others.</summary>
    [Fact]
    public void ALateSpectatorHearsOfLosses()
    {
        using var player = new Player().InHarbour();
        var (match, map) = SpectatedBattles.MakeRankedMatch(player.Session, player.Server.World.Captains[0]);
        match.Start(0);
        for (var i = 0; i < 60; i++)
            match.Step();
        // The loss comes before Watch, so the spectator can't have heard it as it happened.
        match.Damage(match.Fighters[0], match.Fighters[^1], null, 99999);
        var replay = SpectatedBattles.Watch(player.Session, match, map);
        player.Session.MoveToMap(replay);
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Run(0.5);
        var ships = player.Heard.OfType<NewBoat>().ToList();
        Assert.Equal(match.Fighters.Count, ships.Count);
        // The sunk ship is among those announced, and health 0 is what marks her.
        Assert.Equal(match.Fighters[0].Id, Assert.Single(ships, ship => ship.health == 0).client_id);
    }
}
