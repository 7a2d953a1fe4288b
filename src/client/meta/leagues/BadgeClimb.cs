using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>One stretch of the season points' way: between two badges, from one balance to another.</summary>
/// <param name="Next">The same as the badge once the highest is won.</param>
public sealed record BadgeClimb(int From, int To, BadgeLevelRow Badge, BadgeLevelRow Next)
{
    public bool IsTop => Badge == Next;

    /// <summary>The last balance that still belongs to the badge.</summary>
    public int Last => (int)Next.MinSeasonPoints - 1;

    /// <summary>The way of so many new points, badge by badge.</summary>
    public static List<BadgeClimb> Of(int balance, int points, IEnumerable<BadgeLevelRow> rows)
    {
        // Some badges can't be earned.
        var badges = rows.Where(row => !row.Special).OrderBy(row => row.MinSeasonPoints).ToList();
        var at = Math.Max(badges.FindLastIndex(row => row.MinSeasonPoints <= balance), 0);
        var way = new List<BadgeClimb>();
        do
        {
            var (badge, next) = (badges[at], badges[Math.Min(at + 1, badges.Count - 1)]);
            var step = badge == next ? points : Math.Min(points, (int)next.MinSeasonPoints - 1 - balance);
            way.Add(new BadgeClimb(balance, balance + step, badge, next));
            (balance, points, at) = (balance + step, points - step, at + 1);
        }
        while (points > 0);
        return way;
    }
}
