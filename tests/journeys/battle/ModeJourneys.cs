/*
 * Plays one battle per mode from the harbour to its result, with the client driven by a
 * Shipmaster. The battle is made by hand instead of through the queue, which lets the test choose
 * map and rules. A loss above zero also brings a delay of 0.06, so only the deathmatch runs on a
 * perfect line.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Startup;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>Every mode but the usual one, each on another network.</summary>
public class ModeJourneys
{
    /// <summary>
    /// "alone" has no arm of its own and lands in the last one, as would a misspelt mode.
    /// </summary>
    private static ArenaRules Rules(string mode) => mode switch
    {
        "deathmatch" => BattleRules.Deathmatch,
        "point" => BattleRules.PointControl(),
        "flags" => BattleRules.CaptureTheFlag,
        _ => BattleRules.FreeForAll,
    };

    [Theory]
    [InlineData("deathmatch", 0)]
    [InlineData("point", 0.1)]
    [InlineData("flags", 0.02)]
    [InlineData("alone", 0.05)]
    public void FromTheCountdownToTheResult(string mode, double loss)
    {
        using var journey = new Journey(network: new NetworkConditions { Loss = loss, Delay = loss > 0 ? 0.06 : 0, Seed = 3 });
        journey.Until(() => InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour");
        var session = journey.Server.Realtime.Sessions.Single();
        // A map whose file can't be loaded counts as one without the mode.
        var map = StaticData.Maps.Data.First(row => row.Type == MapType.Type.ARENA && MapFiles.Load(row.FileName)?.Modes.Contains(mode) == true);
        var rules = Rules(mode);
        // Long enough for points, flags and the first shrinking; the rest is more of the same.
        rules.time_limit = 75 * 30;
        var battle = new BattleMap(session, map, rules, null);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 60);
        // Hooked in only now and run before each frame, so the client sails and fires until the
        // result is there.
        journey.Loop.BeforeFrame += new Shipmaster().Step;
        journey.Until(() => ArenaController.Instance is { ArenaResult: not null }, "The result", 400);
        Assert.Empty(journey.Errors);
    }
}
