using Zorth.Client.Meta.Results;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>Who only looked on sees the score of the side they watched, and no word of rewards.</summary>
public sealed class BattleWatched : BattleResults
{
    protected override ArenaResult.Result Outcome => ArenaResult.Result.LOSS;

    protected override Data.MatchType.Type Kind => Data.MatchType.Type.RANKED;

    protected override bool IsWatched => true;

    protected override void Play()
    {
        Prepare();
        ThenSee("both sides", () => Engine.Scenes.FindAll<ResultPlayerStats>().Count == 10);
        ThenItTellsTheOutcome();
        Then("nothing was won", () => Assert.False(Find("ArenaResults/Head/Rewards").Active), 0);
        Then("back to nobody", Forget);
    }
}
