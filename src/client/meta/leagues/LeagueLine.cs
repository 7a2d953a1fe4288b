using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A border in the league's table: who is above it rises, or who is below it falls.</summary>
/// <param name="Row">How many rows lie above it.</param>
/// <param name="Tier">Where those come to whom it matters.</param>
public sealed record LeagueLine(int Row, LeagueTierRow Tier, bool IsUp)
{
    /// <param name="points">The infamy of each row, the best first.</param>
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
