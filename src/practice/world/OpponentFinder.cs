namespace Zorth.Practice;

/// <summary>Chooses simulated captains for a battle.</summary>
public static class OpponentFinder
{
    /// <summary>
    /// Lists all captains who aren't banned, each with their most suitable ship, the best match first: those with about the player's level, ship
    /// level and infamy, and rather those who are online.
    /// </summary>
    /// <param name="infamy">The player's infamy, if the battle is ranked.</param>
    public static IReadOnlyList<(WorldCaptain Captain, OwnedShip Ship)> Find(World world, int captainLevel, int shipLevel, uint? infamy, Random random)
    {
        var all = new List<(float Distance, WorldCaptain Captain, OwnedShip Ship)>();
        foreach (var captain in world.Captains)
        {
            if (world.IsBanned(captain.Id, world.Now))
                continue;
            // Not who only stays after the last battle: the player would meet the same captains again and again.
            var distance = Math.Abs(captain.Level - captainLevel) + (captain.IsUsuallyOnline ? 0 : 2) + random.NextSingle() * 5;
            if (infamy is { } playerInfamy)
                distance += Math.Abs(captain.Infamy - (float)playerInfamy) / 12;
            var ship = captain.Ships.MinBy(ship => Math.Abs(ship.Level - shipLevel) + random.NextSingle() * 3)!;
            all.Add((distance + Math.Abs(ship.Level - shipLevel), captain, ship));
        }
        return [.. all.OrderBy(entry => entry.Distance).Select(entry => (entry.Captain, entry.Ship))];
    }
}
