using Zorth.Battle;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Startup;
using Zorth.Tables;

namespace Zorth.Journeys;

/// <summary>Whole battles against bots: the client sails by its co-pilot and shoots at what it is offered.</summary>
public class BattleJourneys
{
    public static TheoryData<string, double> Modes => new()
    {
        { "elimination", 0 },
        { "deathmatch", 0 },
        { "point", 0.1 },
        { "flags", 0 },
        { "alone", 0.05 },
    };

    private static ArenaRules Rules(string mode) => mode switch
    {
        "deathmatch" => BattleRules.Deathmatch,
        "point" => BattleRules.PointControl(),
        "flags" => BattleRules.CaptureTheFlag,
        "alone" => BattleRules.FreeForAll,
        _ => BattleRules.Casual,
    };

    /// <summary>The weapons' bar belongs to the screen; without one it stands by itself.</summary>
    private static void AddBar(string scene)
    {
        if (CombatSkills.Instance == null && InstanceController.MapData?.Type == MapType.Type.ARENA)
            SceneObject.Create("Bar").AddComponent<CombatSkills>();
    }

    [Theory]
    [MemberData(nameof(Modes))]
    public void From_the_harbour_through_a_battle_to_its_result(string mode, double loss)
    {
        using var journey = new Journey(network: new NetworkConditions { Loss = loss, Delay = loss > 0 ? 0.06 : 0, Seed = 3 });
        journey.Until(() => InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour");
        var session = journey.Server.Realtime.Sessions.Single();
        var map = StaticData.Maps.Data.First(row => row.Type == MapType.Type.ARENA && MapFiles.Load(row.FileName)?.Modes.Contains(mode) == true);
        var battle = new BattleMap(session, map, Rules(mode), null);
        Scenes.Loaded += AddBar;
        session.Travel(battle);
        journey.Server.Add(battle);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle");
        var gunner = new Gunner();
        journey.Until(() =>
        {
            gunner.Act();
            return ArenaController.Instance is { ArenaResult: not null };
        }, "The result", 400);
        TestContext.Current.TestOutputHelper?.WriteLine($"{mode}: {gunner}");
        Assert.True(gunner.Shots > 0, "no shot was fired");
        Assert.DoesNotContain(journey.Errors, e => !e.Contains("loading screen"));
    }
}
