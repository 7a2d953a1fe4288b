using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>
/// One of the world's captains. Who they are never changes; how far they have come, where they are and what they have follows
/// from the world's time whenever it is asked for.
/// </summary>
public sealed class WorldCaptain
{
    private const int HighestLevel = 30;

    /// <summary>Infamy goes up and down by so much around what the captain is worth.</summary>
    private const int Wandering = 45;

    /// <summary>How long a captain fights, and then sits in the harbour: some four battles a day.</summary>
    private const double BattleMinutes = 5;
    private const double HarbourMinutes = 15;

    private readonly World m_world;
    private readonly int m_firstLevel;
    private readonly float m_levelsAWeek;
    private readonly int m_worth;

    internal WorldCaptain(World world, uint id, string name, string home, int level, int worth)
    {
        (m_world, Id, Name, Home, m_firstLevel, m_worth) = (world, id, name, home, level, worth);
        Personality = (Personality)(Share("temper") * Enum.GetValues<Personality>().Length);
        // Half of them play on and off and stay where they are.
        m_levelsAWeek = Math.Max(Share("zeal") - 0.5f, 0) * 2;
        Tag = PlayerTags.Make(SeededRandom.Create(world.Seed, "tag", id));
    }

    public uint Id { get; }

    public string Name { get; }

    /// <summary>By which others find the captain.</summary>
    public string Tag { get; }

    /// <summary>Two letters.</summary>
    public string Home { get; }

    public uint Country => Countries.CodeOf(Home);

    public Personality Personality { get; }

    /// <summary>A share from 0 to 1 that is this captain's own, always the same.</summary>
    public float Share(string subject, long when = 0) => SeededRandom.Share(m_world.Seed, subject, Id, when);

    public int Level => LevelAt(m_world.Now);

    /// <summary>Quick at first, slower with the months.</summary>
    public int LevelAt(DateTimeOffset time)
    {
        var weeks = Math.Max(0, (time - m_world.Begun).TotalDays / 7);
        return Math.Min(HighestLevel, m_firstLevel + (int)(m_levelsAWeek * 2.5 * Math.Sqrt(weeks)));
    }

    /// <summary>The experience that goes with the level.</summary>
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
        float Form(int w) => (Share("form", w) * 2 - 1) * Wandering;
        return (uint)Math.Max(0, WorthAt(time) + float.Lerp(Form(week), Form(week + 1), passed));
    }

    /// <summary>The top league climbs anew from its threshold each season.</summary>
    private float WorthAt(DateTimeOffset time)
    {
        var top = Leagues.Top;
        if (m_worth <= top || GameDates.SeasonAt(time) is not { } season)
            return m_worth;
        var passed = time >= season.End ? 0 : (float)((time - season.Start) / (season.End - season.Start));
        return top + (m_worth - top) * (0.15f + 0.85f * passed);
    }

    public LeagueTierRow League => Leagues.TierOf(Infamy);

    /// <summary>The badge beside the name: grows with the seasons that were sailed.</summary>
    public uint Badge => (uint)Math.Min(Level / 3, StaticData.BadgeLevels.Count - 2);

    public Guild? Guild => m_world.Guilds.Of(Id);

    /// <summary>What the captain sails, the favourite first.</summary>
    public IReadOnlyList<OwnedShip> Ships
    {
        get
        {
            var level = Level;
            var open = StaticData.Ships.Where(ship => ship.InShipyard && ship.CaptainRequirement <= Math.Max(level, 2)).OrderBy(ship => Share("taste", ship.ID)).ToList();
            var count = Math.Clamp(1 + level / 3, 1, open.Count);
            return [.. open.Take(count).Select((ship, place) => new OwnedShip(ship, ShipLevel(level, place), RarityAt(level), Paint(ship)))];
        }
    }

    /// <summary>How rare the items are that captains of a level have.</summary>
    public static int RarityAt(int level) => Math.Clamp(1 + level / 10, 1, 4);

    /// <summary>The favourite ship is ahead of the others.</summary>
    private int ShipLevel(int level, int place) => Math.Clamp((int)MathF.Round(level * (0.85f - 0.1f * place) + Share("yard", place) * 2 - 1), 1, HighestLevel);

    /// <summary>Some captains paint their ships.</summary>
    private uint Paint(ShipRow ship)
    {
        var paints = StaticData.ShipSkins.Where(row => row.ShipType == ship.IDText).ToList();
        var taste = (int)(Share("paint", ship.ID) * (paints.Count * 2 + 1));
        return Level >= 6 && taste < paints.Count ? paints[taste].ID : 0;
    }

    public CaptainActivity Activity => ActivityAt(m_world.Now);

    public bool IsOnline => Activity != CaptainActivity.Away;

    public CaptainActivity ActivityAt(DateTimeOffset time)
    {
        if (VisitAt(time) is not { } begun || m_world.IsBanned(Id, time))
            return CaptainActivity.Away;
        var passed = (time - begun).TotalMinutes % (BattleMinutes + HarbourMinutes);
        return passed < HarbourMinutes ? CaptainActivity.Harbour : CaptainActivity.Battle;
    }

    /// <summary>When the captain came who is there at this time; null if nobody is.</summary>
    private DateTimeOffset? VisitAt(DateTimeOffset time)
    {
        var today = GameDates.DayOf(time);
        for (var day = today - 1; day <= today; day++)
        {
            if (VisitOn(day) is var (start, end) && start <= time && time < end)
                return start;
        }
        return null;
    }

    /// <summary>From when to when the captain is there on a day: most in the evening at home, and not every day.</summary>
    private (DateTimeOffset Start, DateTimeOffset End)? VisitOn(int day)
    {
        if (Share("visits", day) > 0.5f + 0.45f * Share("habit"))
            return null;
        // The sum of two throws lies near the middle. Some have the day to themselves.
        var hour = (Share("early") < 0.3f ? 4 : 13) + 7 * (Share("hour") + Share("hour2")) + 2 * Share("today", day) - Countries.HoursAhead(Home);
        var start = GameDates.StartOfDay(day).AddHours(hour);
        return (start, start.AddMinutes(35 + 150 * Share("stay", day)));
    }

    /// <summary>The ends of the battles that the captain has fought after one moment and up to another.</summary>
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

    /// <summary>When the captain was there last; now if they are.</summary>
    public DateTimeOffset LastSeen
    {
        get
        {
            var now = m_world.Now;
            for (var day = GameDates.DayOf(now); ; day--)
            {
                if (VisitOn(day) is var (start, end) && start <= now)
                    return end < now ? end : now;
            }
        }
    }

    /// <summary>Battles fought so far, and how many of them were won.</summary>
    public (uint Fought, uint Won, uint Sunk) Record
    {
        get
        {
            var level = Level;
            var fought = (uint)(level * level * (0.35f + 0.2f * Share("battles")) + 1 + Math.Max(0, (m_world.Now - m_world.Begun).TotalDays) * 3 * m_levelsAWeek);
            return (fought, (uint)(fought * (0.44f + 0.12f * Share("luck"))), (uint)(fought * (0.6f + 0.7f * Share("aim"))));
        }
    }

    public MemberInfo ToMember()
    {
        var member = new MemberInfo { id = Id, name = Name, country = Country, captain_level = (uint)Level, badge = Badge, infamy = Infamy };
        if (Guild is { } guild)
            (member.guild_id, member.guild_name, member.guild_tag, member.flags) = (guild.Id, guild.Name, guild.Tag, guild.RoleOf(Id));
        return member;
    }

    /// <summary>The line in a table of captains.</summary>
    public Leaderboard.Entry ToEntry(int rank)
    {
        var entry = new Leaderboard.Entry { rank = (uint)rank, id = Id, name = Name, points = Infamy, country = Country, captain_level = (uint)Level, badge = Badge };
        if (Guild is { } guild)
            (entry.guild_id, entry.guild_name, entry.guild_tag) = (guild.Address, guild.Name, guild.Tag);
        return entry;
    }

    public PlayerProfile2 ToProfile()
    {
        var (fought, won, sunk) = Record;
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
            profile.items.Add(new Item { transient_id = ++number, type = fitting.Ship.ID, xp = (uint)fitting.Level - 1, context = context, index = -2, power_score = fitting.Power });
            foreach (var item in fitting.MakeItems())
            {
                (item.transient_id, item.context) = (++number, context);
                profile.items.Add(item);
            }
        }
        return profile;
    }
}
