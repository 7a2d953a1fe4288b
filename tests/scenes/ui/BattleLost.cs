using Zorth.Meta;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A ranked battle that was lost by a point.</summary>
public sealed class BattleLost : BattleResults
{
    protected override ArenaResult.Result Outcome => ArenaResult.Result.LOSS;

    protected override Data.MatchType.Type Kind => Data.MatchType.Type.RANKED;

    protected override void Play()
    {
        Prepare();
        Then("be in a hurry", () => Tap(Find("ArenaResults/Page1/Rewards")), 1.5f);
        Then("go on", () => Tap(Find("ArenaResults/Go")), 1);
        ThenSee("the tables", () => Engine.Scenes.FindAll<ResultPlayerStats>().Count == 10);
        Then("back to nobody", Forget);
    }
}
