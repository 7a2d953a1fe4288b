using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>The same page after a battle with an even score: it tells why there is a winner.</summary>
public sealed class BattleWonByDamage : BattleResults
{
    protected override ArenaResult.Result Outcome => ArenaResult.Result.VICTORY;

    protected override bool IsEven => true;

    protected override void Play()
    {
        Prepare();
        Then("count up", () => { }, 3);
        ThenItTellsTheOutcome();
        Then("it tells why", () => Assert.Equal("Decided by damage", Find<Label>("ArenaResults/Head/Reason").Text), 0);
        Then("back to nobody", Forget);
    }
}
