/*
 * Checks how a gain of season points is split into one stretch per badge.
 */
using Zorth.Client.Meta.Leagues;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

public sealed class BadgeClimbTests
{
    private static readonly BadgeLevelRow[] s_badges = [.. new uint[] { 0, 1000, 2000 }.Select((points, i) => new BadgeLevelRow { BadgeLevel = (uint)i, MinSeasonPoints = points })];

    /// <summary>
    /// 900 + 250 passes the badge at 1000, so the first part stops at 999 and the second runs from
    /// there to 1150. No gain still gives one part.
    /// </summary>
    [Theory]
    [InlineData(900, 250, "900-999 999-1150")]
    [InlineData(900, 0, "900-900")]
    [InlineData(1999, 300, "1999-1999 1999-2299")]
    [InlineData(2500, 40, "2500-2540")]
    public void PointsClimbFromBadgeToBadge(int balance, int points, string way)
    {
        var climb = BadgeClimb.Of(balance, points, s_badges);
        Assert.Equal(way, string.Join(' ', climb.Select(part => $"{part.From}-{part.To}")));
        Assert.Equal(balance + points >= 2000, climb[^1].IsTop);
    }
}
