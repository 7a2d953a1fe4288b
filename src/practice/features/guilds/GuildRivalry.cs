using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Ranks the player's guild each week among six of about the same size, by the quests that they finish, and pays the prizes.</summary>
[HubOrder(HubStep.GuildRivalry)]
public sealed class GuildRivalry : Feature
{
    /// <summary>How many other guilds the player's competes with.</summary>
    private const int RivalCount = 5;

    /// <summary>The prize in guild tokens for each member, by the guild's place.</summary>
    private static readonly uint[] s_prizes = [20, 15, 12, 9, 6, 4];

    /// <summary>Whoever joins the guild so shortly before the week ends gets no prize.</summary>
    private static readonly TimeSpan s_lateJoin = TimeSpan.FromDays(2);

    private static readonly TimeSpan s_checkInterval = TimeSpan.FromMinutes(2);

    /// <summary>The guilds' results as they were computed last, and when that was; see <see cref="ResultOf"/>.</summary>
    private readonly Dictionary<(uint Guild, int Week), (uint Score, float Progress, uint BestMember, DateTimeOffset ComputedAt)> m_results = [];
    private DateTimeOffset m_nextCheckAt;
    private string m_sentScores = "";
    private int m_sentWeek;

    private Guild? PlayersGuild => World.Guilds.PlayersGuild;

    private uint PlayerId => Account.Get<ProfileState>().UserId;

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

    /// <summary>Pays the player the prize of a week that is over, unless that was done before. Who joined too late gets none.</summary>
    public void PayPrize(int week)
    {
        if (week >= ThisWeek || !IsPrizeOpen(week))
            return;
        AwardTrophy(week);
        Get<GuildQuests>().GetOrCreatePlayerWeek(week)!.IsPrizeTaken = true;
        if (!JoinedLate(week))
            Get<Wallet>().Add(ResourceType.Type.SC_GUILD, (int)PrizeOf(week));
    }

    /// <summary>Whether the player's guild takes part in a week's rivalry: one founded in the middle of a week waits for the next.</summary>
    private bool TakesPart(int week) => PlayersGuild is { } guild && Get<GuildQuests>().GetOrCreatePlayerWeek(week) != null && !(World.Guilds.FoundingTimeOf(guild.Id) > GameDates.StartOfWeek(week));

    /// <summary>Whether the player's guild took part in a week's rivalry, and the player hasn't got the prize.</summary>
    private bool IsPrizeOpen(int week) => TakesPart(week) && Get<GuildQuests>().GetOrCreatePlayerWeek(week) is { IsPrizeTaken: false };

    /// <summary>Whether the player joined the guild too late in a week to get its prize.</summary>
    private bool JoinedLate(int week) => Account.Get<GuildRegisterState>().MemberSince.GetValueOrDefault(PlayerId) > GameDates.StartOfWeek(week + 1) - s_lateJoin;

    /// <summary>Returns the guilds of a week's rivalry, the player's own first. The rivals are drawn on the first call.</summary>
    private List<Guild> GuildsIn(int week)
    {
        var (guild, playerWeek) = (PlayersGuild!, Get<GuildQuests>().GetOrCreatePlayerWeek(week)!);
        // The drawn rivals are kept, since the guilds' sizes change.
        if (playerWeek.Rivals.Count == 0)
        {
            var similar = World.Guilds.All.Where(other => other.Id != guild.Id && other.MemberCount > 0)
                .OrderBy(other => Math.Abs(other.MemberCount - guild.MemberCount)).Take(RivalCount * 2).ToArray();
            World.RandomFor("regatta", week).Shuffle(similar);
            playerWeek.Rivals.AddRange(similar.Take(RivalCount).Select(other => other.Id));
        }
        return [guild, .. playerWeek.Rivals.Select(World.Guilds.Find).OfType<Guild>()];
    }

    /// <summary>Returns how many quests a guild finished in a week, the same with the completed share of the others, and the id of the member who did most.</summary>
    private (uint Score, float Progress, uint BestMember) ResultOf(Guild guild, int week)
    {
        // Of a past week, only a result computed after its end holds; this week's is computed anew now and then.
        if (m_results.TryGetValue((guild.Id, week), out var known)
            && (week < ThisWeek ? known.ComputedAt >= GameDates.StartOfWeek(week + 1) : !HasCome(known.ComputedAt + s_checkInterval, s_checkInterval)))
            return (known.Score, known.Progress, known.BestMember);
        var end = week < ThisWeek ? GameDates.StartOfWeek(week + 1).AddTicks(-1) : UtcNow;
        var guildWeek = (guild.Id == PlayersGuild?.Id ? Get<GuildQuests>().GuildWeekOf(week) : null) ?? new GuildWeek(World, guild, end);
        var quests = guildWeek.OpenedBoards.SelectMany(board => board).ToList();
        var best = quests.SelectMany(quest => quest.Contributions.Keys).Distinct().OrderByDescending(member => quests.Sum(quest => quest.TrophiesOf(member))).FirstOrDefault();
        m_results[(guild.Id, week)] = ((uint)guildWeek.Score, guildWeek.Progress, best, UtcNow);
        return ((uint)guildWeek.Score, guildWeek.Progress, best);
    }

    /// <summary>Returns the guilds of a week's rivalry as the client shows them, the best one first.</summary>
    private List<GuildRivalryEntry> Standings(int week)
    {
        var ranking = GuildsIn(week).Select(guild => (Guild: guild, Result: ResultOf(guild, week))).OrderByDescending(entry => entry.Result.Score)
            // Guilds with the same score are ranked by their progress on unfinished quests.
            .ThenByDescending(entry => entry.Result.Progress).ToList();
        return [.. ranking.Select((entry, rank) =>
        {
            var (guild, (score, _, best)) = entry;
            var row = new GuildRivalryEntry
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
                (row.top_contrib_user_id, row.top_contrib_user_name) = (best, best == PlayerId ? Account.Get<ProfileState>().Name : World.Find(best)?.Name ?? "");
            return row;
        })];
    }

    private uint PrizeOf(int week) => Standings(week).Find(line => line.guild_id == PlayersGuild!.Id)!.guild_token_reward;

    private void SendLeaderboard(int week, bool isPrizeOpen)
    {
        var board = new GuildRivalryLeaderboard { rivalry_id = (uint)week, reward_cooldown = JoinedLate(week) };
        board.entries.AddRange(Standings(week));
        if (isPrizeOpen)
            board.unclaimed_reward = new Resource { type = ResourceType.Type.SC_GUILD, amount = PrizeOf(week) };
        Send(board);
    }

    /// <summary>Sends the leaderboards of last week, if its prize is unclaimed, and of this one; in this order, since the client takes the last but one for the results.</summary>
    private void SendAll()
    {
        m_sentWeek = ThisWeek;
        if (IsPrizeOpen(ThisWeek - 1))
        {
            AwardTrophy(ThisWeek - 1);
            SendLeaderboard(ThisWeek - 1, isPrizeOpen: true);
        }
        if (!TakesPart(ThisWeek))
            return;
        SendLeaderboard(ThisWeek, isPrizeOpen: false);
        m_sentScores = ScoreText;
    }

    /// <summary>This week's scores as one text, which tells whether any has changed.</summary>
    private string ScoreText => string.Join(' ', Standings(ThisWeek).Select(line => line.quests_completed));

    /// <summary>Gives the player's guild its trophy for a week, once, if it is among the first three.</summary>
    private void AwardTrophy(int week)
    {
        var trophies = Account.Get<GuildQuestsState>().Cups;
        if (!trophies.TryGetValue(PlayersGuild!.Id, out var won))
            trophies[PlayersGuild.Id] = won = new uint[4];
        // 0 to 2 are the trophies, 3 is the last week that was counted.
        if (won[3] == week)
            return;
        won[3] = (uint)week;
        if (Standings(week).FindIndex(line => line.guild_id == PlayersGuild.Id) is var place and < 3)
            won[place]++;
    }

    protected internal override void EnterHub()
    {
        m_nextCheckAt = UtcNow + s_checkInterval;
        if (PlayersGuild != null)
            SendAll();
    }

    protected internal override void Refresh()
    {
        if (PlayersGuild != null && m_sentWeek != ThisWeek)
            SendAll();
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || PlayersGuild == null || !IsDue(ref m_nextCheckAt, s_checkInterval))
            return;
        if (TakesPart(ThisWeek) && m_sentScores != ScoreText)
            SendAll();
    }

    /// <summary>Adds a guild's trophies and last score. Guilds that weren't founded by the player have some from earlier times, too.</summary>
    public void AddRivalryInfo(GroupInfo info, Guild guild)
    {
        var isOwn = guild.Id == PlayersGuild?.Id;
        info.has_rivalry_group = isOwn && TakesPart(ThisWeek);
        // The guild is sent before the rivalry, and must have the trophy already.
        if (isOwn && IsPrizeOpen(ThisWeek - 1))
            AwardTrophy(ThisWeek - 1);
        var won = Account.Get<GuildQuestsState>().Cups.GetValueOrDefault(guild.Id) ?? new uint[4];
        uint PastTrophies(string seed, int max) => World.Guilds.FoundingTimeOf(guild.Id) != null ? 0 : (uint)(SeededRandom.Value(World.Seed, seed, guild.Id) * max);
        (info.rivalry_trophies_gold, info.rivalry_trophies_silver, info.rivalry_trophies_bronze) =
            (won[0] + PastTrophies("gold", 6), won[1] + PastTrophies("silver", 9), won[2] + PastTrophies("bronze", 9));
        if (World.Guilds.FoundingTimeOf(guild.Id) is not { } founded || founded < GameDates.StartOfWeek(ThisWeek))
            info.last_rivalry_score = ResultOf(guild, ThisWeek - 1).Score;
    }
}
