using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>
/// A simulated captain. Name, country and personality never change; level, infamy, ships and activity are computed from the current time
/// when they are asked for.
/// </summary>
public sealed class WorldCaptain
{
    private const int HighestLevel = 30;

    /// <summary>How far the infamy goes up and down around the captain's base value.</summary>
    private const int InfamyVariation = 45;

    /// <summary>How many minutes an online captain spends in each battle, and in the harbour before it.</summary>
    private const double BattleMinutes = 5;
    private const double HarbourMinutes = 15;

    /// <summary>How long a captain stays online after a battle with the player, whatever their usual hours.</summary>
    private static readonly TimeSpan s_timeAfterBattle = TimeSpan.FromMinutes(20);

    private readonly World m_world;
    private readonly int m_firstLevel;

    /// <summary>How fast the level rises, from 0 to 1.</summary>
    private readonly float m_levelGrowth;

    private readonly int m_baseInfamy;

    /// <summary>The captain's last battle with the player: when it began, and when it ended or will end at the latest.</summary>
    private (DateTimeOffset Start, DateTimeOffset End) m_battleWithPlayer;

    internal WorldCaptain(World world, uint id, string name, string countryLetters, int firstLevel, int baseInfamy)
    {
        (m_world, Id, Name, CountryLetters, m_firstLevel, m_baseInfamy) = (world, id, name, countryLetters, firstLevel, baseInfamy);
        Personality = (Personality)(RandomValue("temper") * Enum.GetValues<Personality>().Length);
        // Half of the captains stay on their level.
        m_levelGrowth = Math.Max(RandomValue("zeal") - 0.5f, 0) * 2;
        Tag = PlayerTags.Make(SeededRandom.Create(world.Seed, "tag", id));
    }

    public uint Id { get; }

    public string Name { get; }

    /// <summary>The tag by which others find the captain.</summary>
    public string Tag { get; }

    /// <summary>The two letters of the captain's country.</summary>
    public string CountryLetters { get; }

    /// <summary>The captain's country as messages number it.</summary>
    public uint Country => Countries.CodeOf(CountryLetters);

    public Personality Personality { get; }

    /// <summary>A random number from 0 to 1 that is always the same for this captain, subject and number.</summary>
    public float RandomValue(string subject, long number = 0) => SeededRandom.Value(m_world.Seed, subject, Id, number);

    public int Level => LevelAt(m_world.Now);

    /// <summary>The captain's level at a time. It rises quickly at first, and more slowly with the months.</summary>
    public int LevelAt(DateTimeOffset time)
    {
        var weeks = Math.Max(0, (time - m_world.StartTime).TotalDays / 7);
        return Math.Min(HighestLevel, m_firstLevel + (int)(m_levelGrowth * 2.5 * Math.Sqrt(weeks)));
    }

    /// <summary>The experience points of the captain's level.</summary>
    public uint Xp
    {
        get
        {
            var level = Level;
            return (uint)StaticData.Captain.Where(row => row.LevelID <= level).Sum(row => row.XPReq) + 1;
        }
    }

    public uint Infamy => InfamyAt(m_world.Now);

    public uint InfamyAt(DateTimeOffset time)
    {
        var week = GameDates.WeekOf(time);
        var passed = (float)((time - GameDates.StartOfWeek(week)).TotalDays / 7);
        float VariationOf(int number) => (RandomValue("form", number) * 2 - 1) * InfamyVariation;
        return (uint)Math.Max(0, BaseInfamyAt(time) + float.Lerp(VariationOf(week), VariationOf(week + 1), passed));
    }

    /// <summary>The infamy without weekly ups and downs. In the top league it climbs anew from the league's threshold each season.</summary>
    private float BaseInfamyAt(DateTimeOffset time)
    {
        var top = Leagues.TopLeagueMinInfamy;
        if (m_baseInfamy <= top || GameDates.SeasonAt(time) is not { } season)
            return m_baseInfamy;
        var passed = time >= season.End ? 0 : (float)((time - season.Start) / (season.End - season.Start));
        return top + (m_baseInfamy - top) * (0.15f + 0.85f * passed);
    }

    public LeagueTierRow League => Leagues.TierOf(Infamy);

    /// <summary>The number of the badge beside the name, which rises with the level.</summary>
    public uint Badge => (uint)Math.Min(Level / 3, StaticData.BadgeLevels.Count - 2);

    public Guild? Guild => m_world.Guilds.FindGuildOf(Id);

    /// <summary>The captain's ships, the favourite first.</summary>
    public IReadOnlyList<OwnedShip> Ships
    {
        get
        {
            var level = Level;
            var available = StaticData.Ships.Where(ship => ship.InShipyard && ship.CaptainRequirement <= Math.Max(level, 2)).OrderBy(ship => RandomValue("taste", ship.ID)).ToList();
            var count = Math.Clamp(1 + level / 3, 1, available.Count);
            return [.. available.Take(count).Select((ship, place) => new OwnedShip(ship, ShipLevel(level, place), RarityAt(level), SkinOf(ship)))];
        }
    }

    /// <summary>The rarity of the items that captains of a level have.</summary>
    public static int RarityAt(int level) => Math.Clamp(1 + level / 10, 1, 4);

    /// <summary>The level of a captain's ship; the favourite one has the highest.</summary>
    private int ShipLevel(int level, int place) => Math.Clamp((int)MathF.Round(level * (0.85f - 0.1f * place) + RandomValue("yard", place) * 2 - 1), 1, HighestLevel);

    /// <summary>The item id of the ship's skin; 0 for none, as with most captains.</summary>
    private uint SkinOf(ShipRow ship)
    {
        var skins = StaticData.ShipSkins.Where(row => row.ShipType == ship.IDText).ToList();
        var choice = (int)(RandomValue("paint", ship.ID) * (skins.Count * 2 + 1));
        return Level >= 6 && choice < skins.Count ? skins[choice].ID : 0;
    }

    public CaptainActivity Activity => ActivityAt(m_world.Now);

    public bool IsOnline => Activity != CaptainActivity.Away;

    /// <summary>Notes a battle with the player: the captain is in battle until it ends, and then in the harbour for a while.</summary>
    /// <param name="end">When it ended, or will end at the latest.</param>
    public void NoteBattleWithPlayer(DateTimeOffset start, DateTimeOffset end)
    {
        // A battle that the player has left may end during the next one.
        if (start >= m_battleWithPlayer.Start)
            m_battleWithPlayer = (start, end);
    }

    /// <summary>What the captain does at a time.</summary>
    public CaptainActivity ActivityAt(DateTimeOffset time)
    {
        if (m_world.IsBanned(Id, time))
            return CaptainActivity.Away;
        if (time >= m_battleWithPlayer.Start && time < m_battleWithPlayer.End + s_timeAfterBattle)
            return time < m_battleWithPlayer.End ? CaptainActivity.Battle : CaptainActivity.Harbour;
        if (FindVisitStart(time) is not { } start)
            return CaptainActivity.Away;
        var passed = (time - start).TotalMinutes % (BattleMinutes + HarbourMinutes);
        return passed < HarbourMinutes ? CaptainActivity.Harbour : CaptainActivity.Battle;
    }

    /// <summary>Whether the captain would be online now without a battle with the player.</summary>
    public bool IsUsuallyOnline => FindVisitStart(m_world.Now) != null;

    /// <summary>Finds when the captain came online, if this is one of their usual hours; else null.</summary>
    private DateTimeOffset? FindVisitStart(DateTimeOffset time)
    {
        var today = GameDates.DayOf(time);
        for (var day = today - 1; day <= today; day++)
        {
            if (VisitOn(day) is var (start, end) && start <= time && time < end)
                return start;
        }
        return null;
    }

    /// <summary>From when to when the captain is online on a day; null if they aren't. Most play in the evening of their country.</summary>
    private (DateTimeOffset Start, DateTimeOffset End)? VisitOn(int day)
    {
        if (RandomValue("visits", day) > 0.5f + 0.45f * RandomValue("habit"))
            return null;
        // The sum of two random numbers is mostly near the middle. Some captains play in the daytime.
        var hour = (RandomValue("early") < 0.3f ? 4 : 13) + 7 * (RandomValue("hour") + RandomValue("hour2")) + 2 * RandomValue("today", day) - Countries.UtcOffsetHours(CountryLetters);
        var start = GameDates.StartOfDay(day).AddHours(hour);
        return (start, start.AddMinutes(35 + 150 * RandomValue("stay", day)));
    }

    /// <summary>Lists when the captain's battles between two times ended.</summary>
    public IEnumerable<DateTimeOffset> BattlesBetween(DateTimeOffset from, DateTimeOffset to)
    {
        for (var day = GameDates.DayOf(from) - 1; day <= GameDates.DayOf(to); day++)
        {
            if (VisitOn(day) is not var (start, end))
                continue;
            for (var over = start.AddMinutes(HarbourMinutes + BattleMinutes); over <= end && over <= to; over = over.AddMinutes(HarbourMinutes + BattleMinutes))
            {
                if (over > from)
                    yield return over;
            }
        }
    }

    /// <summary>When the captain was last online; now if they are.</summary>
    public DateTimeOffset LastSeen
    {
        get
        {
            var now = m_world.Now;
            var afterBattle = m_battleWithPlayer.Start <= now ? m_battleWithPlayer.End + s_timeAfterBattle : default;
            for (var day = GameDates.DayOf(now); ; day--)
            {
                if (VisitOn(day) is not var (start, end) || start > now)
                    continue;
                var last = end > afterBattle ? end : afterBattle;
                return last < now ? last : now;
            }
        }
    }

    /// <summary>Whether the captain has been online at this time or later, and so has answered what came before.</summary>
    public bool WasOnlineSince(DateTimeOffset time) => LastSeen >= time && !m_world.IsBanned(Id, m_world.Now);

    /// <summary>How many battles the captain has fought and won, and how many ships they sank.</summary>
    public (uint Fought, uint Won, uint Sunk) BattleRecord
    {
        get
        {
            var level = Level;
            var fought = (uint)(level * level * (0.35f + 0.2f * RandomValue("battles")) + 1 + Math.Max(0, (m_world.Now - m_world.StartTime).TotalDays) * 3 * m_levelGrowth);
            return (fought, (uint)(fought * (0.44f + 0.12f * RandomValue("luck"))), (uint)(fought * (0.6f + 0.7f * RandomValue("aim"))));
        }
    }

    /// <summary>Makes the captain's entry in a list of players.</summary>
    public MemberInfo ToMember()
    {
        var member = new MemberInfo { id = Id, name = Name, country = Country, captain_level = (uint)Level, badge = Badge, infamy = Infamy };
        if (Guild is { } guild)
            (member.guild_id, member.guild_name, member.guild_tag, member.flags) = (guild.Id, guild.Name, guild.Tag, guild.RoleOf(Id));
        return member;
    }

    /// <summary>Makes the captain's entry in a leaderboard.</summary>
    public Leaderboard.Entry ToLeaderboardEntry(int rank)
    {
        var entry = new Leaderboard.Entry { rank = (uint)rank, id = Id, name = Name, points = Infamy, country = Country, captain_level = (uint)Level, badge = Badge };
        if (Guild is { } guild)
            (entry.guild_id, entry.guild_name, entry.guild_tag) = (guild.Address, guild.Name, guild.Tag);
        return entry;
    }

    /// <summary>Makes the captain's profile, with all ships and their items.</summary>
    public PlayerProfile2 ToProfile()
    {
        var (fought, won, sunk) = BattleRecord;
        var profile = new PlayerProfile2
        {
            user_id = Id,
            name = Name,
            captain_level = (uint)Level,
            tag = Tag,
            country = Country,
            badge = Badge,
            infamy = Infamy,
            battle_count = fought,
            win_count = won,
            kills = sunk,
            league_tier = League.TierID,
            league_id = League.LeagueNumber,
            active_ship = 0,
        };
        if (Guild is { } guild)
            (profile.guild_id, profile.guild_name, profile.guild_tag) = (guild.Id, guild.Name, guild.Tag);
        if (GameDates.SeasonAt(m_world.Now) is { } season)
        {
            profile.season_id = season.Number;
            profile.last_season_infamy = InfamyAt(season.Start);
        }
        var ships = Ships;
        var number = 0u;
        for (var context = 0; context < ships.Count; context++)
        {
            var fitting = ships[context].Fitting;
            profile.items.Add(new Item { transient_id = ++number, type = fitting.Ship.ID, xp = (uint)fitting.Level - 1, context = context, index = -2, power_score = fitting.PowerScore });
            foreach (var item in fitting.MakeItems())
            {
                (item.transient_id, item.context) = (++number, context);
                profile.items.Add(item);
            }
        }
        return profile;
    }
}
