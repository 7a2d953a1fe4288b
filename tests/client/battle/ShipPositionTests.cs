/*
 * Checks the tab-separated line that a debug sample of server and client positions prints.
 */
using System.Numerics;
using Zorth.Client.DevTools;

namespace Zorth.Client.Tests;

public sealed class ShipPositionTests
{
    [Fact]
    public void ALineTellsTheDifferenceTheShortWayRound()
    {
        var sample = new DebugShipPositions.Sample { Server = (new Vector3(1.5f, 0, 2), 3.1f), Client = (new Vector3(2, 0, 2), -3.1f) };
        var values = sample.ToString()!.Split('\t');
        Assert.Equal(("0,5", "0", "0,5"), (values[6], values[7], values[9]));
        // From 3.1 over PI to -3.1 is 2 * PI - 6.2, about 0.083, and not 6.2.
        Assert.StartsWith("0,083", values[8]);
    }
}
