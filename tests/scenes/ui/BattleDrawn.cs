using Zorth.Client.Meta.Results;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>A battle among friends that nobody won: the tables come at once.</summary>
public sealed class BattleDrawn : BattleResults
{
    protected override ArenaResult.Result Outcome => ArenaResult.Result.TIE;

    protected override Data.MatchType.Type Kind => Data.MatchType.Type.CUSTOM;

    protected override void Play()
    {
        Prepare();
        ThenSee("both sides", () => Engine.Scenes.FindAll<ResultPlayerStats>().Count == 10);
        ThenItTellsTheOutcome();
        Then("back to nobody", Forget);
    }
}
