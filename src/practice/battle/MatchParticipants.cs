namespace Zorth.Practice;

/// <summary>Fills a match with captains: the player, if there is one, and others of the world that fit the player's level.</summary>
public static class MatchParticipants
{
    public const int TeamSize = 5;

    /// <summary>Most ships of one type on a side.</summary>
    private const int MostOfAType = 2;

    /// <summary>The player's side, and captains who have a place already, with the sides on which they fight.</summary>
    public sealed record Sides(uint Own, IReadOnlyList<(WorldCaptain Captain, uint Team)> Guests);

    /// <summary>Draws the player's side, and with it the end from which the player sees the map. In a free for all the berths are shuffled instead.</summary>
    public static uint RandomSide(Match match) => match.IsFreeForAll ? 1 : (uint)match.Random.Next(1, 3);

    /// <summary>Adds captains until there are two sides of five, or up to ten who fight alone.</summary>
    /// <param name="player">Makes the player's own captain for a side.</param>
    /// <param name="battles">Battles that the player has fought: the first ones are made easier.</param>
    /// <param name="strength">How much better the others are to be than usual.</param>
    /// <param name="infamy">Of the player, in battles that are fought for it: it decides who the rivals are and how good their crews are.</param>
    /// <param name="sides">Who has a place already, in battles that somebody arranged.</param>
    /// <param name="defeats">Battles that the player has lost since the last victory.</param>
    public static void Fill(Match match, World world, Func<uint, Fighter>? player, int captainLevel, int shipLevel, int battles, float strength = 0, uint? infamy = null, Sides? sides = null,
        int defeats = 0)
    {
        var own = sides?.Own ?? (player == null ? 1 : RandomSide(match));
        var skill = new BotSkill(Math.Max(BotSkill.ForCaptain(captainLevel).Level + strength, 0));
        var weaker = new BotSkill(skill.Level - Math.Max(BotSkill.EaseForNewcomers(battles), BotSkill.EaseAfterDefeats(defeats)));
        var count = match.IsFreeForAll ? Math.Clamp(match.Map.Alone.Length, 2, 10) : TeamSize * 2;
        var opponents = OpponentFinder.Find(world, captainLevel, shipLevel, infamy, match.Random).ToList();
        if (player != null)
            match.Add(player(own));
        void Join(WorldCaptain captain, OwnedShip ship, uint team)
        {
            var crewLevel = team != own && infamy is { } rating ? Leagues.OpponentCrewLevel(rating) : 0;
            var known = AdjustToPlayer(ship, captainLevel, shipLevel);
            var fighter = match.Add(MakeFighter(captain, known, team, known.Level, crewLevel));
            fighter.Bot = new Bot(match, fighter, team == own ? skill : weaker, captain.Personality);
        }
        foreach (var (guest, team) in sides?.Guests ?? [])
            Join(guest, guest.Ships[0], team);
        opponents.RemoveAll(entry => match.Fighters.Any(fighter => fighter.Id == entry.Captain.Id));
        for (var i = match.Fighters.Count; i < count; i++)
        {
            var team = match.IsFreeForAll ? (uint)i + 1 : match.Fighters.Count(fighter => fighter.Team == 1) <= match.Fighters.Count(fighter => fighter.Team == 2) ? 1u : 2;
            var place = opponents.FindIndex(entry => match.Fighters.Count(fighter => fighter.Team == team && fighter.Fitting.Ship == entry.Ship.Row) < MostOfAType);
            var (captain, ship) = opponents[Math.Max(place, 0)];
            opponents.RemoveAt(Math.Max(place, 0));
            Join(captain, ship, team);
        }
    }

    /// <summary>Brings a captain's ship near the player's in level and rarity: a fair battle counts for more than what the ship was like yesterday.</summary>
    public static OwnedShip AdjustToPlayer(OwnedShip ship, int captainLevel, int shipLevel) =>
        ship with { Level = Math.Clamp(ship.Level, shipLevel - 1, shipLevel + 1), Rarity = Math.Min(ship.Rarity, WorldCaptain.RarityAt(captainLevel)) };

    /// <summary>Makes a fighter of one of the world's captains, in a ship of theirs.</summary>
    /// <param name="crewLevel">The level of every crew member aboard.</param>
    public static Fighter MakeFighter(WorldCaptain captain, OwnedShip ship, uint team, int level, int crewLevel = 0)
    {
        var fitting = Fittings.MakeDefault(ship.Row, level, ship.Rarity, Fittings.CrewPerksAtLevel(crewLevel));
        fitting.Skin = ship.Skin;
        return new Fighter(captain.Id, team, captain.Name, captain.Level, fitting)
        {
            Country = captain.Country,
            Badge = captain.Badge,
            Tag = captain.Tag,
            Infamy = captain.Infamy,
            Guild = captain.Guild,
        };
    }
}
