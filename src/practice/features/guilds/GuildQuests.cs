using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Runs the quest boards of the player's guild: the members' progress, the quests that the player selects, and the rewards.</summary>
[HubOrder(HubStep.Friends)]
public sealed class GuildQuests : Feature
{
    /// <summary>The lowest number of a guild quest. Every quest of every week has its own, far above those of the player's own quests.</summary>
    private const uint FirstId = 1_000_000_000;
    private const uint IdsPerWeek = 1000;

    /// <summary>Extra guild tokens for the best contributors to a quest, by their rank.</summary>
    private static readonly uint[] s_bonusTokens = [2, 1];

    /// <summary>Pearls for each member when all quests of a board are done, by the board's level.</summary>
    private static readonly uint[] s_boardPearls = [10, 20, 30];

    private static readonly TimeSpan s_checkInterval = TimeSpan.FromSeconds(15);

    private readonly Dictionary<uint, (uint Done, uint Members, bool IsDone)> m_sentQuests = [];
    private (int Week, GuildWeek Of, DateTimeOffset At)? m_thisWeek, m_lastWeek;
    private DateTimeOffset m_nextCheckAt;
    private int m_sentDay, m_sentBoards;

    /// <summary>The factor by which the last battle's actions count, and whether another member of the guild was in the player's fleet.</summary>
    private (float Speed, bool IsWithMate) m_battle;

    private Guild? PlayersGuild => World.Guilds.PlayersGuild;

    private uint PlayerId => Account.Get<ProfileState>().UserId;

    private GuildQuestsState State => Account.Get<GuildQuestsState>();

    private int ThisWeek => GameDates.WeekOf(UtcNow);

    private DateTimeOffset JoinedAt => Account.Get<GuildRegisterState>().MemberSince.GetValueOrDefault(PlayerId);

    private int MaxSelected => Account.Get<ProfileState>().PremiumUntil > UtcNow
        ? StaticData.GetConfigIntOrDefault("GUILD_QUEST_SELECTION_LIMIT_VIP", 3) : StaticData.GetConfigIntOrDefault("GUILD_QUEST_SELECTION_LIMIT", 2);

    protected internal override void Start()
    {
        On<SelectQuest>(message => SelectQuests(message.quest_id));
        On<ClaimQuestReward>(message => Claim(message.quest_id));
        On<ClaimQuestBoardReward>(message => ClaimBoard((int)Math.Min(message.epoch, int.MaxValue), (int)message.level));
        On<GetQuestContributors>(message =>
        {
            var answer = new QuestContributors { quest_id = message.quest_id };
            if (Find(message.quest_id) is var (_, _, task))
                answer.contribs.AddRange(RankContributors(task));
            Send(answer);
        });
        // For developers.
        On<DebugForceQuestBoardRefresh>(_ => RedrawBoards());
        On<DebugAddQuestProgress>(message => AddProgress(message.quest, message.amount));
        On<DebugCompleteQuest>(message => AddProgress(message.quest_id, uint.MaxValue));
        On<GetBoardContributors>(message =>
        {
            var answer = new BoardContributors { epoch = message.epoch, level = message.level };
            if (message.epoch <= int.MaxValue && GuildWeekOf((int)message.epoch)?.OpenedBoards.ElementAtOrDefault((int)message.level - 1) is { } board)
                answer.contributors.AddRange(RankContributors(board));
            Send(answer);
        });
    }

    /// <summary>Returns the player's own part in a week, which begins with the first call; null if the player wasn't in the present guild then.</summary>
    public GuildQuestsWeek? GetOrCreatePlayerWeek(int week)
    {
        if (PlayersGuild is not { } guild || week > ThisWeek || JoinedAt >= GameDates.StartOfWeek(week + 1))
            return null;
        if (State.Weeks.TryGetValue(week, out var known) && known.Guild == guild.Id)
            return known;
        if (week < ThisWeek - 1)
            return null;
        var work = State.Weeks[week] = State.LeftGuilds.Remove(guild.Id, out var left) && left.Week == week ? left : new GuildQuestsWeek { Guild = guild.Id };
        State.Selected.Clear();
        if (JoinedAt <= GameDates.StartOfWeek(week))
            return work;
        // What was done before the player joined is paid to those who did it.
        var before = new GuildWeek(World, guild, JoinedAt, PlayerId, work.Progress, work.SharedBoosts, work.Redraws);
        for (var i = 0; i < before.OpenedBoards.Count; i++)
        {
            var done = before.OpenedBoards[i].Where(task => task.IsDone).Select(task => task.Quest.ID).ToList();
            work.Paid.UnionWith(done);
            work.Announced.UnionWith(done);
            if (done.Count == before.OpenedBoards[i].Count)
                work.PaidBoards.Add(i + 1);
        }
        return work;
    }

    /// <summary>Returns what the whole guild has done in a week; null if the player wasn't in it then.</summary>
    public GuildWeek? GuildWeekOf(int week)
    {
        if (GetOrCreatePlayerWeek(week) is not { } work)
            return null;
        GuildWeek Make(DateTimeOffset time) => new(World, PlayersGuild!, time, PlayerId, work.Progress, work.SharedBoosts, work.Redraws);
        if (week < ThisWeek)
            return (m_lastWeek is { } last && last.Week == week ? last : m_lastWeek = (week, Make(GameDates.StartOfWeek(week + 1).AddTicks(-1)), UtcNow)).Value.Of;
        if (m_thisWeek is not { } state || state.Week != week || state.At + s_checkInterval / 2 < UtcNow)
            m_thisWeek = state = (week, Make(UtcNow), UtcNow);
        return state.Of;
    }

    /// <summary>Pays the rewards of a week that the player hasn't claimed.</summary>
    private void PayUnclaimed(int week)
    {
        if (GetOrCreatePlayerWeek(week) is not { } work)
            return;
        var boards = GuildWeekOf(week)!.OpenedBoards;
        for (var i = 0; i < boards.Count; i++)
        {
            foreach (var task in boards[i].Where(task => task.IsDone && work.Paid.Add(task.Quest.ID)))
                PayReward(task, isClaimed: false);
            if (boards[i].All(task => task.IsDone) && work.PaidBoards.Add(i + 1))
                Get<Wallet>().Add(ResourceType.Type.HC, (int)s_boardPearls[i]);
        }
        Get<GuildRivalry>().PayPrize(week);
    }

    /// <summary>Removes the weeks whose boards can't be seen any more, and pays their unclaimed rewards first.</summary>
    private void CloseOldWeeks()
    {
        var old = State.Weeks.Keys.Where(week => week < ThisWeek - 1).Order().ToArray();
        foreach (var week in old)
        {
            PayUnclaimed(week);
            State.Weeks.Remove(week);
        }
        if (old.Length > 0)
            Get<Wallet>().SendBalances();
    }

    /// <summary>Pays all open rewards, since the player is about to leave the guild, and keeps this week's progress in case the player comes back.</summary>
    public void SettleBeforeLeaving()
    {
        Invalidate();
        CloseOldWeeks();
        PayUnclaimed(ThisWeek - 1);
        PayUnclaimed(ThisWeek);
        Get<GuildBoosts>().ClaimAllGifts();
        Get<Wallet>().SendBalances();
        foreach (var (guild, _) in State.LeftGuilds.Where(left => left.Value.Week != ThisWeek).ToArray())
            State.LeftGuilds.Remove(guild);
        var work = GetOrCreatePlayerWeek(ThisWeek)!;
        (work.Week, State.LeftGuilds[work.Guild]) = (ThisWeek, work);
        State.Weeks.Clear();
    }

    /// <summary>Draws this week's quests anew and clears their progress, for developers.</summary>
    private void RedrawBoards()
    {
        if (GetOrCreatePlayerWeek(ThisWeek) is not { } work)
            return;
        State.Weeks[ThisWeek] = new GuildQuestsWeek { Guild = work.Guild, SharedBoosts = work.SharedBoosts, Redraws = work.Redraws + 1 };
        State.Selected.Clear();
        Invalidate();
        SendState();
    }

    private void AddProgress(uint id, uint amount)
    {
        if (Find(id) is not var (week, _, task) || week != ThisWeek || task.IsDone)
            return;
        var done = GetOrCreatePlayerWeek(week)!.Progress;
        done[task.Quest.ID] = done.GetValueOrDefault(task.Quest.ID) + Math.Min(amount, task.Target);
        Invalidate();
        SendChanges();
    }

    /// <summary>Drops the computed weeks, so that they are computed anew when they are needed.</summary>
    public void Invalidate() => m_thisWeek = m_lastWeek = null;

    private static uint IdOf(int week, GuildBoardQuest task) => FirstId + (uint)week * IdsPerWeek + task.Quest.ID;

    private (int Week, int Board, GuildBoardQuest Task)? Find(uint id)
    {
        if (id < FirstId || GuildWeekOf((int)((id - FirstId) / IdsPerWeek)) is not { } state)
            return null;
        var week = (int)((id - FirstId) / IdsPerWeek);
        for (var i = 0; i < state.OpenedBoards.Count; i++)
        {
            if (state.OpenedBoards[i].FirstOrDefault(task => IdOf(week, task) == id) is { } task)
                return (week, i + 1, task);
        }
        return null;
    }

    private MemberInfo MemberInfoOf(uint member) => member == PlayerId ? Get<Guilds>().MakeMemberInfo(PlayersGuild!) : World.Find(member)?.ToMember() ?? new MemberInfo { id = member, name = "" };

    private IEnumerable<QuestContribution> RankContributors(GuildBoardQuest task) =>
        task.Contributions.Where(entry => entry.Value > 0).OrderByDescending(entry => entry.Value).ThenBy(entry => entry.Key).Select((entry, rank) =>
    {
        var line = new QuestContribution { user_id = entry.Key, progress = entry.Value, rank = (uint)rank, member_info = MemberInfoOf(entry.Key), trophies = task.TrophiesOf(entry.Key) };
        if (rank < s_bonusTokens.Length)
            line.bonus_resources.Add(new Resource { type = ResourceType.Type.SC_GUILD, amount = s_bonusTokens[rank] });
        return line;
    });

    private IEnumerable<BoardContribution> RankContributors(IReadOnlyList<GuildBoardQuest> board) => board.SelectMany(task => task.Contributions.Keys).Distinct()
        .Select(member => (Member: member, Cups: (uint)board.Sum(task => task.TrophiesOf(member))))
            .Where(entry => entry.Cups > 0).OrderByDescending(entry => entry.Cups).ThenByDescending(entry => entry.Member)
        .Select((entry, rank) => new BoardContribution { user_id = entry.Member, trophies = entry.Cups, rank = (uint)rank, member_info = MemberInfoOf(entry.Member) });

    private static uint MembersIn(GuildBoardQuest task) => (uint)task.Contributions.Count(entry => entry.Value > 0);

    private Quest ToMessage(int week, GuildQuestsWeek work, GuildBoardQuest task)
    {
        var quest = new Quest
        {
            quest_id = IdOf(week, task),
            quest_type_id = task.Quest.ID,
            category = QuestCategory.Category.GUILD_QUEST,
            state = work.Paid.Contains(task.Quest.ID) ? Quest.State.CLAIMED : task.IsDone
                ? Quest.State.COMPLETE : week < ThisWeek ? Quest.State.EXPIRED : task.Progress > 0 ? Quest.State.IN_PROGRESS : Quest.State.NEW,
            selected = week == ThisWeek && !task.IsDone && State.Selected.Contains(task.Quest.ID),
            contributors = MembersIn(task),
            progress = { (uint)task.Progress },
        };
        quest.reward.AddRange(QuestCatalogue.RewardsOf(task.Quest, 1));
        return quest;
    }

    private GuildQuestBoard ToMessage(int week, int level)
    {
        var (work, tasks) = (GetOrCreatePlayerWeek(week)!, GuildWeekOf(week)!.OpenedBoards[level - 1]);
        var board = new GuildQuestBoard
        {
            epoch = (ulong)week,
            level = (uint)level,
            reward = { new Reward { resource = new Resource { type = ResourceType.Type.HC, amount = s_boardPearls[level - 1] } } }
        };
        board.quests.AddRange(tasks.Select(task => ToMessage(week, work, task)));
        board.top_trophies.AddRange(RankContributors(tasks).Take(10));
        return board;
    }

    /// <summary>The boards that the client shows: this week's, and last week's if they have something left to claim.</summary>
    private IEnumerable<GuildQuestBoard> Boards
    {
        get
        {
            for (var week = ThisWeek - 1; week <= ThisWeek; week++)
            {
                if (GetOrCreatePlayerWeek(week) is not { } work || GuildWeekOf(week) is not { } state)
                    continue;
                for (var level = 1; level <= state.OpenedBoards.Count; level++)
                {
                    var (w, tasks) = (week, state.OpenedBoards[level - 1]);
                    if (!work.PaidBoards.Contains(level) && (w == ThisWeek || tasks.Any(task => task.IsDone && !work.Paid.Contains(task.Quest.ID)) || tasks.All(task => task.IsDone)))
                        yield return ToMessage(w, level);
                }
            }
        }
    }

    /// <summary>Sends all boards and boosts.</summary>
    public void SendState()
    {
        if (PlayersGuild == null)
            return;
        var message = new GuildQuestState { boards_reset_frame = Session.FrameAt(GameDates.StartOfWeek(ThisWeek + 1)), maxlevel = GuildWeek.MaxBoards };
        message.boards.AddRange(Boards);
        Get<GuildBoosts>().AddBoostsTo(message);
        Send(message);
        RememberSent();
    }

    /// <summary>Notes what the client knows, so that only changes are sent from now on.</summary>
    private void RememberSent()
    {
        m_sentQuests.Clear();
        var state = GuildWeekOf(ThisWeek)!;
        (m_sentDay, m_sentBoards) = (GameDates.DayOf(UtcNow), state.OpenedBoards.Count);
        foreach (var task in state.OpenedBoards.SelectMany(board => board))
            m_sentQuests[task.Quest.ID] = ((uint)task.Progress, MembersIn(task), task.IsDone);
    }

    protected internal override void EnterHub()
    {
        Invalidate();
        if (PlayersGuild == null)
            return;
        CloseOldWeeks();
        SendState();
        AnnounceCompleted(ThisWeek - 1, false);
        AnnounceCompleted(ThisWeek, false);
    }

    protected internal override void Step()
    {
        if (UtcNow < m_nextCheckAt || !Session.IsInHarbour || PlayersGuild == null)
            return;
        m_nextCheckAt = UtcNow + s_checkInterval;
        SendChanges();
    }

    protected internal override void Refresh()
    {
        if (PlayersGuild == null)
            return;
        CloseOldWeeks();
        // The week's board, and presents that nobody can take any more.
        if (m_sentDay != GameDates.DayOf(UtcNow))
            SendState();
    }

    /// <summary>Sends what the members have done since the last time: progress, finished quests and new boards.</summary>
    private void SendChanges()
    {
        var state = GuildWeekOf(ThisWeek)!;
        for (var i = 0; i < state.OpenedBoards.Count; i++)
        {
            foreach (var task in state.OpenedBoards[i])
            {
                if (!m_sentQuests.TryGetValue(task.Quest.ID, out var before) || before.IsDone)
                    continue;
                var now = (Done: (uint)task.Progress, Members: MembersIn(task), task.IsDone);
                if (now.IsDone)
                {
                    var done = new QuestComplete { quest_id = IdOf(ThisWeek, task), contributors = now.Members };
                    done.board_top_trophies.AddRange(RankContributors(state.OpenedBoards[i]).Take(10));
                    Send(done);
                    State.Selected.Remove(task.Quest.ID);
                }
                else if (now.Done > before.Done)
                {
                    Send(new QuestProgressed { quest_id = IdOf(ThisWeek, task), progress = now.Done - before.Done, contributors = now.Members });
                }
            }
        }
        for (var level = m_sentBoards + 1; level <= state.OpenedBoards.Count; level++)
            Send(new NewGuildQuestBoard { board = ToMessage(ThisWeek, level) });
        RememberSent();
        AnnounceCompleted(ThisWeek, true);
    }

    /// <summary>Posts in the guild's channel who finished a quest or a board; after the quest was sent as done, since the client looks it up.</summary>
    private void AnnounceCompleted(int week, bool isLive)
    {
        if (GetOrCreatePlayerWeek(week) is not { } work || GuildWeekOf(week) is not { } state)
            return;
        var chats = Get<Chats>();
        for (var i = 0; i < state.OpenedBoards.Count; i++)
        {
            foreach (var task in state.OpenedBoards[i].Where(task => task.IsDone && work.Announced.Add(task.Quest.ID)).OrderBy(task => task.Completion?.At ?? UtcNow).ToArray())
            {
                var (who, at) = task.Completion ?? (PlayerId, UtcNow);
                Announce(who, at, new GroupMessage.CompletionParams { type = CompletionType.Type.GUILD_QUEST, quest_id = IdOf(week, task) });
                if (state.OpenedBoards[i].All(other => work.Announced.Contains(other.Quest.ID)))
                    Announce(who, at, new GroupMessage.CompletionParams { type = CompletionType.Type.GUILD_QUEST_BOARD, epoch = (ulong)week, level = (uint)i + 1 });
            }
        }

        void Announce(uint who, DateTimeOffset at, GroupMessage.CompletionParams what)
        {
            var message = chats.AddToLog(PlayersGuild!.Address, who, MemberInfoOf(who).name, said => said.completion = what, at);
            if (isLive)
                Send(message);
        }
    }

    private void SelectQuests(List<uint> wanted)
    {
        if (PlayersGuild == null || GuildWeekOf(ThisWeek) is not { } state)
        {
            Send(new QuestSelectionChanged());
            return;
        }
        var chosen = state.OpenedBoards[^1].Where(task => !task.IsDone && wanted.Contains(IdOf(ThisWeek, task))).OrderBy(task => wanted.IndexOf(IdOf(ThisWeek, task))).Take(MaxSelected).ToList();
        var change = new QuestSelectionChanged();
        uint ToId(uint row) => FirstId + (uint)ThisWeek * IdsPerWeek + row;
        change.deselected_quest_id.AddRange(State.Selected.Where(row => !chosen.Exists(task => task.Quest.ID == row)).Select(ToId));
        change.selected_quest_id.AddRange(chosen.Where(task => !State.Selected.Contains(task.Quest.ID)).Select(task => IdOf(ThisWeek, task)));
        State.Selected = [.. chosen.Select(task => task.Quest.ID)];
        Send(change);
    }

    private void Claim(uint id)
    {
        if (id < FirstId)
            return;                                     // one of the player's own
        if (Find(id) is not var (week, _, task) || !task.IsDone || !GetOrCreatePlayerWeek(week)!.Paid.Add(task.Quest.ID))
        {
            SendState();
            return;
        }
        PayReward(task, isClaimed: true);
        Get<Wallet>().SendBalances();
    }

    private void PayReward(GuildBoardQuest task, bool isClaimed)
    {
        foreach (var reward in QuestCatalogue.RewardsOf(task.Quest, 1))
            Get<PlayerInventory>().Give(reward, isClaimed);
        foreach (var bonus in RankContributors(task).Where(line => line.user_id == PlayerId).SelectMany(line => line.bonus_resources))
            Get<Wallet>().Add(bonus.type, (int)bonus.amount);
    }

    private void ClaimBoard(int week, int level)
    {
        if (GetOrCreatePlayerWeek(week) is { } work && GuildWeekOf(week)!.OpenedBoards.ElementAtOrDefault(level - 1) is { } board
            && board.All(task => work.Paid.Contains(task.Quest.ID)) && work.PaidBoards.Add(level))
        {
            Get<Wallet>().Add(ResourceType.Type.HC, (int)s_boardPearls[level - 1]);
            Get<Wallet>().SendBalances();
        }
        SendState();
    }

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        // Nobody works on what is done, and a boost isn't spent on it.
        if (GuildWeekOf(ThisWeek) is { } state)
            State.Selected.RemoveAll(row => !state.OpenedBoards[^1].Any(task => task.Quest.ID == row && !task.IsDone));
        var speed = PlayersGuild != null && State.Selected.Count > 0 ? Get<GuildBoosts>().UseBoost() : 1;
        // Some quests are done side by side with somebody of the guild.
        m_battle = (speed, PlayersGuild is { } guild && me.FleetId != null && match.Fighters.Any(other => other != me && other.FleetId == me.FleetId && other.Guild?.Id == guild.Id));
    }

    protected internal override void OnPlayerAction(PlayerAction action)
    {
        if (PlayersGuild == null || State.Selected.Count == 0 || GetOrCreatePlayerWeek(ThisWeek) is not { } work)
            return;
        var (speed, isWithMate) = action.IsFromBattle ? m_battle : (1, false);
        foreach (var quest in World.Tables.Quests.Where(plan => State.Selected.Contains(plan.ID)))
        {
            var aim = World.Tables.ObjectivesOf(quest)[0];
            if (aim.Trigger != action.Trigger || aim.RequiresGuildFleet == true && !isWithMate || aim.Condition != null && !action.Names.Contains(aim.ConditionValue!))
                continue;
            var row = StaticData.QuestObjectives.Single(row => row.TextID == aim.TextID);
            var more = row.BonusConditionValue is { } what && action.Names.Contains(what) ? row.BonusMultiplier ?? 1 : 1;
            work.Progress[quest.ID] = work.Progress.GetValueOrDefault(quest.ID) + action.Amount * speed * more;
            m_thisWeek = null;
        }
    }
}
