/*
 * Gives the captain the victory at 3 to 3, so that the page has to name a reason, and checks that
 * reason on the first page. Then it hurries on to the tables, which must be there before a date
 * and a tag can be set on them.
 */
using Zorth.Client.Meta.Results;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>The same page after a battle with an even score: it tells why there is a winner.</summary>
public sealed class BattleWonByDamage : BattleResults
{
    protected override ArenaResult.Result Outcome => ArenaResult.Result.VICTORY;

    /// <summary>
    /// Keeps the own side at 3 in Prepare, where a victory would otherwise make it 4.
    /// </summary>
    protected override bool IsEven => true;

    protected override void Play()
    {
        Prepare();
        Then("count up", () => { }, 3);
        ThenItTellsTheOutcome();
        Then("it tells why", () => Assert.Equal("Decided by damage", Find<Label>("ArenaResults/Head/Reason").Text), 0);
        Then("be in a hurry", () => Tap(Find("ArenaResults/Summary")), 1.5f);
        Then("go on", () => Tap(Find("ArenaResults/Go")), 1);
        Then("its date and tag stand beside mode and map", () =>
        {
            var tables = Engine.Scenes.FindOne<ArenaTeamResults>()!;
            tables.SetTimestamp(new DateTime(2031, 12, 24, 20, 30, 0, DateTimeKind.Utc).ToFileTimeUtc());
            tables.SetTag("KLMNPQRS");
        });
        Then("back to nobody", Forget);
    }
}
