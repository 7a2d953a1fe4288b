/*
 * Checks where a league table gets its lines for rising and falling, as seen from the tier that
 * starts at 3000.
 */
using Zorth.Client.Meta.Leagues;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

public sealed class LeagueLineTests
{
    private static readonly LeagueTierRow[] s_tiers = [.. new uint[] { 0, 2000, 3000, 4000 }.Select(infamy => new LeagueTierRow { MinInfamy = infamy })];

    /// <summary>
    /// Two players have 4000 or more, so the upper line follows row 2. A tier without players gets
    /// no line, as 2000 in the second case.
    /// </summary>
    [Theory]
    [InlineData("4200 4100 3500 3100 2500 1000", "2 up 4000, 4 down 2000, 5 down 0")]
    [InlineData("4200 1000", "1 up 4000, 1 down 0")]
    [InlineData("3500 3400", "")]
    [InlineData("", "")]
    public void LinesLieWhereOneRisesOrFalls(string points, string lines) =>
        Assert.Equal(lines, string.Join(", ", LeagueLine.Of([.. points.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(uint.Parse)], s_tiers[2], s_tiers)
            .Select(line => $"{line.Row} {(line.IsUp ? "up" : "down")} {line.Tier.MinInfamy}")));
}
