using Zorth.Game;

namespace Zorth.Journeys;

public sealed class TourTests
{
    /// <summary>The same way as in a window: what doesn't open, logs an error or can't be left by Escape is named.</summary>
    [Fact]
    public void EveryScreenOfTheHarbourOpensAndIsLeft()
    {
        using var journey = new Journey(frameSeconds: 1 / 20f);
        using var tour = new Tour(journey.Server, _ => { });
        journey.Until(() =>
        {
            tour.Step();
            return tour.HasEnded;
        }, "The end of the tour", 600);
        Assert.Empty(tour.Faults);
    }
}
