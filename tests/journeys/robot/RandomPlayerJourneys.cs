using System.Globalization;

namespace Zorth.Journeys;

public sealed class RandomPlayerJourneys
{
    /// <summary>ROBOTS=100 ./test '--filter-class' '*RandomPlayerJourneys' sends so many others out, with seeds from ROBOT on. The suite keeps its few, so that chance never fails it.</summary>
    public static IEnumerable<TheoryDataRow<int>> Seeds
    {
        get
        {
            static int Setting(string name, int value) => int.TryParse(Environment.GetEnvironmentVariable(name), CultureInfo.InvariantCulture, out var given) ? given : value;
            return Enumerable.Range(Setting("ROBOT", 1), Setting("ROBOTS", 4)).Select(seed => new TheoryDataRow<int>(seed));
        }
    }

    /// <summary>Whoever plays so badly still comes home, sees each answer, and pays only what was asked.</summary>
    [Theory]
    [MemberData(nameof(Seeds))]
    public void WhateverIsPressedTheHarbourHolds(int seed)
    {
        using var player = new RandomPlayer(seed, isYoung: seed % 2 == 0);
        player.Play(300);
    }
}
