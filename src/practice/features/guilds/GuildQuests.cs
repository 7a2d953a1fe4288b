using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The boards of the player's guild: what the members do for them, what the player chooses, and who is paid.</summary>
[HubOrder(HubStep.Friends)]
public sealed class GuildQuests : Feature
{
    /// <summary>Every quest of every week has its own number, far above those of the player's own quests.</summary>
    private const uint FirstId = 1_000_000_000;
    private const uint IdsAWeek = 1000;

    /// <summary>The best contributors to a quest get something on top.</summary>
    private static readonly uint[] s_bonus = [2, 1];

    /// <summary>Pearls for each member when all papers of a board are done.</summary>
    private static readonly uint[] s_boardPearls = [10, 20, 30];

    private static readonly TimeSpan s_between = TimeSpan.FromSeconds(15);

    private readonly Dictionary<uint, (uint Done, uint Members, bool IsDone)> m_told = [];
    private (int Week, GuildWeek Of, DateTimeOffset At)? m_state, m_last;
    private DateTimeOffset m_lookAt;
    private int m_toldDay, m_toldBoards;

    /// <summary>How much more the actions of the last battle count, and whether a mate of the guild sailed along.</summary>
    private (float Speed, bool IsWithMate) m_battle;

    private Guild? Own => World.Guilds.PlayersGuild;

    private uint Me => Account.Get<ProfileState>().UserId;

    private GuildQuestsState State => Account.Get<GuildQuestsState>();

    private int ThisWeek => GameDates.WeekOf(UtcNow);

    private DateTimeOffset JoinedAt => Account.Get<GuildRegisterState>().MemberSince.GetValueOrDefault(Me);

    private int Limit => Account.Get<ProfileState>().PremiumUntil > UtcNow
        ? StaticData.GetConfigIntOrDefault("GUILD_QUEST_SELECTION_LIMIT_VIP", 3) : StaticData.GetConfigIntOrDefault("GUILD_QUEST_SELECTION_LIMIT", 2);

    protected internal override void Start()
    {
        On<SelectQuest>(message => Choose(message.quest_id));
        On<ClaimQuestReward>(message => Claim(message.quest_id));
        On<ClaimQuestBoardReward>(message => ClaimBoard((int)Math.Min(message.epoch, int.MaxValue), (int)message.level));
        On<GetQuestContributors>(message =>
        {
            var answer = new QuestContributors { quest_id = message.quest_id };
            if (Find(message.quest_id) is var (_, _, task))
                answer.contribs.AddRange(Rank(task));
            Send(answer);
        });
        // For developers.
        On<DebugForceQuestBoardRefresh>(_ => DrawAnew());
        On<DebugAddQuestProgress>(message => Do(message.quest, message.amount));
        On<DebugCompleteQuest>(message => Do(message.quest_id, uint.MaxValue));
        On<GetBoardContributors>(message =>
        {
            var answer = new BoardContributors { epoch = message.epoch, level = message.level };
            if (message.epoch <= int.MaxValue && WeekOf((int)message.epoch)?.Opened.ElementAtOrDefault((int)message.level - 1) is { } board)
                answer.contributors.AddRange(Rank(board));
            Send(answer);
        });
    }

    /// <summary>The player's part of a week; null where the player wasn't in the present guild.</summary>
    public GuildQuestsWeek? WorkOf(int week)
    {
        if (Own is not { } guild || week > ThisWeek || JoinedAt >= GameDates.StartOfWeek(week + 1))
            return null;
        if (State.Weeks.TryGetValue(week, out var known) && known.Guild == guild.Id)
            return known;
        if (week < ThisWeek - 1)
            return null;
        var work = State.Weeks[week] = State.Left.Remove(guild.Id, out var left) && left.Week == week ? left : new GuildQuestsWeek { Guild = guild.Id };
        State.Chosen.Clear();
        if (JoinedAt <= GameDates.StartOfWeek(week))
            return work;
        // What was done before is paid to those who did it.
        var before = new GuildWeek(World, guild, JoinedAt, Me, work.Done, work.Winds, work.Draws);
        for (var i = 0; i < before.Opened.Count; i++)
        {
            var done = before.Opened[i].Where(task => task.IsDone).Select(task => task.Quest.ID).ToList();
            work.Paid.UnionWith(done);
            work.Told.UnionWith(done);
            if (done.Count == before.Opened[i].Count)
                work.PaidBoards.Add(i + 1);
        }
        return work;
    }

    /// <summary>How the guild's week stands; null if the player had no part in it.</summary>
    public GuildWeek? WeekOf(int week)
    {
        if (WorkOf(week) is not { } work)
            return null;
        GuildWeek Make(DateTimeOffset time) => new(World, Own!, time, Me, work.Done, work.Winds, work.Draws);
        if (week < ThisWeek)
            return (m_last is { } last && last.Week == week ? last : m_last = (week, Make(GameDates.StartOfWeek(week + 1).AddTicks(-1)), UtcNow)).Value.Of;
        if (m_state is not { } state || state.Week != week || state.At + s_between / 2 < UtcNow)
            m_state = state = (week, Make(UtcNow), UtcNow);
        return state.Of;
    }

    /// <summary>Pays all that is done in a week and wasn't fetched.</summary>
    private void PayOut(int week)
    {
        if (WorkOf(week) is not { } work)
            return;
        var boards = WeekOf(week)!.Opened;
        for (var i = 0; i < boards.Count; i++)
        {
            foreach (var task in boards[i].Where(task => task.IsDone && work.Paid.Add(task.Quest.ID)))
                PayFor(task, isClaimed: false);
            if (boards[i].All(task => task.IsDone) && work.PaidBoards.Add(i + 1))
                Get<Wallet>().Add(ResourceType.Type.HC, (int)s_boardPearls[i]);
        }
        Get<GuildRivalry>().PayPrize(week);
    }

    /// <summary>Weeks whose boards can't be seen any more: what was done there is paid before they go.</summary>
    private void CloseOldWeeks()
    {
        var old = State.Weeks.Keys.Where(week => week < ThisWeek - 1).Order().ToArray();
        foreach (var week in old)
        {
            PayOut(week);
            State.Weeks.Remove(week);
        }
        if (old.Length > 0)
            Get<Wallet>().SendBalances();
    }

    /// <summary>The player is about to leave the guild: what is done there is paid, and what isn't waits until the week is over.</summary>
    public void Leave()
    {
        Invalidate();
        CloseOldWeeks();
        PayOut(ThisWeek - 1);
        PayOut(ThisWeek);
        Get<GuildBoosts>().TakeAll();
        Get<Wallet>().SendBalances();
        foreach (var (guild, _) in State.Left.Where(left => left.Value.Week != ThisWeek).ToArray())
            State.Left.Remove(guild);
        var work = WorkOf(ThisWeek)!;
        (work.Week, State.Left[work.Guild]) = (ThisWeek, work);
        State.Weeks.Clear();
    }

    /// <summary>Other papers hang on the boards, and nothing is done yet.</summary>
    private void DrawAnew()
    {
        if (WorkOf(ThisWeek) is not { } work)
            return;
        State.Weeks[ThisWeek] = new GuildQuestsWeek { Guild = work.Guild, Winds = work.Winds, Draws = work.Draws + 1 };
        State.Chosen.Clear();
        Invalidate();
        SendState();
    }

    private void Do(uint id, uint amount)
    {
        if (Find(id) is not var (week, _, task) || week != ThisWeek || task.IsDone)
            return;
        var done = WorkOf(week)!.Done;
        done[task.Quest.ID] = done.GetValueOrDefault(task.Quest.ID) + Math.Min(amount, task.Need);
        Invalidate();
        TellChanges();
    }

    /// <summary>Something changed that counts.</summary>
    public void Invalidate() => m_state = m_last = null;

    private static uint IdOf(int week, GuildBoardQuest task) => FirstId + (uint)week * IdsAWeek + task.Quest.ID;

    private (int Week, int Board, GuildBoardQuest Task)? Find(uint id)
    {
        if (id < FirstId || WeekOf((int)((id - FirstId) / IdsAWeek)) is not { } state)
            return null;
        var week = (int)((id - FirstId) / IdsAWeek);
        for (var i = 0; i < state.Opened.Count; i++)
        {
            if (state.Opened[i].FirstOrDefault(task => IdOf(week, task) == id) is { } task)
                return (week, i + 1, task);
        }
        return null;
    }

    private MemberInfo CardOf(uint member) => member == Me ? Get<Guilds>().MakeCard(Own!) : World.Find(member)?.ToMember() ?? new MemberInfo { id = member, name = "" };

    private IEnumerable<QuestContribution> Rank(GuildBoardQuest task) =>
        task.By.Where(entry => entry.Value > 0).OrderByDescending(entry => entry.Value).ThenBy(entry => entry.Key).Select((entry, rank) =>
    {
        var line = new QuestContribution { user_id = entry.Key, progress = entry.Value, rank = (uint)rank, member_info = CardOf(entry.Key), trophies = task.CupsOf(entry.Key) };
        if (rank < s_bonus.Length)
            line.bonus_resources.Add(new Resource { type = ResourceType.Type.SC_GUILD, amount = s_bonus[rank] });
        return line;
    });

    private IEnumerable<BoardContribution> Rank(IReadOnlyList<GuildBoardQuest> board) => board.SelectMany(task => task.By.Keys).Distinct()
        .Select(member => (Member: member, Cups: (uint)board.Sum(task => task.CupsOf(member))))
            .Where(entry => entry.Cups > 0).OrderByDescending(entry => entry.Cups).ThenByDescending(entry => entry.Member)
        .Select((entry, rank) => new BoardContribution { user_id = entry.Member, trophies = entry.Cups, rank = (uint)rank, member_info = CardOf(entry.Member) });

    private static uint MembersIn(GuildBoardQuest task) => (uint)task.By.Count(entry => entry.Value > 0);

    private Quest Describe(int week, GuildQuestsWeek work, GuildBoardQuest task)
    {
        var quest = new Quest
        {
            quest_id = IdOf(week, task),
            quest_type_id = task.Quest.ID,
            category = QuestCategory.Category.GUILD_QUEST,
            state = work.Paid.Contains(task.Quest.ID) ? Quest.State.CLAIMED : task.IsDone
                ? Quest.State.COMPLETE : week < ThisWeek ? Quest.State.EXPIRED : task.Done > 0 ? Quest.State.IN_PROGRESS : Quest.State.NEW,
            selected = week == ThisWeek && !task.IsDone && State.Chosen.Contains(task.Quest.ID),
            contributors = MembersIn(task),
            progress = { (uint)task.Done },
        };
        quest.reward.AddRange(QuestCatalogue.RewardOf(task.Quest, 1));
        return quest;
    }

    private GuildQuestBoard Describe(int week, int level)
    {
        var (work, tasks) = (WorkOf(week)!, WeekOf(week)!.Opened[level - 1]);
        var board = new GuildQuestBoard
        {
            epoch = (ulong)week,
            level = (uint)level,
            reward = { new Reward { resource = new Resource { type = ResourceType.Type.HC, amount = s_boardPearls[level - 1] } } }
        };
        board.quests.AddRange(tasks.Select(task => Describe(week, work, task)));
        board.top_trophies.AddRange(Rank(tasks).Take(10));
        return board;
    }

    /// <summary>What is left to do or to take: of last week's boards only what is done.</summary>
    private IEnumerable<GuildQuestBoard> Boards
    {
        get
        {
            for (var week = ThisWeek - 1; week <= ThisWeek; week++)
            {
                if (WorkOf(week) is not { } work || WeekOf(week) is not { } state)
                    continue;
                for (var level = 1; level <= state.Opened.Count; level++)
                {
                    var (w, tasks) = (week, state.Opened[level - 1]);
                    if (!work.PaidBoards.Contains(level) && (w == ThisWeek || tasks.Any(task => task.IsDone && !work.Paid.Contains(task.Quest.ID)) || tasks.All(task => task.IsDone)))
                        yield return Describe(w, level);
                }
            }
        }
    }

    public void SendState()
    {
        if (Own == null)
            return;
        var message = new GuildQuestState { boards_reset_frame = Session.FrameAt(GameDates.StartOfWeek(ThisWeek + 1)), maxlevel = GuildWeek.Boards };
        message.boards.AddRange(Boards);
        Get<GuildBoosts>().Describe(message);
        Send(message);
        Remember();
    }

    private void Remember()
    {
        m_told.Clear();
        var state = WeekOf(ThisWeek)!;
        (m_toldDay, m_toldBoards) = (GameDates.DayOf(UtcNow), state.Opened.Count);
        foreach (var task in state.Opened.SelectMany(board => board))
            m_told[task.Quest.ID] = ((uint)task.Done, MembersIn(task), task.IsDone);
    }

    protected internal override void EnterHub()
    {
        Invalidate();
        if (Own == null)
            return;
        CloseOldWeeks();
        SendState();
        TellEnds(ThisWeek - 1, false);
        TellEnds(ThisWeek, false);
    }

    protected internal override void Step()
    {
        if (UtcNow < m_lookAt || !Session.IsInHarbour || Own == null)
            return;
        m_lookAt = UtcNow + s_between;
        TellChanges();
    }

    protected internal override void Refresh()
    {
        if (Own == null)
            return;
        CloseOldWeeks();
        // The week's board, and presents that nobody can take any more.
        if (m_toldDay != GameDates.DayOf(UtcNow))
            SendState();
    }

    /// <summary>The mates come home from their battles.</summary>
    private void TellChanges()
    {
        var state = WeekOf(ThisWeek)!;
        for (var i = 0; i < state.Opened.Count; i++)
        {
            foreach (var task in state.Opened[i])
            {
                if (!m_told.TryGetValue(task.Quest.ID, out var before) || before.IsDone)
                    continue;
                var now = (Done: (uint)task.Done, Members: MembersIn(task), task.IsDone);
                if (now.IsDone)
                {
                    var done = new QuestComplete { quest_id = IdOf(ThisWeek, task), contributors = now.Members };
                    done.board_top_trophies.AddRange(Rank(state.Opened[i]).Take(10));
                    Send(done);
                    State.Chosen.Remove(task.Quest.ID);
                }
                else if (now.Done > before.Done)
                {
                    Send(new QuestProgressed { quest_id = IdOf(ThisWeek, task), progress = now.Done - before.Done, contributors = now.Members });
                }
            }
        }
        for (var level = m_toldBoards + 1; level <= state.Opened.Count; level++)
            Send(new NewGuildQuestBoard { board = Describe(ThisWeek, level) });
        Remember();
        TellEnds(ThisWeek, true);
    }

    /// <summary>Who finished a quest is named in the guild's channel, once the client has the quest as done.</summary>
    private void TellEnds(int week, bool isLive)
    {
        if (WorkOf(week) is not { } work || WeekOf(week) is not { } state)
            return;
        var chats = Get<Chats>();
        for (var i = 0; i < state.Opened.Count; i++)
        {
            foreach (var task in state.Opened[i].Where(task => task.IsDone && work.Told.Add(task.Quest.ID)).OrderBy(task => task.Finished?.At ?? UtcNow).ToArray())
            {
                var (who, at) = task.Finished ?? (Me, UtcNow);
                Say(who, at, new GroupMessage.CompletionParams { type = CompletionType.Type.GUILD_QUEST, quest_id = IdOf(week, task) });
                if (state.Opened[i].All(other => work.Told.Contains(other.Quest.ID)))
                    Say(who, at, new GroupMessage.CompletionParams { type = CompletionType.Type.GUILD_QUEST_BOARD, epoch = (ulong)week, level = (uint)i + 1 });
            }
        }

        void Say(uint who, DateTimeOffset at, GroupMessage.CompletionParams what)
        {
            var message = chats.Keep(Own!.Address, who, CardOf(who).name, said => said.completion = what, at);
            if (isLive)
                Send(message);
        }
    }

    private void Choose(List<uint> wanted)
    {
        if (Own == null || WeekOf(ThisWeek) is not { } state)
        {
            Send(new QuestSelectionChanged());
            return;
        }
        var chosen = state.Opened[^1].Where(task => !task.IsDone && wanted.Contains(IdOf(ThisWeek, task))).OrderBy(task => wanted.IndexOf(IdOf(ThisWeek, task))).Take(Limit).ToList();
        var change = new QuestSelectionChanged();
        uint ToId(uint row) => FirstId + (uint)ThisWeek * IdsAWeek + row;
        change.deselected_quest_id.AddRange(State.Chosen.Where(row => !chosen.Exists(task => task.Quest.ID == row)).Select(ToId));
        change.selected_quest_id.AddRange(chosen.Where(task => !State.Chosen.Contains(task.Quest.ID)).Select(task => IdOf(ThisWeek, task)));
        State.Chosen = [.. chosen.Select(task => task.Quest.ID)];
        Send(change);
    }

    private void Claim(uint id)
    {
        if (id < FirstId)
            return;                                     // one of the player's own
        if (Find(id) is not var (week, _, task) || !task.IsDone || !WorkOf(week)!.Paid.Add(task.Quest.ID))
        {
            SendState();
            return;
        }
        PayFor(task, isClaimed: true);
        Get<Wallet>().SendBalances();
    }

    private void PayFor(GuildBoardQuest task, bool isClaimed)
    {
        foreach (var reward in QuestCatalogue.RewardOf(task.Quest, 1))
            Get<PlayerInventory>().Give(reward, isClaimed);
        foreach (var bonus in Rank(task).Where(line => line.user_id == Me).SelectMany(line => line.bonus_resources))
            Get<Wallet>().Add(bonus.type, (int)bonus.amount);
    }

    private void ClaimBoard(int week, int level)
    {
        if (WorkOf(week) is { } work && WeekOf(week)!.Opened.ElementAtOrDefault(level - 1) is { } board && board.All(task => work.Paid.Contains(task.Quest.ID)) && work.PaidBoards.Add(level))
        {
            Get<Wallet>().Add(ResourceType.Type.HC, (int)s_boardPearls[level - 1]);
            Get<Wallet>().SendBalances();
        }
        SendState();
    }

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        // Nobody works on what is done, and a boost isn't spent on it.
        if (WeekOf(ThisWeek) is { } state)
            State.Chosen.RemoveAll(row => !state.Opened[^1].Any(task => task.Quest.ID == row && !task.IsDone));
        var speed = Own != null && State.Chosen.Count > 0 ? Get<GuildBoosts>().UseOne() : 1;
        // Some quests are done side by side with somebody of the guild.
        m_battle = (speed, Own is { } guild && me.FleetId != null && match.Fighters.Any(other => other != me && other.FleetId == me.FleetId && other.Guild?.Id == guild.Id));
    }

    protected internal override void OnPlayerAction(PlayerAction action)
    {
        if (Own == null || State.Chosen.Count == 0 || WorkOf(ThisWeek) is not { } work)
            return;
        var (speed, isWithMate) = action.IsFromBattle ? m_battle : (1, false);
        foreach (var quest in World.Tables.Quests.Where(plan => State.Chosen.Contains(plan.ID)))
        {
            var aim = World.Tables.AimsOf(quest)[0];
            if (aim.Trigger != action.Trigger || aim.RequiresGuildFleet == true && !isWithMate || aim.Condition != null && !action.Names.Contains(aim.ConditionValue!))
                continue;
            var row = StaticData.QuestObjectives.Single(row => row.TextID == aim.TextID);
            var more = row.BonusConditionValue is { } what && action.Names.Contains(what) ? row.BonusMultiplier ?? 1 : 1;
            work.Done[quest.ID] = work.Done.GetValueOrDefault(quest.ID) + action.Amount * speed * more;
            m_state = null;
        }
    }
}
