namespace Zorth.Practice;

/// <summary>Fills a match with captains: the player, if there is one, and bots for captains of the world whose level is near the player's.</summary>
public static class MatchParticipants
{
    public const int TeamSize = 5;

    /// <summary>Largest number of ships of one type on a side, as long as there are other captains to choose.</summary>
    private const int MaxShipsOfAType = 2;

    /// <summary>The sides that are decided before a match is filled: the player's, and those of captains who are sure to take part.</summary>
    public sealed record Sides(uint PlayersTeam, IReadOnlyList<(WorldCaptain Captain, uint Team)> Guests);

    /// <summary>What decides who sails with and against the player, and how well: in a battle without a player, that of the captains it is made for.</summary>
    public sealed record PlayerStrength
    {
        public required int CaptainLevel { get; init; }

        public required int ShipLevel { get; init; }

        /// <summary>Battles that the player has fought: the first ones are made easier. By default there were many.</summary>
        public int Battles { get; init; } = int.MaxValue;

        /// <summary>Battles that the player has lost since the last victory.</summary>
        public int Defeats { get; init; }

        /// <summary>The player's infamy in a ranked battle, else null: it decides who the opponents are and how good their crews are.</summary>
        public uint? Infamy { get; init; }

        /// <summary>Added to the skill that bots have at this captain level.</summary>
        public float ExtraSkill { get; init; }
    }

    /// <summary>Draws the player's side, 1 or 2, and with it the end of the map at which the player starts. In a free for all it is 1: there the starting places are shuffled.</summary>
    public static uint RandomSide(Match match) => match.IsFreeForAll ? 1 : (uint)match.Random.Next(1, 3);

    /// <summary>Adds captains until there are two sides of five, or up to ten who fight alone.</summary>
    /// <param name="player">Makes the player's fighter for a side; null if no player takes part.</param>
    /// <param name="sides">Sides that are decided already, as in custom battles; null to draw them.</param>
    public static void Fill(Match match, World world, PlayerStrength strength, Func<uint, Fighter>? player = null, Sides? sides = null)
    {
        var (captainLevel, shipLevel, infamy) = (strength.CaptainLevel, strength.ShipLevel, strength.Infamy);
        var playersTeam = sides?.PlayersTeam ?? (player == null ? 1 : RandomSide(match));
        var skill = new BotSkill(Math.Max(BotSkill.ForCaptain(captainLevel).Level + strength.ExtraSkill, 0));
        var opponentSkill = new BotSkill(skill.Level - Math.Max(BotSkill.EaseForNewcomers(strength.Battles), BotSkill.EaseAfterDefeats(strength.Defeats)));
        var count = match.IsFreeForAll ? Math.Clamp(match.Map.FreeForAllStarts.Length, 2, 10) : TeamSize * 2;
        var opponents = OpponentFinder.Find(world, captainLevel, shipLevel, infamy, match.Random).ToList();
        if (player != null)
            match.Add(player(playersTeam));
        void Join(WorldCaptain captain, OwnedShip ship, uint team)
        {
            var crewLevel = team != playersTeam && infamy is { } rating ? Leagues.OpponentCrewLevel(rating) : 0;
            var adjusted = AdjustToPlayer(ship, captainLevel, shipLevel);
            var fighter = match.Add(MakeFighter(captain, adjusted, team, adjusted.Level, crewLevel));
            fighter.Bot = new Bot(match, fighter, team == playersTeam ? skill : opponentSkill, captain.Personality);
        }
        foreach (var (guest, team) in sides?.Guests ?? [])
            Join(guest, guest.Ships[0], team);
        opponents.RemoveAll(entry => match.Fighters.Any(fighter => fighter.Id == entry.Captain.Id));
        for (var i = match.Fighters.Count; i < count; i++)
        {
            var team = match.IsFreeForAll ? (uint)i + 1 : match.Fighters.Count(fighter => fighter.Team == 1) <= match.Fighters.Count(fighter => fighter.Team == 2) ? 1u : 2;
            var index = opponents.FindIndex(entry => match.Fighters.Count(fighter => fighter.Team == team && fighter.Fitting.Ship == entry.Ship.Row) < MaxShipsOfAType);
            var (captain, ship) = opponents[Math.Max(index, 0)];
            opponents.RemoveAt(Math.Max(index, 0));
            Join(captain, ship, team);
        }
    }

    /// <summary>Brings a captain's ship near the player's in level and rarity: a fair battle matters more than that the ship is the same as in the last one.</summary>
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
