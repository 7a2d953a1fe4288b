using Zorth.Data;

namespace Zorth.Practice;

/// <summary>A boost for all members: from when on it blows, how strongly, and in how many battles of each.</summary>
public sealed record ActiveGuildBoost(DateTimeOffset Since, float Speed, int Battles);

/// <summary>
/// What a guild has done for its boards since Monday. Its members sail and choose their quests whether anybody looks or not;
/// the player's own part comes from whoever keeps it.
/// </summary>
public sealed class GuildWeek
{
    public const int Boards = 3;

    /// <summary>A board has room for so many papers.</summary>
    private const int Tasks = 12;

    private const int Chosen = 2;

    /// <summary>So many of the battles are fought beside a mate.</summary>
    private const float Together = 0.5f;

    private readonly World m_world;
    private readonly int m_week, m_draws;
    private readonly List<List<GuildBoardQuest>> m_boards = [];

    /// <param name="player">The player's number and what the player has done this week, by quest.</param>
    /// <param name="winds">When somebody gave all a boost, and by how much it speeds them up.</param>
    /// <param name="draws">How often the papers were drawn anew.</param>
    public GuildWeek(World world, Guild guild, DateTimeOffset time, uint player = 0, IReadOnlyDictionary<uint, float>? done = null, IReadOnlyList<ActiveGuildBoost>? boosts = null, int draws = 0)
    {
        (m_world, m_week, m_draws) = (world, GameDates.WeekOf(time), draws);
        var monday = GameDates.StartOfWeek(m_week);
        Open(1, player, done);
        var battles = world.Guilds.FindMemberships(guild.Id, monday)
            .SelectMany(stay => stay.Captain.BattlesBetween(stay.From > monday ? stay.From : monday, stay.Until < time ? stay.Until : time).Select(end => (End: end, Member: stay.Captain)));
        var sailed = new Dictionary<(uint, ActiveGuildBoost), int>();
        foreach (var (end, member) in battles.OrderBy(battle => battle.End).ThenBy(battle => battle.Member.Id))
        {
            var speed = 1f;
            if (boosts?.FirstOrDefault(boost => boost.Since < end && sailed.GetValueOrDefault((member.Id, boost)) < boost.Battles) is { } gift)
            {
                speed = gift.Speed;
                sailed[(member.Id, gift)] = sailed.GetValueOrDefault((member.Id, gift)) + 1;
            }
            var board = m_boards[^1];
            // Alone, one works on the others.
            var isWithMate = member.RandomValue("fleet", end.ToUnixTimeSeconds()) < Together;
            foreach (var task in board.Where(task => !task.IsDone && (isWithMate || world.Tables.AimsOf(task.Quest)[0].RequiresGuildFleet != true)).OrderBy(task =>
                member.RandomValue("quest", task.Quest.ID + m_week * 1000L)).Take(Chosen).ToArray())
            {
                task.By[member.Id] = task.By.GetValueOrDefault(member.Id) + speed * AverageBattle.PerBattle(world.Tables.AimsOf(task.Quest)[0], member.Level);
                if (task.IsDone)
                    task.Finished = (member.Id, end);
            }
            while (m_boards[^1].TrueForAll(task => task.IsDone) && m_boards.Count < Boards)
                Open(m_boards.Count + 1, player, done);
        }
        // The player may have done the last bit after everybody else.
        while (m_boards[^1].TrueForAll(task => task.IsDone) && m_boards.Count < Boards)
            Open(m_boards.Count + 1, player, done);
    }

    /// <summary>The boards opened so far, the first one first.</summary>
    public IReadOnlyList<IReadOnlyList<GuildBoardQuest>> Opened => m_boards;

    /// <summary>Quests done: by this rivals are compared.</summary>
    public int Score => m_boards.Sum(board => board.Count(task => task.IsDone));

    /// <summary>Quests done, those that are under way by their share.</summary>
    public float Progress => m_boards.Sum(board => board.Sum(task => task.Done / task.Need));

    private void Open(int level, uint player, IReadOnlyDictionary<uint, float>? done)
    {
        var quests = m_world.Quests.Of(QuestCategory.Category.GUILD_QUEST).Where(quest => quest.Set == level).ToArray();
        m_world.RandomFor("guild board", m_week, m_draws).Shuffle(quests);
        m_boards.Add([.. quests.Take(Tasks).OrderBy(quest => quest.ID).Select(quest =>
            new GuildBoardQuest(quest, m_world.Tables.AimsOf(quest)[0].Count, done != null && done.TryGetValue(quest.ID, out var own) ? new() { [player] = own } : []))]);
    }
}
