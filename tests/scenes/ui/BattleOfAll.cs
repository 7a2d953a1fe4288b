using Zorth.Meta;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>Everybody against everybody: one table, and a place in place of a score.</summary>
public sealed class BattleOfAll : BattleResults
{
    protected override ArenaResult.Result Outcome => ArenaResult.Result.VICTORY;

    protected override Data.MatchType.Type Kind => Data.MatchType.Type.FFA;

    protected override void Play()
    {
        Prepare();
        Then("be in a hurry", () => Tap(Find("ArenaResults/Page1/Rewards")), 1.5f);
        Then("go on", () => Tap(Find("ArenaResults/Go")), 1);
        ThenSee("the tables", () => Engine.Scenes.FindAll<ResultPlayerStats>().Count == 10);
        Then("back to nobody", Forget);
    }
}
