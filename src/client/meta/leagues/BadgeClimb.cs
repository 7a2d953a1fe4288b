using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A part of a rise in season points: from one balance to another, as long as the badge stays the same.</summary>
/// <param name="Next">The next badge; the same as the current one if that is the highest.</param>
public sealed record BadgeClimb(int From, int To, BadgeLevelRow Badge, BadgeLevelRow Next)
{
    public bool IsTop => Badge == Next;

    /// <summary>The highest balance with which the player has the badge.</summary>
    public int Last => (int)Next.MinSeasonPoints - 1;

    /// <summary>Splits a rise by a number of points into one part for each badge.</summary>
    public static List<BadgeClimb> Of(int balance, int points, IEnumerable<BadgeLevelRow> rows)
    {
        // Some badges can't be earned.
        var badges = rows.Where(row => !row.Special).OrderBy(row => row.MinSeasonPoints).ToList();
        var index = Math.Max(badges.FindLastIndex(row => row.MinSeasonPoints <= balance), 0);
        var parts = new List<BadgeClimb>();
        do
        {
            var (badge, next) = (badges[index], badges[Math.Min(index + 1, badges.Count - 1)]);
            var step = badge == next ? points : Math.Min(points, (int)next.MinSeasonPoints - 1 - balance);
            parts.Add(new BadgeClimb(balance, balance + step, badge, next));
            (balance, points, index) = (balance + step, points - step, index + 1);
        }
        while (points > 0);
        return parts;
    }
}
