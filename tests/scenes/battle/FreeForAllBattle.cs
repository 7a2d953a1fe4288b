/*
 * Plays a battle without sides, from countdown to end, and checks what the display shows then:
 * nine rivals listed, neither kill count nor calls, names clear of the clock, and a single centred
 * button in the leave panel. The opening and closing phases come from the shared base class, and
 * this scene's own steps run between them.
 */
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Everybody for themselves: nine rivals on top, no sides, no scores.</summary>
public sealed class FreeForAllBattle : SampleBattle
{
    protected override ArenaRules Rules => new() { match_type = Data.MatchType.Type.FFA, time_limit = 9000, capture = false };

    /// <summary>
    /// Ten captains, the own one among them, which is why nine are expected in the list, even after
    /// one has been sunk.
    /// </summary>
    protected override string[] Names => ["Marlow", "Saltwater Samuel", "Fenwick", "Tally", "Thunderstormers", "Brine", "Captain Barnacle", "Hollis", "Wintermorgenrot", "Moss"];

    protected override void Begin() => TellSkills("DECK_GUN_R1_E1");

    protected override void Play()
    {
        ThenItBegins(100);
        Then("nine rivals", () => TellDeath(4, 7, "MORTAR_R3_E1"), 1);
        Then("all are listed", () =>
        {
            Assert.Equal(9, Hud.Find("Top/Other/Ships")!.Children.Count);
            Assert.False(Hud.Find("Top/Clock/OwnKills")!.Active);
            Assert.False(Hud.Find("CallsPlace/Calls")!.Active, "Nobody hears a call");
        }, 0);
        Then("no name begins under the clock", () =>
        {
            var (name, clock) = (Hud.Find("Top/Other/Ships")!.Children[0].Find("Plate/Name")!.Rect, Hud.Find("Top/Clock")!.Rect);
            // The two have different parents, so both edges are taken to world space before they
            // are compared.
            Assert.True(name.ToWorld(new(name.Rect.Min, 0)).X >= clock.ToWorld(new(clock.Rect.Max, 0)).X);
        }, 0);
        // An empty part gives the panel itself, a path such as "/Close" something within it.
        SceneObject Leave(string part) => Hud.Find("Leave/Panel" + part)!;
        Then("leave?", () => Hud.Find("Leave")!.Active = true, 0.3f);
        Then("its only button stands in the middle", () =>
            Assert.Equal(Leave("").Rect.ToWorld(new(Leave("").Rect.Rect.Centre, 0)).X, Leave("/Buttons/Exit").Rect.ToWorld(new(Leave("/Buttons/Exit").Rect.Rect.Centre, 0)).X, 1f), 0);
        Then("stay", () => Tap(Leave("/Close")), 0.2f);
        ThenItEnds();
    }
}
