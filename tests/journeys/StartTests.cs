using Zorth.Battle;
using Zorth.Engine;
using Zorth.Startup;

namespace Zorth.Journeys;

public class StartTests
{
    [Fact]
    public void FromTheFirstSceneToTheHarbour()
    {
        using var journey = new Journey();
        journey.Until(() => Bootstrap.Instance is { Status: Bootstrap.State.DONE }, "The end of start-up");
        journey.Until(() => InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The harbour");
        Assert.Equal("harbour", Scenes.ActiveName);
        Assert.DoesNotContain(journey.Errors, e => !e.Contains("loading screen"));
    }
}
