/*
 * Runs a free-for-all duel for 5700 steps on each of two maps and records the SafeArea messages
 * that the match sends its listener. The recorded radii and middles are then compared with the
 * SafeCircle objective, read before the first step.
 */
using Zorth.Proto;
using Zorth.Rules.Match;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Practice.Tests;

public class SafeCircleTests
{
    private sealed class Chart : IMatchListener
    {
        public List<SafeArea> Circles { get; } = [];

        public void OnMessage(object message, Fighter? only, Fighter? except)
        {
            if (message is SafeArea circle)
                Circles.Add(circle);
        }
    }

    /// <summary>Clients shrink each circle round its middle: if the next one had another, who lay safe would lie in the storm.</summary>
    [Theory]
    [InlineData("crown")]
    [InlineData("starfish")]
    public void TheCalmCircleShrinksRoundOneMiddle(string map)
    {
        var duel = new Duel("DECK_GUN", 5, rules: BattleRules.FreeForAll, map: map);
        var (match, chart) = (duel.Match, new Chart());
        var circle = match.Objectives.OfType<SafeCircle>().Single();
        Assert.All(match.Map.FreeForAllStarts, berth => Assert.True(Vector2.Distance(berth.Place, circle.Centre) < circle.Radius));
        match.Listener = chart;
        for (var left = 190 * 30; left > 0; left--)
        {
            // Both lie where it is calm to the end.
            duel.Put(duel.Me, circle.Centre.X - 4, circle.Centre.Y);
            // Four from the middle is well inside even the last radius of 9, and placing both anew
            // before each step keeps them from drifting out.
            duel.Put(duel.Other, circle.Centre.X + 4, circle.Centre.Y);
            match.Step();
        }
        // Circles told ahead with is_next are left out here, but the check of the middles below
        // includes them.
        Assert.Equal([45, 30, 18, 9], chart.Circles.Where(told => !told.is_next).Select(told => told.radius));
        Assert.All(chart.Circles, told => Assert.Equal(circle.Centre, new Vector2(told.origin!.x, told.origin.y)));
        Assert.Equal(duel.Me.MaxHealth, duel.Me.Health);
    }
}
