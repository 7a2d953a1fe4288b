namespace Zorth.Journeys;

public sealed class LandlubberJourneys
{
    /// <summary>Whoever plays so badly still comes home, sees each answer, and pays only what was asked.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void WhateverIsPressedTheHarbourHolds(int seed)
    {
        using var player = new Landlubber(seed, isYoung: seed % 2 == 0);
        player.Play(300);
    }
}
