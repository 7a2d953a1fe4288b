using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>Two flags: taken, carried, lost and brought home.</summary>
public sealed class BattleFlags : SampleBattle
{
    protected override ArenaRules Rules => new()
    {
        match_type = Data.MatchType.Type.CASUAL,
        respawns = true,
        respawn_timer = 300,
        capture_the_flag = true,
        returnable_flag = true,
        capture = false,
        time_limit = 9000,
    };

    protected override string Map => "glass-reef";

    /// <summary>For three seconds.</summary>
    internal override string[] MeantSo => [.. base.MeantSo, "HUD/Overtime/Text"];

    private static string Word(uint flagTeam) =>
        PlayerIndicators.Instance!.Object.GetAllInChildren<FlagIndicator>(true)[flagTeam == 1 ? 0 : 1].Object.Find("Over/Action")!.Require<TextLocalizer>().TextID!;

    protected override void Begin()
    {
        TellSkills("DECK_GUN_R1_E1", "HARPOON_R2_E1");
        foreach (var place in PlayedMap.CurrentMap!.team_bases)
            Tell(new CreateFlag { team = place.team, object_id = 100 + place.team, in_base = true, position = new Proto.Vector2 { x = place.position_x, y = place.position_y } });
    }

    protected override void Play()
    {
        ThenItBegins(200);
        Then("both flags at home", () => { }, 1.5f);
        Then("one to defend, one to take", () => Assert.Equal(("MI_DEFEND", "MI_CAPTURE"), (Word(1), Word(2))), 0);
        Then("taken", () => Tell(new PlayerHasFlag { player_id = Own, team = 2 }), 1.5f);
        Then("to be delivered", () => Assert.Equal("MI_DELIVER", Word(2)), 0);
        Then("the other side takes ours", () => Tell(new PlayerHasFlag { player_id = 7, team = 1 }), 1.5f);
        Then("to be returned", () => Assert.Equal("MI_RETURN", Word(1)), 0);
        Then("lost", () => Tell(new PlayerLostFlag { player_id = Own, team = 2 }), 0.6f);
        Then("captured", () => Tell(new PlayerLostFlag { player_id = 7, team = 1, capture = true }), 0.3f);
        ThenItEnds();
    }
}
