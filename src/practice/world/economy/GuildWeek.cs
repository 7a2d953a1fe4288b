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
    private const int QuestsPerBoard = 12;

    /// <summary>How many quests a member works on in one battle.</summary>
    private const int QuestsPerBattle = 2;

    /// <summary>The share of battles that a member fights together with another one.</summary>
    private const float SharedBattles = 0.5f;

    private readonly World m_world;
    private readonly int m_week, m_redraws;
    private readonly List<List<GuildBoardQuest>> m_boards = [];

    /// <param name="player">The player's id; 0 if the player isn't a member.</param>
    /// <param name="playerProgress">What the player has done this week, by quest id.</param>
    /// <param name="boosts">The boosts that were given to all members this week.</param>
    /// <param name="redraws">How often the boards' quests were drawn anew.</param>
    public GuildWeek(
        World world, Guild guild, DateTimeOffset time, uint player = 0, IReadOnlyDictionary<uint, float>? playerProgress = null, IReadOnlyList<ActiveGuildBoost>? boosts = null, int redraws = 0)
    {
        (m_world, m_week, m_redraws) = (world, GameDates.WeekOf(time), redraws);
        var monday = GameDates.StartOfWeek(m_week);
        OpenBoard(1, player, playerProgress);
        var battles = world.Guilds.FindMemberships(guild.Id, monday)
            .SelectMany(membership => membership.Captain.BattlesBetween(membership.From > monday ? membership.From : monday, membership.Until < time ? membership.Until : time)
                .Select(end => (End: end, Member: membership.Captain)));
        var boostedBattles = new Dictionary<(uint, ActiveGuildBoost), int>();
        foreach (var (end, member) in battles.OrderBy(battle => battle.End).ThenBy(battle => battle.Member.Id))
        {
            var speed = 1f;
            if (boosts?.FirstOrDefault(boost => boost.Since < end && boostedBattles.GetValueOrDefault((member.Id, boost)) < boost.Battles) is { } activeBoost)
            {
                speed = activeBoost.Speed;
                boostedBattles[(member.Id, activeBoost)] = boostedBattles.GetValueOrDefault((member.Id, activeBoost)) + 1;
            }
            var board = m_boards[^1];
            // Some quests count only battles that are fought together with another member.
            var isWithMate = member.RandomValue("fleet", end.ToUnixTimeSeconds()) < SharedBattles;
            foreach (var quest in board.Where(quest => !quest.IsDone && (isWithMate || world.Tables.ObjectivesOf(quest.Quest)[0].RequiresGuildFleet != true)).OrderBy(quest =>
                member.RandomValue("quest", quest.Quest.ID + m_week * 1000L)).Take(QuestsPerBattle).ToArray())
            {
                quest.Contributions[member.Id] = quest.Contributions.GetValueOrDefault(member.Id) + speed * AverageBattle.PerBattle(world.Tables.ObjectivesOf(quest.Quest)[0], member.Level);
                if (quest.IsDone)
                    quest.Completion = (member.Id, end);
            }
            while (m_boards[^1].TrueForAll(quest => quest.IsDone) && m_boards.Count < MaxBoards)
                OpenBoard(m_boards.Count + 1, player, playerProgress);
        }
        // The player may have done the last bit after everybody else.
        while (m_boards[^1].TrueForAll(quest => quest.IsDone) && m_boards.Count < MaxBoards)
            OpenBoard(m_boards.Count + 1, player, playerProgress);
    }

    /// <summary>The boards opened so far, the first one first.</summary>
    public IReadOnlyList<IReadOnlyList<GuildBoardQuest>> OpenedBoards => m_boards;

    /// <summary>The number of completed quests, by which rival guilds are compared.</summary>
    public int Score => m_boards.Sum(board => board.Count(quest => quest.IsDone));

    /// <summary>The number of completed quests, with the completed share of the others.</summary>
    public float Progress => m_boards.Sum(board => board.Sum(quest => quest.Progress / quest.Target));

    private void OpenBoard(int level, uint player, IReadOnlyDictionary<uint, float>? playerProgress)
    {
        var quests = m_world.Quests.OfCategory(QuestCategory.Category.GUILD_QUEST).Where(quest => quest.Set == level).ToArray();
        m_world.RandomFor("guild board", m_week, m_redraws).Shuffle(quests);
        m_boards.Add([.. quests.Take(QuestsPerBoard).OrderBy(quest => quest.ID).Select(quest =>
            new GuildBoardQuest(quest, m_world.Tables.ObjectivesOf(quest)[0].Count, playerProgress?.TryGetValue(quest.ID, out var progress) == true ? new() { [player] = progress } : []))]);
    }
}
