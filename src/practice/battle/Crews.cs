using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>Fills a match with captains: the player, if there is one, and bots that fit the player's level.</summary>
public static class Crews
{
    public const uint FirstBot = 0xFFFF8000;
    public const int TeamSize = 5;

    /// <param name="ship">The ship that it sails; null draws one.</param>
    public static Fighter AddBot(Match match, uint team, string name, int captainLevel, int shipLevel, BotSkill skill, ShipRow? ship = null)
    {
        var dice = match.Dice;
        ship ??= Draw(dice, captainLevel, match.Fighters.Where(f => f.Team == team).Select(f => f.Fitting.Ship));
        var level = Math.Clamp(shipLevel + dice.Next(-1, 2), 1, 30);
        var fighter = new Fighter(FirstBot + (uint)match.Fighters.Count, team, name, captainLevel, Fittings.Usual(ship, level))
        {
            Country = BotNames.Home(dice),
            Paint = PaintOf(name, ship),
        };
        match.Add(fighter);
        fighter.Bot = new Bot(match, fighter, skill);
        return fighter;
    }

    /// <summary>Some captains paint their ships, and each always the same way.</summary>
    private static uint PaintOf(string name, ShipRow ship)
    {
        var paints = StaticData.ShipSkins.Where(row => row.ShipType == ship.IDText).ToList();
        var taste = name.Sum(letter => letter) % (paints.Count * 3 + 1);
        return taste < paints.Count ? paints[taste].ID : 0;
    }

    /// <summary>A ship that a captain of this level may have; no type comes three times.</summary>
    private static ShipRow Draw(Random dice, int captainLevel, IEnumerable<ShipRow> taken)
    {
        var reach = Math.Max(captainLevel, 3) + 2;
        var there = taken.ToList();
        var choice = StaticData.Ships.Data.Where(ship => ship.InShipyard && ship.CaptainRequirement <= reach && there.Count(t => t == ship) < 2).ToList();
        return choice[dice.Next(choice.Count)];
    }

    /// <summary>Two sides of five, or everyone alone.</summary>
    /// <param name="player">Makes the player's own captain for a side.</param>
    /// <param name="battles">Battles that the player has fought: the first ones are made easier.</param>
    /// <param name="strength">How much better the others are to be than usual.</param>
    public static void Fill(Match match, Func<uint, Fighter>? player, int captainLevel, int shipLevel, int battles, float strength = 0)
    {
        var skill = new BotSkill(Math.Max(BotSkill.ForCaptain(captainLevel).Level + strength, 0));
        var weaker = battles < BotSkill.HelpedBattles ? new BotSkill(skill.Level - BotSkill.Help) : skill;
        var count = match.IsFreeForAll ? Math.Clamp(match.Map.Alone.Length, 2, 10) : TeamSize * 2;
        var names = BotNames.Draw(match.Dice, count);
        if (player != null)
            match.Add(player(1));
        for (var i = match.Fighters.Count; i < count; i++)
        {
            var team = match.IsFreeForAll ? (uint)i + 1 : i < TeamSize ? 1u : 2;
            // Captains come in all levels near the player's.
            var level = Math.Clamp(captainLevel + match.Dice.Next(-1, 2), 1, 30);
            AddBot(match, team, names[i], level, shipLevel, team == 1 ? skill : weaker);
        }
    }
}
