using Zorth.Engine;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

// What all battles go through. The benchmark of frames does without.
public abstract partial class SampleBattle
{
    /// <summary>The phases that every battle begins with…</summary>
    protected void ThenItBegins(float seconds)
    {
        Then("countdown", () => TellPhase(Phase.PRE_BATTLE, 6), 0.8f);
        Then("battle", () => TellPhase(Phase.BATTLE, seconds), 0.5f);
    }

    /// <summary>… and ends with.</summary>
    protected void ThenItEnds()
    {
        Then("overtime", () => TellPhase(Phase.OVERTIME, 75), 0.5f);
        Then("the clock says so", () => Assert.StartsWith("+1:", Hud.Find("Top/Clock/Time")!.Require<Label>().Text), 0);
        Then("end", () => TellPhase(Phase.BATTLE_END, 3), 0.5f);
        Then("over", () => Assert.True(Hud.Find("Ended/Shown")!.Active), 0);
    }
}
