/*
 * Plays a flag match on a map with team bases and checks the words on the flag signs, the lines of
 * news and the flags on the captains' cards. Begin creates the flags, and Play then moves them by
 * server messages alone. Word and Told read the screen back as text ids and names, so a check can
 * compare plain strings. The steps build on each other: both flags must have been taken before one
 * is lost and the other captured.
 */
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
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
    internal override string[] MeantSo => [.. base.MeantSo, "HUD/News/Overtime"];

    /// <summary>
    /// Picks the sign by its place among the children, the first for team 1 and the second for any
    /// other, so it relies on their order. It returns the text's id, which doesn't change with the
    /// language.
    /// </summary>
    private static string Word(uint flagTeam) =>
        PlayerIndicators.Instance!.Object.GetAllInChildren<FlagIndicator>(true)[flagTeam == 1 ? 0 : 1].Object.Find("Over/Action")!.Require<TextLocalizer>().TextID!;

    /// <summary>What the lines in the middle say of the flags, and whose cards on the top bar show one.</summary>
    private static (string Lines, string Bearers) Told => (
        string.Join("; ", Engine.Scenes.FindAll<FlagMessage>().Select(line => $"{line.Object.Find("Player")!.Require<Label>().Text} {line.Object.Find("Action")!.Require<TextLocalizer>().TextID}")),
        string.Join(", ", Engine.Scenes.FindAll<StatusBarPlayerIndicator>().Where(card => card.Object.Find("Card/Flag")?.Active == true).Select(card => card.Object.Name).Order()));

    protected override void Begin()
    {
        TellSkills("DECK_GUN_R1_E1", "HARPOON_R2_E1");
        // Flags are numbered from 100 up, e.g. 102 for team 2, which keeps them apart from the
        // ships' ids 1 to 10.
        foreach (var place in PlayedMap.CurrentMap!.team_bases)
            Tell(new CreateFlag { team = place.team, object_id = 100 + place.team, in_base = true, position = new Proto.Vector2 { x = place.position_x, y = place.position_y } });
    }

    protected override void Play()
    {
        ThenItBegins(200);
        Then("both flags at home", () => { }, 1.5f);
        // The rules above set capture to false, so the command wheel must not offer the call for
        // rings.
        Then("no ring to call to", () => Assert.False(Hud.Find("CallsPlace/Calls/Commands/Wheel/Outer/Capture")!.Active), 0);
        Then("one to defend, one to take", () => Assert.Equal(("MI_DEFEND", "MI_CAPTURE"), (Word(1), Word(2))), 0);
        Then("taken", () => Tell(new PlayerHasFlag { player_id = Own, team = 2 }), 1.5f);
        Then("to be delivered", () => Assert.Equal(("MI_DELIVER", ("Marlow MT_TOOK_FLAG", "Marlow")), (Word(2), Told)), 0);
        Then("the other side takes ours", () => Tell(new PlayerHasFlag { player_id = 7, team = 1 }), 1.5f);
        // Bearers are sorted by name, so Marlow comes before Vexa whoever took a flag first.
        Then("to be returned", () => Assert.Equal(("MI_RETURN", "Marlow, Vexa"), (Word(1), Told.Bearers)), 0);
        Then("the line names them", () => Assert.Contains("Vexa MT_TOOK_FLAG", Told.Lines), 0);
        // Changes the side that is looked from, not who carries what: the bearers must stay the
        // same, and the next step but one sets it back.
        Then("seen from the other side", () => PlayedMap.ObservedTeam = 2);
        Then("only who has a flag shows one", () => Assert.Equal("Marlow, Vexa", Told.Bearers), 0);
        Then("seen from the own side", () => PlayedMap.ObservedTeam = 1);
        Then("lost", () => Tell(new PlayerLostFlag { player_id = Own, team = 2 }), 0.6f);
        // The same message as for a lost flag; capture = true is what tells the two apart.
        Then("captured", () => Tell(new PlayerLostFlag { player_id = 7, team = 1, capture = true }), 0.3f);
        ThenItEnds();
    }
}
