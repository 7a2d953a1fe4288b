using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Each week six guilds of about the same size compare how many quests they finish.</summary>
[HubOrder(HubStep.Rest)]
public sealed class GuildRivalry : Feature
{
    private const int Rivals = 5;

    /// <summary>Tokens for each member, by the place.</summary>
    private static readonly uint[] s_prizes = [20, 15, 12, 9, 6, 4];

    /// <summary>Who comes shortly before the end has no part in the prize.</summary>
    private static readonly TimeSpan s_shortly = TimeSpan.FromDays(2);

    private static readonly TimeSpan s_between = TimeSpan.FromMinutes(2);

    private readonly Dictionary<(uint Guild, int Week), (uint Score, float Progress, uint Best, DateTimeOffset At)> m_known = [];
    private DateTimeOffset m_lookAt;
    private string m_told = "";
    private int m_toldWeek;

    private Guild? Own => World.Guilds.PlayersGuild;

    private uint Me => Account.Get<ProfileState>().UserId;

    private int ThisWeek => GameDates.WeekOf(UtcNow);

    protected internal override void Start()
    {
        On<GetGuildRivalryLeaderboard>(_ => SendAll());
        On<ClaimGuildRivalryReward>(message =>
        {
            PayPrize((int)Math.Min(message.rivalry_id, int.MaxValue));
            Get<Wallet>().SendBalances();
        });
    }

    /// <summary>Pays the prize of a regatta that is over, unless that was done before.</summary>
    public void PayPrize(int week)
    {
        if (week >= ThisWeek || Get<GuildQuests>().WorkOf(week) is not { IsPrizeTaken: false } work || !Takes(week))
            return;
        KeepCup(week);
        work.IsPrizeTaken = true;
        if (!IsLate(week))
            Get<Wallet>().Add(ResourceType.Type.SC_GUILD, (int)PrizeOf(week));
    }

    /// <summary>A guild founded in the middle of a week waits for the next one.</summary>
    private bool Takes(int week) => Own is { } guild && Get<GuildQuests>().WorkOf(week) != null && !(World.Guilds.FoundedAt(guild.Id) > GameDates.StartOfWeek(week));

    private bool IsLate(int week) => Account.Get<GuildRegisterState>().MemberSince.GetValueOrDefault(Me) > GameDates.StartOfWeek(week + 1) - s_shortly;

    private List<Guild> In(int week)
    {
        var (guild, work) = (Own!, Get<GuildQuests>().WorkOf(week)!);
        // Drawn once, since sizes change.
        if (work.Rivals.Count == 0)
        {
            var near = World.Guilds.All.Where(other => other.Id != guild.Id && other.MemberCount > 0).OrderBy(other => Math.Abs(other.MemberCount - guild.MemberCount)).Take(Rivals * 2).ToArray();
            World.RandomFor("regatta", week).Shuffle(near);
            work.Rivals.AddRange(near.Take(Rivals).Select(other => other.Id));
        }
        return [guild, .. work.Rivals.Select(World.Guilds.Find).OfType<Guild>()];
    }

    /// <summary>Quests done in a week, and who did most for them.</summary>
    private (uint Score, float Progress, uint Best) ResultOf(Guild guild, int week)
    {
        // What was found before a week's end isn't its result.
        if (m_known.TryGetValue((guild.Id, week), out var known) && (week < ThisWeek ? known.At >= GameDates.StartOfWeek(week + 1) : known.At + s_between > UtcNow))
            return (known.Score, known.Progress, known.Best);
        var end = week < ThisWeek ? GameDates.StartOfWeek(week + 1).AddTicks(-1) : UtcNow;
        var state = (guild.Id == Own?.Id ? Get<GuildQuests>().WeekOf(week) : null) ?? new GuildWeek(World, guild, end);
        var tasks = state.Opened.SelectMany(board => board).ToList();
        var best = tasks.SelectMany(task => task.By.Keys).Distinct().OrderByDescending(member => tasks.Sum(task => task.CupsOf(member))).FirstOrDefault();
        m_known[(guild.Id, week)] = ((uint)state.Score, state.Progress, best, UtcNow);
        return ((uint)state.Score, state.Progress, best);
    }

    private List<GuildRivalryEntry> Standings(int week)
    {
        var order = In(week).Select(guild => (Guild: guild, Result: ResultOf(guild, week))).OrderByDescending(entry => entry.Result.Score)
            // Among equals, who is further with the next ones.
            .ThenByDescending(entry => entry.Result.Progress).ToList();
        return [.. order.Select((entry, rank) =>
        {
            var (guild, (score, _, best)) = entry;
            var line = new GuildRivalryEntry
            {
                guild_id = guild.Id,
                guild_name = guild.Name,
                guild_token_reward = s_prizes[rank],
                quests_completed = score,
                members = (uint)guild.MemberCount,
                member_cap = guild.Capacity,
                rank = (uint)rank,
                guild_infamy = guild.Rating,
            };
            if (best != 0)
                (line.top_contrib_user_id, line.top_contrib_user_name) = (best, best == Me ? Account.Get<ProfileState>().Name : World.Find(best)?.Name ?? "");
            return line;
        })];
    }

    private uint PrizeOf(int week) => Standings(week).Find(line => line.guild_id == Own!.Id)!.guild_token_reward;

    private void Send(int week, bool isPrizeOpen)
    {
        var board = new GuildRivalryLeaderboard { rivalry_id = (uint)week, reward_cooldown = IsLate(week) };
        board.entries.AddRange(Standings(week));
        if (isPrizeOpen)
            board.unclaimed_reward = new Resource { type = ResourceType.Type.SC_GUILD, amount = PrizeOf(week) };
        Send(board);
    }

    /// <summary>What is over first: the client takes the last but one for the results.</summary>
    private void SendAll()
    {
        m_toldWeek = ThisWeek;
        if (Takes(ThisWeek - 1) && Get<GuildQuests>().WorkOf(ThisWeek - 1) is { IsPrizeTaken: false })
        {
            KeepCup(ThisWeek - 1);
            Send(ThisWeek - 1, true);
        }
        if (!Takes(ThisWeek))
            return;
        Send(ThisWeek, false);
        m_told = Digest;
    }

    private string Digest => string.Join(' ', Standings(ThisWeek).Select(line => line.quests_completed));

    /// <summary>Cups are for the first three, and are given once.</summary>
    private void KeepCup(int week)
    {
        var cups = Account.Get<GuildQuestsState>().Cups;
        if (!cups.TryGetValue(Own!.Id, out var won))
            cups[Own.Id] = won = new uint[4];
        if (won[3] == week)
            return;
        won[3] = (uint)week;
        if (Standings(week).FindIndex(line => line.guild_id == Own.Id) is var place and < 3)
            won[place]++;
    }

    protected internal override void EnterHub()
    {
        m_lookAt = UtcNow + s_between;
        if (Own != null)
            SendAll();
    }

    protected internal override void Refresh()
    {
        if (Own != null && m_toldWeek != ThisWeek)
            SendAll();
    }

    protected internal override void Step()
    {
        if (UtcNow < m_lookAt || !Session.IsInHarbour || Own == null)
            return;
        m_lookAt = UtcNow + s_between;
        if (Takes(ThisWeek) && m_told != Digest)
            SendAll();
    }

    /// <summary>What a guild has won. Those of the world have a past that nobody saw.</summary>
    public void Describe(GroupInfo info, Guild guild)
    {
        var isOwn = guild.Id == Own?.Id;
        info.has_rivalry_group = isOwn && Takes(ThisWeek);
        var won = Account.Get<GuildQuestsState>().Cups.GetValueOrDefault(guild.Id) ?? new uint[4];
        uint Past(string cup, int most) => World.Guilds.FoundedAt(guild.Id) != null ? 0 : (uint)(SeededRandom.Value(World.Seed, cup, guild.Id) * most);
        (info.rivalry_trophies_gold, info.rivalry_trophies_silver, info.rivalry_trophies_bronze) = (won[0] + Past("gold", 6), won[1] + Past("silver", 9), won[2] + Past("bronze", 9));
        if (World.Guilds.FoundedAt(guild.Id) is not { } founded || founded < GameDates.StartOfWeek(ThisWeek))
            info.last_rivalry_score = ResultOf(guild, ThisWeek - 1).Score;
    }
}
