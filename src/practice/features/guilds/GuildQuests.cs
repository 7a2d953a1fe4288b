using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Runs the quest boards of the player's guild: the members' progress, the quests that the player selects, and the rewards.</summary>
[HubOrder(HubStep.GuildQuests)]
public sealed class GuildQuests : Feature
{
    /// <summary>The lowest id of a guild quest. The quests of each week have ids of their own, far above those of the player's own quests.</summary>
    private const uint FirstId = 1_000_000_000;
    private const uint IdsPerWeek = 1000;

    /// <summary>Extra guild tokens for the best contributors to a quest, by their rank.</summary>
    private static readonly uint[] s_bonusTokens = [2, 1];

    /// <summary>Pearls for each member when all quests of a board are done, by the board's level.</summary>
    private static readonly uint[] s_boardPearls = [10, 20, 30];

    /// <summary>A start with a clock that is ahead closes two weeks: this one and the last.</summary>
    private const int MaxClosedWeeks = 2;

    private static readonly TimeSpan s_checkInterval = TimeSpan.FromSeconds(15);

    /// <summary>What the client knows of this week's quests, by their numbers in the table.</summary>
    private readonly Dictionary<uint, (uint Done, uint Contributors, bool IsDone)> m_sentQuests = [];

    /// <summary>The guild's progress in both weeks as it was computed last, and when that was.</summary>
    private (int Week, GuildWeek Progress, DateTimeOffset ComputedAt)? m_thisWeek, m_lastWeek;
    private DateTimeOffset m_nextCheckAt;

    /// <summary>The day on which the boards were sent last, and how many were open.</summary>
    private int m_sentDay, m_sentBoards;

    /// <summary>The week that the last battle counts for, the factor by which its actions count, and whether another member of the guild was in the player's fleet.</summary>
    private (int Week, float Speed, bool IsWithMate) m_battle;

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
        On<GetQuestContributors>(request =>
        {
            var answer = new QuestContributors { quest_id = request.quest_id };
            if (Find(request.quest_id) is var (_, _, quest))
                answer.contribs.AddRange(RankContributors(quest));
            Send(answer);
        });
        On<GetBoardContributors>(request =>
        {
            var answer = new BoardContributors { epoch = request.epoch, level = request.level };
            if (request.epoch <= int.MaxValue && GuildWeekOf((int)request.epoch)?.OpenedBoards.ElementAtOrDefault((int)request.level - 1) is { } board)
                answer.contributors.AddRange(RankContributors(board));
            Send(answer);
        });
        // For developers.
        On<DebugForceQuestBoardRefresh>(_ => RedrawBoards());
        On<DebugAddQuestProgress>(message => AddProgress(message.quest, message.amount));
        On<DebugCompleteQuest>(message => AddProgress(message.quest_id, uint.MaxValue));
    }

    /// <summary>Returns what the player did for the present guild in a week, and creates it if it's new; null if the player wasn't in the guild then.</summary>
    public GuildQuestsWeek? GetOrCreatePlayerWeek(int week)
    {
        if (PlayersGuild is not { } guild || week > ThisWeek || JoinedAt >= GameDates.StartOfWeek(week + 1))
            return null;
        if (State.Weeks.TryGetValue(week, out var stored) && stored.Guild == guild.Id)
            return stored;
        if (week < ThisWeek - 1)
            return null;
        if (State.ClosedWeeks.Remove(week, out var closed) && closed.Guild == guild.Id)
            return State.Weeks[week] = closed;
        var playerWeek = State.Weeks[week] = State.LeftGuilds.Remove(guild.Id, out var left) && left.Week == week ? left : new GuildQuestsWeek { Guild = guild.Id };
        State.Selected.Clear();
        if (JoinedAt <= GameDates.StartOfWeek(week))
            return playerWeek;
        // Quests that were done before the player joined count as paid: the player gets nothing for them.
        var progress = new GuildWeek(World, guild, JoinedAt, PlayerId, playerWeek.Progress, playerWeek.SharedBoosts, playerWeek.Redraws);
        for (var i = 0; i < progress.OpenedBoards.Count; i++)
        {
            var doneQuests = progress.OpenedBoards[i].Where(quest => quest.IsDone).Select(quest => quest.Quest.ID).ToList();
            playerWeek.Paid.UnionWith(doneQuests);
            playerWeek.Announced.UnionWith(doneQuests);
            if (doneQuests.Count == progress.OpenedBoards[i].Count)
                playerWeek.PaidBoards.Add(i + 1);
        }
        return playerWeek;
    }

    /// <summary>Returns the whole guild's progress in a week, computed some seconds ago at most; null if the player wasn't in it then.</summary>
    public GuildWeek? GuildWeekOf(int week)
    {
        if (GetOrCreatePlayerWeek(week) is not { } playerWeek)
            return null;
        GuildWeek Compute(DateTimeOffset time) => new(World, PlayersGuild!, time, PlayerId, playerWeek.Progress, playerWeek.SharedBoosts, playerWeek.Redraws);
        if (week < ThisWeek)
            return (m_lastWeek is { } last && last.Week == week ? last : m_lastWeek = (week, Compute(GameDates.StartOfWeek(week + 1).AddTicks(-1)), UtcNow)).Value.Progress;
        if (m_thisWeek is not { } current || current.Week != week || HasCome(current.ComputedAt + s_checkInterval / 2, s_checkInterval / 2))
            m_thisWeek = current = (week, Compute(UtcNow), UtcNow);
        return current.Progress;
    }

    /// <summary>Pays the rewards of a week that the player hasn't claimed.</summary>
    private void PayUnclaimed(int week)
    {
        if (GetOrCreatePlayerWeek(week) is not { } playerWeek)
            return;
        var boards = GuildWeekOf(week)!.OpenedBoards;
        for (var i = 0; i < boards.Count; i++)
        {
            foreach (var quest in boards[i].Where(quest => quest.IsDone && playerWeek.Paid.Add(quest.Quest.ID)))
                PayReward(quest, isClaimed: false);
            if (boards[i].All(quest => quest.IsDone) && playerWeek.PaidBoards.Add(i + 1))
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
            if (State.Weeks.Remove(week, out var closed))
                State.ClosedWeeks[week] = closed;
        }
        foreach (var week in State.ClosedWeeks.Keys.OrderDescending().Skip(MaxClosedWeeks).ToArray())
            State.ClosedWeeks.Remove(week);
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
        var playerWeek = GetOrCreatePlayerWeek(ThisWeek)!;
        (playerWeek.Week, State.LeftGuilds[playerWeek.Guild]) = (ThisWeek, playerWeek);
        State.Weeks.Clear();
    }

    /// <summary>Draws this week's quests anew and clears their progress, for developers.</summary>
    private void RedrawBoards()
    {
        if (GetOrCreatePlayerWeek(ThisWeek) is not { } playerWeek)
            return;
        State.Weeks[ThisWeek] = new GuildQuestsWeek { Guild = playerWeek.Guild, SharedBoosts = playerWeek.SharedBoosts, Redraws = playerWeek.Redraws + 1 };
        State.Selected.Clear();
        Invalidate();
        SendState();
    }

    /// <summary>Adds to the player's progress on one of this week's quests, for developers.</summary>
    private void AddProgress(uint id, uint amount)
    {
        if (Find(id) is not var (week, _, quest) || week != ThisWeek || quest.IsDone)
            return;
        var progress = GetOrCreatePlayerWeek(week)!.Progress;
        progress[quest.Quest.ID] = progress.GetValueOrDefault(quest.Quest.ID) + Math.Min(amount, quest.Target);
        Invalidate();
        SendChanges();
    }

    /// <summary>Drops the computed weeks, so that they are computed anew when they are needed.</summary>
    public void Invalidate() => m_thisWeek = m_lastWeek = null;

    private static uint IdOf(int week, GuildBoardQuest quest) => FirstId + (uint)week * IdsPerWeek + quest.Quest.ID;

    /// <summary>Finds a quest by the id that the client knows it by, with its week and its board's level; null if there is none.</summary>
    private (int Week, int Level, GuildBoardQuest Quest)? Find(uint id)
    {
        if (id < FirstId || GuildWeekOf((int)((id - FirstId) / IdsPerWeek)) is not { } guildWeek)
            return null;
        var week = (int)((id - FirstId) / IdsPerWeek);
        for (var i = 0; i < guildWeek.OpenedBoards.Count; i++)
        {
            if (guildWeek.OpenedBoards[i].FirstOrDefault(quest => IdOf(week, quest) == id) is { } quest)
                return (week, i + 1, quest);
        }
        return null;
    }

    private MemberInfo MemberInfoOf(uint member) => member == PlayerId ? Get<Guilds>().MakeMemberInfo(PlayersGuild!) : World.Find(member)?.ToMember() ?? new MemberInfo { id = member, name = "" };

    /// <summary>Lists the members who did something for a quest, the best one first, with their extra tokens.</summary>
    private IEnumerable<QuestContribution> RankContributors(GuildBoardQuest quest) =>
        quest.Contributions.Where(entry => entry.Value > 0).OrderByDescending(entry => entry.Value).ThenBy(entry => entry.Key).Select((entry, rank) =>
    {
        var contribution = new QuestContribution { user_id = entry.Key, progress = entry.Value, rank = (uint)rank, member_info = MemberInfoOf(entry.Key), trophies = quest.TrophiesOf(entry.Key) };
        if (rank < s_bonusTokens.Length)
            contribution.bonus_resources.Add(new Resource { type = ResourceType.Type.SC_GUILD, amount = s_bonusTokens[rank] });
        return contribution;
    });

    /// <summary>Lists the members who have won trophies with a board's quests, the best one first.</summary>
    private IEnumerable<BoardContribution> RankContributors(IReadOnlyList<GuildBoardQuest> board) => board.SelectMany(quest => quest.Contributions.Keys).Distinct()
        .Select(member => (Member: member, Trophies: (uint)board.Sum(quest => quest.TrophiesOf(member))))
            .Where(entry => entry.Trophies > 0).OrderByDescending(entry => entry.Trophies).ThenByDescending(entry => entry.Member)
        .Select((entry, rank) => new BoardContribution { user_id = entry.Member, trophies = entry.Trophies, rank = (uint)rank, member_info = MemberInfoOf(entry.Member) });

    private static uint CountContributors(GuildBoardQuest quest) => (uint)quest.Contributions.Count(entry => entry.Value > 0);

    private Quest ToMessage(int week, GuildQuestsWeek playerWeek, GuildBoardQuest quest)
    {
        var message = new Quest
        {
            quest_id = IdOf(week, quest),
            quest_type_id = quest.Quest.ID,
            category = QuestCategory.Category.GUILD_QUEST,
            state = playerWeek.Paid.Contains(quest.Quest.ID) ? Quest.State.CLAIMED : quest.IsDone
                ? Quest.State.COMPLETE : week < ThisWeek ? Quest.State.EXPIRED : quest.Progress > 0 ? Quest.State.IN_PROGRESS : Quest.State.NEW,
            selected = week == ThisWeek && !quest.IsDone && State.Selected.Contains(quest.Quest.ID),
            contributors = CountContributors(quest),
            progress = { (uint)quest.Progress },
        };
        message.reward.AddRange(QuestCatalogue.RewardsOf(quest.Quest, 1));
        return message;
    }

    private GuildQuestBoard ToMessage(int week, int level)
    {
        var (playerWeek, quests) = (GetOrCreatePlayerWeek(week)!, GuildWeekOf(week)!.OpenedBoards[level - 1]);
        var board = new GuildQuestBoard
        {
            epoch = (ulong)week,
            level = (uint)level,
            reward = { new Reward { resource = new Resource { type = ResourceType.Type.HC, amount = s_boardPearls[level - 1] } } }
        };
        board.quests.AddRange(quests.Select(quest => ToMessage(week, playerWeek, quest)));
        board.top_trophies.AddRange(RankContributors(quests).Take(10));
        return board;
    }

    /// <summary>The boards that the client shows: this week's, and last week's if they have something left to claim.</summary>
    private IEnumerable<GuildQuestBoard> Boards
    {
        get
        {
            for (var week = ThisWeek - 1; week <= ThisWeek; week++)
            {
                if (GetOrCreatePlayerWeek(week) is not { } playerWeek || GuildWeekOf(week) is not { } guildWeek)
                    continue;
                for (var level = 1; level <= guildWeek.OpenedBoards.Count; level++)
                {
                    var quests = guildWeek.OpenedBoards[level - 1];
                    var isQuestUnpaid = quests.Any(quest => quest.IsDone && !playerWeek.Paid.Contains(quest.Quest.ID));
                    if (!playerWeek.PaidBoards.Contains(level) && (week == ThisWeek || isQuestUnpaid || quests.All(quest => quest.IsDone)))
                        yield return ToMessage(week, level);
                }
            }
        }
    }

    /// <summary>Sends all boards and boosts, if the player is in a guild.</summary>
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
        var guildWeek = GuildWeekOf(ThisWeek)!;
        (m_sentDay, m_sentBoards) = (GameDates.DayOf(UtcNow), guildWeek.OpenedBoards.Count);
        foreach (var quest in guildWeek.OpenedBoards.SelectMany(board => board))
            m_sentQuests[quest.Quest.ID] = ((uint)quest.Progress, CountContributors(quest), quest.IsDone);
    }

    protected internal override void EnterHub()
    {
        Invalidate();
        if (PlayersGuild == null)
            return;
        CloseOldWeeks();
        AddNewcomers(isLive: false);
        SendState();
        AnnounceCompleted(ThisWeek - 1, isLive: false);
        AnnounceCompleted(ThisWeek, isLive: false);
    }

    /// <summary>Lets those join who came since the last visit, before the weeks are computed: what they did since then counts. The weeks that were closed are paid without them.</summary>
    private void AddNewcomers(bool isLive)
    {
        Get<GuildMembers>().CatchUp(isLive);
        Invalidate();
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || PlayersGuild == null || !IsDue(ref m_nextCheckAt, s_checkInterval))
            return;
        SendChanges();
    }

    protected internal override void Refresh()
    {
        if (PlayersGuild == null)
            return;
        CloseOldWeeks();
        // The boards change with the week, and with each day some gifts can't be claimed any more.
        if (m_sentDay == GameDates.DayOf(UtcNow))
            return;
        AddNewcomers(isLive: true);
        SendState();
    }

    /// <summary>Sends what the members have done since the last time: progress, finished quests and new boards.</summary>
    private void SendChanges()
    {
        var guildWeek = GuildWeekOf(ThisWeek)!;
        for (var i = 0; i < guildWeek.OpenedBoards.Count; i++)
        {
            foreach (var quest in guildWeek.OpenedBoards[i])
            {
                if (!m_sentQuests.TryGetValue(quest.Quest.ID, out var before) || before.IsDone)
                    continue;
                var now = (Done: (uint)quest.Progress, Contributors: CountContributors(quest), quest.IsDone);
                if (now.IsDone)
                {
                    var done = new QuestComplete { quest_id = IdOf(ThisWeek, quest), contributors = now.Contributors };
                    done.board_top_trophies.AddRange(RankContributors(guildWeek.OpenedBoards[i]).Take(10));
                    Send(done);
                    State.Selected.Remove(quest.Quest.ID);
                }
                else if (now.Done > before.Done)
                {
                    Send(new QuestProgressed { quest_id = IdOf(ThisWeek, quest), progress = now.Done - before.Done, contributors = now.Contributors });
                }
            }
        }
        for (var level = m_sentBoards + 1; level <= guildWeek.OpenedBoards.Count; level++)
            Send(new NewGuildQuestBoard { board = ToMessage(ThisWeek, level) });
        RememberSent();
        AnnounceCompleted(ThisWeek, isLive: true);
    }

    /// <summary>Posts in the guild's channel who finished a quest or a board; after the quest was sent as done, since the client looks it up.</summary>
    /// <param name="isLive">Whether to send the posts now; if not, the client gets them with the channel's history.</param>
    private void AnnounceCompleted(int week, bool isLive)
    {
        if (GetOrCreatePlayerWeek(week) is not { } playerWeek || GuildWeekOf(week) is not { } guildWeek)
            return;
        var chats = Get<Chats>();
        for (var i = 0; i < guildWeek.OpenedBoards.Count; i++)
        {
            foreach (var quest in guildWeek.OpenedBoards[i].Where(quest => quest.IsDone && playerWeek.Announced.Add(quest.Quest.ID)).OrderBy(quest => quest.Completion?.At ?? UtcNow).ToArray())
            {
                var (member, at) = quest.Completion ?? (PlayerId, UtcNow);
                Announce(member, at, new GroupMessage.CompletionParams { type = CompletionType.Type.GUILD_QUEST, quest_id = IdOf(week, quest) });
                if (guildWeek.OpenedBoards[i].All(other => playerWeek.Announced.Contains(other.Quest.ID)))
                    Announce(member, at, new GroupMessage.CompletionParams { type = CompletionType.Type.GUILD_QUEST_BOARD, epoch = (ulong)week, level = (uint)i + 1 });
            }
        }

        void Announce(uint member, DateTimeOffset at, GroupMessage.CompletionParams completion)
        {
            var message = chats.AddToLog(PlayersGuild!.Address, member, MemberInfoOf(member).name, post => post.completion = completion, at);
            if (isLive)
                Send(message);
        }
    }

    /// <summary>Selects those of the wanted quests that are open on the newest board, as many as the player may, instead of the present ones.</summary>
    private void SelectQuests(List<uint> wanted)
    {
        if (PlayersGuild == null || GuildWeekOf(ThisWeek) is not { } guildWeek)
        {
            Send(new QuestSelectionChanged());
            return;
        }
        var selected = guildWeek.OpenedBoards[^1].Where(quest => !quest.IsDone && wanted.Contains(IdOf(ThisWeek, quest)))
            .OrderBy(quest => wanted.IndexOf(IdOf(ThisWeek, quest))).Take(MaxSelected).ToList();
        var change = new QuestSelectionChanged();
        uint ToId(uint number) => FirstId + (uint)ThisWeek * IdsPerWeek + number;
        change.deselected_quest_id.AddRange(State.Selected.Where(number => !selected.Exists(quest => quest.Quest.ID == number)).Select(ToId));
        change.selected_quest_id.AddRange(selected.Where(quest => !State.Selected.Contains(quest.Quest.ID)).Select(quest => IdOf(ThisWeek, quest)));
        State.Selected = [.. selected.Select(quest => quest.Quest.ID)];
        Send(change);
    }

    private void Claim(uint id)
    {
        if (id < FirstId)
            return;                                     // one of the player's own quests, which another class handles
        if (Find(id) is not var (week, _, quest) || !quest.IsDone || !GetOrCreatePlayerWeek(week)!.Paid.Add(quest.Quest.ID))
        {
            SendState();
            return;
        }
        PayReward(quest, isClaimed: true);
        Get<Wallet>().SendBalances();
    }

    private void PayReward(GuildBoardQuest quest, bool isClaimed)
    {
        foreach (var reward in QuestCatalogue.RewardsOf(quest.Quest, 1))
            Get<PlayerInventory>().Give(reward, isClaimed);
        foreach (var bonus in RankContributors(quest).Where(contribution => contribution.user_id == PlayerId).SelectMany(contribution => contribution.bonus_resources))
            Get<Wallet>().Add(bonus.type, (int)bonus.amount);
    }

    private void ClaimBoard(int week, int level)
    {
        if (GetOrCreatePlayerWeek(week) is { } playerWeek && GuildWeekOf(week)!.OpenedBoards.ElementAtOrDefault(level - 1) is { } board
            && board.All(quest => playerWeek.Paid.Contains(quest.Quest.ID)) && playerWeek.PaidBoards.Add(level))
        {
            Get<Wallet>().Add(ResourceType.Type.HC, (int)s_boardPearls[level - 1]);
            Get<Wallet>().SendBalances();
        }
        SendState();
    }

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        // What was begun before Monday counts for the old board, as long as the new one hasn't been opened.
        var week = match.StartedAt is { } startedAt && !State.Weeks.ContainsKey(ThisWeek) ? Math.Min(GameDates.WeekOf(startedAt), ThisWeek) : ThisWeek;
        // Others may have finished a selected quest: no boost is spent on that.
        if (GuildWeekOf(week) is { } guildWeek)
            State.Selected.RemoveAll(number => !guildWeek.OpenedBoards[^1].Any(quest => quest.Quest.ID == number && !quest.IsDone));
        var speed = PlayersGuild != null && State.Selected.Count > 0 ? Get<GuildBoosts>().UseBoost() : 1;
        // Some quests only count battles in a fleet with another member of the guild.
        m_battle = (week, speed, PlayersGuild is { } guild && me.FleetId != null && match.Fighters.Any(other => other != me && other.FleetId == me.FleetId && other.Guild?.Id == guild.Id));
    }

    protected internal override void OnPlayerAction(PlayerAction action)
    {
        var (week, speed, isWithMate) = action.IsFromBattle ? m_battle : (ThisWeek, 1, false);
        // An action doesn't open a new week: a battle that began before midnight would no longer count for the old one.
        if (PlayersGuild == null || State.Selected.Count == 0 || !State.Weeks.TryGetValue(week, out var playerWeek))
            return;
        foreach (var quest in World.Tables.Quests.Where(quest => State.Selected.Contains(quest.ID)))
        {
            var objective = World.Tables.ObjectivesOf(quest)[0];
            if (objective.Trigger != action.Trigger || objective.RequiresGuildFleet == true && !isWithMate || objective.Condition != null && !action.Names.Contains(objective.ConditionValue!))
                continue;
            var row = StaticData.QuestObjectives.Single(row => row.TextID == objective.TextID);
            var bonusFactor = row.BonusConditionValue is { } bonusName && action.Names.Contains(bonusName) ? row.BonusMultiplier ?? 1 : 1;
            playerWeek.Progress[quest.ID] = playerWeek.Progress.GetValueOrDefault(quest.ID) + action.Amount * speed * bonusFactor;
            Invalidate();
        }
    }
}
