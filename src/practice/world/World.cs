namespace Zorth.Practice;

/// <summary>
/// Simulates the other captains and their guilds. Everything is computed from a seed and the current time when it is asked for: nothing runs
/// in the background, and the account stores only what the player has changed.
/// </summary>
public sealed class World
{
    /// <summary>How many captains each league has; leaderboards show more than 100 ranks.</summary>
    private const int CaptainsPerLeague = 128;

    private readonly Dictionary<uint, WorldCaptain> m_byId;

    /// <summary>The result of <see cref="OnlineCaptains"/>, which is the same for a minute.</summary>
    private (long Minute, IReadOnlyList<WorldCaptain> Captains) m_online = (-1, []);

    /// <summary>Generates the world from the account's seed; an account without one gets this seed.</summary>
    /// <param name="readTable">Returns the text of a table by its name, or null.</param>
    public World(Account account, int seed, TimeProvider clock, Func<string, string?> readTable)
    {
        (Account, Clock) = (account, clock);
        Tables = new WorldTables(readTable);
        Quests = new QuestCatalogue(Tables);
        var state = account.Get<WorldState>();
        if (state.Seed == null)
            (state.Seed, state.StartTime) = (seed, clock.GetUtcNow());
        (Seed, StartTime) = (state.Seed.Value, state.StartTime);
        Captains = CreateCaptains();
        m_byId = Captains.ToDictionary(captain => captain.Id);
        Guilds = new GuildRegister(this);
    }

    /// <summary>The id of the first simulated captain; players have lower ones.</summary>
    public const uint FirstCaptainId = 2000;

    internal Account Account { get; }

    public TimeProvider Clock { get; }

    public int Seed { get; }

    /// <summary>When the player's account was created.</summary>
    public DateTimeOffset StartTime { get; }

    public DateTimeOffset Now => Clock.GetUtcNow();

    /// <summary>All captains but the player.</summary>
    public IReadOnlyList<WorldCaptain> Captains { get; }

    public GuildRegister Guilds { get; }

    /// <summary>The table columns that only the server reads, such as quest objectives and the contents of chests; <see cref="StaticData"/> has the rest.</summary>
    public WorldTables Tables { get; }

    /// <summary>The quests of all kinds, and the choice of those that a player gets each day and week.</summary>
    public QuestCatalogue Quests { get; }

    /// <summary>Finds a captain by id, or null.</summary>
    public WorldCaptain? Find(uint id) => m_byId.GetValueOrDefault(id);

    /// <summary>The captains who are online now, in the harbour or in battle.</summary>
    public IReadOnlyList<WorldCaptain> OnlineCaptains
    {
        get
        {
            var minute = Now.ToUnixTimeSeconds() / 60;
            if (m_online.Minute != minute)
                m_online = (minute, [.. Captains.Where(captain => captain.IsOnline)]);
            return m_online.Captains;
        }
    }

    /// <summary>Clears the cached list of online captains, after somebody was banned or unbanned, or has fought with the player.</summary>
    public void ResetOnline() => m_online = (-1, []);

    /// <summary>Whether a moderator has banned this captain from the game until after this time. When the ban began isn't stored, so earlier times count as banned too.</summary>
    public bool IsBanned(uint id, DateTimeOffset time) => Account.Get<ModerationState>().GameBans.TryGetValue(id, out var end) && end > time;

    /// <summary>Lists the captains of one league, or all, the highest infamy first.</summary>
    public IReadOnlyList<WorldCaptain> Ranking(uint? league = null) => RankingAt(Now, league);

    /// <summary>Lists the captains as <see cref="Ranking"/> did or will at this time.</summary>
    public IReadOnlyList<WorldCaptain> RankingAt(DateTimeOffset time, uint? league = null)
    {
        var (floor, ceiling) = league is { } number ? (Leagues.MinInfamyOf(number), number < Leagues.Count ? Leagues.MinInfamyOf(number + 1) : uint.MaxValue) : (0, uint.MaxValue);
        return [.. Captains.Select(captain => (captain, Infamy: captain.InfamyAt(time)))
            .Where(entry => entry.Infamy >= floor && entry.Infamy < ceiling)
            .OrderByDescending(entry => entry.Infamy).ThenBy(entry => entry.captain.Id)
            .Select(entry => entry.captain)];
    }

    /// <summary>Lists the captains who started a season in a league, the highest infamy first; they stay in its table until the season ends.</summary>
    public IReadOnlyList<WorldCaptain> SeasonRanking(Season season, uint league, DateTimeOffset time) =>
        [.. Captains.Where(captain => Leagues.TierOf(captain.InfamyAt(season.Start)).LeagueNumber == league)
            .OrderByDescending(captain => captain.InfamyAt(time)).ThenBy(captain => captain.Id)];

    /// <summary>Creates a random generator that gives the same numbers for the same subject and numbers, such as a day of <see cref="GameDates"/>.</summary>
    public Random RandomFor(string subject, long a = 0, long b = 0) => SeededRandom.Create(Seed, subject, a, b);

    private WorldCaptain[] CreateCaptains()
    {
        var leagues = Leagues.Count;
        var count = CaptainsPerLeague * (int)leagues;
        var names = CaptainNames.Generate(RandomFor("names"), count);
        var countryRandom = RandomFor("homes");
        // Each captain gets a random place in the order of infamy.
        var places = Enumerable.Range(0, count).ToArray();
        RandomFor("places").Shuffle(places);
        return [.. names.Select((name, i) =>
        {
            var id = FirstCaptainId + (uint)i;
            var league = (uint)(places[i] / CaptainsPerLeague) + 1;
            var (floor, ceiling) = (Leagues.MinInfamyOf(league), league < leagues ? Leagues.MinInfamyOf(league + 1) : Leagues.MinInfamyOf(league) * 3 / 2);
            var infamy = floor + (ceiling - floor) * (places[i] % CaptainsPerLeague + 0.5f) / CaptainsPerLeague;
            // Captains with more infamy mostly have a higher level too.
            var level = 30 * (places[i] / (float)count) + 6 * SeededRandom.Value(Seed, "level", id) - 3;
            return new WorldCaptain(this, id, name, Countries.ChooseRandom(countryRandom), Math.Clamp((int)MathF.Ceiling(level), 1, 30), (int)infamy);
        })];
    }
}
