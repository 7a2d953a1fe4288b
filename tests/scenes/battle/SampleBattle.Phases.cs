using Zorth.Client.Battle.Hud;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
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
        ThenAMedalCoversNoneOf("Ended");
    }

    /// <summary>The player wins a medal while this is told in the middle of the screen.</summary>
    protected void ThenAMedalCoversNoneOf(string news)
    {
        Then("a medal at the same time", () => Tell(new AchievementProgress { achievement_id = StaticData.Achievements.Data.First(row => (int)row.Group == 4).ID }), 0.5f);
        Then("covers none of it", () =>
        {
            var (told, medal) = (Hud.Find("News/" + news)!, Engine.Scenes.FindOne<HighlightMessage>()!.Object);
            Assert.True(told.Active && !CanvasCameras.ScreenArea(told.Rect, null).Overlaps(CanvasCameras.ScreenArea(medal.Rect, null)));
        }, 0);
    }
}
