namespace Zorth.Practice;

/// <summary>Finds captains for a battle.</summary>
public static class OpponentFinder
{
    /// <summary>
    /// Everybody with the ship that fits best, the most suitable first: who has come about as far as the player, in ships about as good,
    /// and rather those who are there.
    /// </summary>
    /// <param name="infamy">Of the player, if it counts.</param>
    public static IReadOnlyList<(WorldCaptain Skipper, OwnedShip Ship)> Find(World world, int captainLevel, int shipLevel, uint? infamy, Random random)
    {
        var all = new List<(float Distance, WorldCaptain Skipper, OwnedShip Ship)>();
        foreach (var captain in world.Captains)
        {
            if (world.IsBanned(captain.Id, world.Now))
                continue;
            var distance = Math.Abs(captain.Level - captainLevel) + (captain.IsOnline ? 0 : 2) + random.NextSingle() * 5;
            if (infamy is { } own)
                distance += Math.Abs(captain.Infamy - (float)own) / 12;
            var ship = captain.Ships.MinBy(ship => Math.Abs(ship.Level - shipLevel) + random.NextSingle() * 3)!;
            all.Add((distance + Math.Abs(ship.Level - shipLevel), captain, ship));
        }
        return [.. all.OrderBy(entry => entry.Distance).Select(entry => (entry.Skipper, entry.Ship))];
    }
}
