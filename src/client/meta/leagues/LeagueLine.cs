using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A line in a league's leaderboard: players above it are promoted, or those below it are relegated.</summary>
/// <param name="Row">The number of rows above the line.</param>
/// <param name="Tier">The tier to which these players move.</param>
public sealed record LeagueLine(int Row, LeagueTierRow Tier, bool IsUp)
{
    /// <param name="points">The infamy in each row, the highest first.</param>
    public static List<LeagueLine> Of(IReadOnlyList<uint> points, LeagueTierRow own, IReadOnlyCollection<LeagueTierRow> tiers)
    {
        var lines = new List<LeagueLine>();
        LeagueTierRow TierOf(uint infamy) => tiers.Where(tier => tier.MinInfamy <= infamy).MaxBy(tier => tier.MinInfamy) ?? tiers.MinBy(tier => tier.MinInfamy)!;
        for (var row = 0; row <= points.Count; row++)
        {
            var (above, below) = (row > 0 ? TierOf(points[row - 1]) : null, row < points.Count ? TierOf(points[row]) : null);
            if (above == below)
                continue;
            if (above?.MinInfamy > own.MinInfamy)
                lines.Add(new LeagueLine(row, above, true));
            if (below?.MinInfamy < own.MinInfamy)
                lines.Add(new LeagueLine(row, below, false));
        }
        return lines;
    }
}
