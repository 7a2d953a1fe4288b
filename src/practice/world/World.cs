namespace Zorth.Practice;

/// <summary>
/// The other captains of the world, their guilds, its days and its chance. All follows from a seed and the time whenever it is
/// asked for: nothing runs in the background, and only what the player has changed is kept.
/// </summary>
public sealed class World
{
    /// <summary>Captains of every league; a table must go on past rank 100.</summary>
    private const int PerLeague = 128;

    private readonly Dictionary<uint, WorldCaptain> m_byId;
    private (long Minute, IReadOnlyList<WorldCaptain> Skippers) m_online = (-1, []);

    /// <param name="read">The text of a table by its name.</param>
    public World(Account account, int seed, TimeProvider clock, Func<string, string?> read)
    {
        (Account, Clock) = (account, clock);
        Tables = new WorldTables(read);
        Quests = new QuestCatalogue(Tables);
        var beginning = account.Get<WorldState>();
        if (beginning.Seed == null)
            (beginning.Seed, beginning.Time) = (seed, clock.GetUtcNow());
        (Seed, Begun) = (beginning.Seed.Value, beginning.Time);
        Captains = MakeCast();
        m_byId = Captains.ToDictionary(captain => captain.Id);
        Guilds = new GuildRegister(this);
    }

    /// <summary>The number of the first captain; players have lower ones.</summary>
    public const uint FirstCaptain = 2000;

    internal Account Account { get; }

    public TimeProvider Clock { get; }

    public int Seed { get; }

    /// <summary>When the player first came.</summary>
    public DateTimeOffset Begun { get; }

    public DateTimeOffset Now => Clock.GetUtcNow();

    /// <summary>Everybody but the player.</summary>
    public IReadOnlyList<WorldCaptain> Captains { get; }

    public GuildRegister Guilds { get; }

    public WorldTables Tables { get; }

    public QuestCatalogue Quests { get; }

    /// <summary>Who has this number; null if nobody has.</summary>
    public WorldCaptain? Find(uint id) => m_byId.GetValueOrDefault(id);

    /// <summary>Who is there now, in the harbour or in battle.</summary>
    public IReadOnlyList<WorldCaptain> Online
    {
        get
        {
            var minute = Now.ToUnixTimeSeconds() / 60;
            if (m_online.Minute != minute)
                m_online = (minute, [.. Captains.Where(captain => captain.IsOnline)]);
            return m_online.Skippers;
        }
    }

    /// <summary>Somebody was sent away or let in.</summary>
    public void ForgetOnline() => m_online = (-1, []);

    /// <summary>Kept from the game by a moderator.</summary>
    public bool IsBanned(uint id, DateTimeOffset time) => Account.Get<ModerationState>().GameBans.TryGetValue(id, out var end) && end > time;

    /// <summary>All captains by their infamy, the highest first; of one league, or of all.</summary>
    public IReadOnlyList<WorldCaptain> Ranking(uint? league = null) => RankingAt(Now, league);

    public IReadOnlyList<WorldCaptain> RankingAt(DateTimeOffset time, uint? league = null)
    {
        var (floor, ceiling) = league is { } number ? (Leagues.FloorOf(number), number < Leagues.Count ? Leagues.FloorOf(number + 1) : uint.MaxValue) : (0, uint.MaxValue);
        return [.. Captains.Select(captain => (captain, Infamy: captain.InfamyAt(time)))
            .Where(entry => entry.Infamy >= floor && entry.Infamy < ceiling)
            .OrderByDescending(entry => entry.Infamy).ThenBy(entry => entry.captain.Id)
            .Select(entry => entry.captain)];
    }

    /// <summary>The table of a league in a season: who began there stays to its end, however far they rise or fall.</summary>
    public IReadOnlyList<WorldCaptain> SeasonRanking(Season season, uint league, DateTimeOffset time) =>
        [.. Captains.Where(captain => Leagues.TierOf(captain.InfamyAt(season.Start)).LeagueNumber == league)
            .OrderByDescending(captain => captain.InfamyAt(time)).ThenBy(captain => captain.Id)];

    /// <summary>Dice that fall the same for the same subject and numbers, say a day or a span of <see cref="GameDates"/>.</summary>
    public Random RandomFor(string subject, long a = 0, long b = 0) => SeededRandom.Create(Seed, subject, a, b);

    private WorldCaptain[] MakeCast()
    {
        var leagues = Leagues.Count;
        var count = PerLeague * (int)leagues;
        var names = CaptainNames.Draw(RandomFor("names"), count);
        var homes = RandomFor("homes");
        var places = Enumerable.Range(0, count).ToArray();
        RandomFor("places").Shuffle(places);
        return [.. names.Select((name, i) =>
        {
            var id = FirstCaptain + (uint)i;
            var league = (uint)(places[i] / PerLeague) + 1;
            var (floor, ceiling) = (Leagues.FloorOf(league), league < leagues ? Leagues.FloorOf(league + 1) : Leagues.FloorOf(league) * 3 / 2);
            var worth = floor + (ceiling - floor) * (places[i] % PerLeague + 0.5f) / PerLeague;
            // The better ones have mostly sailed longer too.
            var level = 30 * (places[i] / (float)count) + 6 * SeededRandom.Share(Seed, "level", id) - 3;
            return new WorldCaptain(this, id, name, Countries.Draw(homes), Math.Clamp((int)MathF.Ceiling(level), 1, 30), (int)worth);
        })];
    }
}
