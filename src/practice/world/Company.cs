namespace Zorth.Practice;

/// <summary>Finds captains for a battle.</summary>
public static class Company
{
    /// <summary>
    /// Everybody with the ship that fits best, the most suitable first: who has come about as far as the player, in ships about as good,
    /// and rather those who are there.
    /// </summary>
    /// <param name="infamy">Of the player, if it counts.</param>
    public static IReadOnlyList<(Skipper Skipper, OwnedShip Ship)> Find(World world, int captainLevel, int shipLevel, uint? infamy, Random dice)
    {
        var all = new List<(float Distance, Skipper Skipper, OwnedShip Ship)>();
        foreach (var skipper in world.Skippers)
        {
            if (world.IsBanned(skipper.Id, world.Now))
                continue;
            var distance = Math.Abs(skipper.Level - captainLevel) + (skipper.IsOnline ? 0 : 2) + dice.NextSingle() * 5;
            if (infamy is { } own)
                distance += Math.Abs(skipper.Infamy - (float)own) / 12;
            var ship = skipper.Ships.MinBy(ship => Math.Abs(ship.Level - shipLevel) + dice.NextSingle() * 3)!;
            all.Add((distance + Math.Abs(ship.Level - shipLevel), skipper, ship));
        }
        return [.. all.OrderBy(entry => entry.Distance).Select(entry => (entry.Skipper, entry.Ship))];
    }
}
