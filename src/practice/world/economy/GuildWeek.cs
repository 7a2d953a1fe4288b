using Zorth.Data;

namespace Zorth.Practice;

/// <summary>
/// Computes a guild's progress on its quest boards since Monday. The simulated members' part follows from their battles; the player's own part
/// is passed in.
/// </summary>
public sealed class GuildWeek
{
    public const int MaxBoards = 3;

    /// <summary>How many quests a board has.</summary>
    private const int Tasks = 12;

    /// <summary>How many quests a member works on in one battle.</summary>
    private const int Chosen = 2;

    /// <summary>The share of battles that a member fights together with another one.</summary>
    private const float Together = 0.5f;

    private readonly World m_world;
    private readonly int m_week, m_draws;
    private readonly List<List<GuildBoardQuest>> m_boards = [];

    /// <param name="player">The player's id; <paramref name="done"/> is what the player has done this week, by quest id.</param>
    /// <param name="boosts">The boosts that were given to all members this week.</param>
    /// <param name="draws">How often the boards' quests were drawn anew.</param>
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
            foreach (var task in board.Where(task => !task.IsDone && (isWithMate || world.Tables.ObjectivesOf(task.Quest)[0].RequiresGuildFleet != true)).OrderBy(task =>
                member.RandomValue("quest", task.Quest.ID + m_week * 1000L)).Take(Chosen).ToArray())
            {
                task.Contributions[member.Id] = task.Contributions.GetValueOrDefault(member.Id) + speed * AverageBattle.PerBattle(world.Tables.ObjectivesOf(task.Quest)[0], member.Level);
                if (task.IsDone)
                    task.Completion = (member.Id, end);
            }
            while (m_boards[^1].TrueForAll(task => task.IsDone) && m_boards.Count < MaxBoards)
                Open(m_boards.Count + 1, player, done);
        }
        // The player may have done the last bit after everybody else.
        while (m_boards[^1].TrueForAll(task => task.IsDone) && m_boards.Count < MaxBoards)
            Open(m_boards.Count + 1, player, done);
    }

    /// <summary>The boards opened so far, the first one first.</summary>
    public IReadOnlyList<IReadOnlyList<GuildBoardQuest>> OpenedBoards => m_boards;

    /// <summary>The number of completed quests, by which rival guilds are compared.</summary>
    public int Score => m_boards.Sum(board => board.Count(task => task.IsDone));

    /// <summary>The number of completed quests, with the completed share of the others.</summary>
    public float Progress => m_boards.Sum(board => board.Sum(task => task.Progress / task.Target));

    private void Open(int level, uint player, IReadOnlyDictionary<uint, float>? done)
    {
        var quests = m_world.Quests.OfCategory(QuestCategory.Category.GUILD_QUEST).Where(quest => quest.Set == level).ToArray();
        m_world.RandomFor("guild board", m_week, m_draws).Shuffle(quests);
        m_boards.Add([.. quests.Take(Tasks).OrderBy(quest => quest.ID).Select(quest =>
            new GuildBoardQuest(quest, m_world.Tables.ObjectivesOf(quest)[0].Count, done != null && done.TryGetValue(quest.ID, out var own) ? new() { [player] = own } : []))]);
    }
}
