using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Category = Zorth.Data.QuestCategory.Category;
using Trigger = Zorth.Data.QuestTrigger.Trigger;

namespace Zorth.Practice;

/// <summary>
/// Hands out quests: daily and weekly ones, and one long one after the other. Counts what is done for them and pays each once.
/// Refusing means sending the whole book again.
/// </summary>
[HubOrder(HubStep.Rest)]
public sealed class Quests : Feature
{
    private bool m_isRerollSent;

    private QuestsState State => Account.Get<QuestsState>();

    private uint Level => CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp);

    private bool IsRerollFree => State.LastReroll.UtcDateTime.Date < UtcNow.UtcDateTime.Date;

    protected internal override void Start()
    {
        On<ClaimQuestReward>(message => Claim(message.quest_id));
        On<RerollDailyQuest>(message => Reroll(message.quest_id));
        // For developers.
        On<DebugAddQuestProgress>(message =>
        {
            if (Find(message.quest) is { } quest && message.objective < quest.Progress.Count)
                Advance(quest, (int)message.objective, message.amount);
        });
        On<DebugCompleteQuest>(message => Complete(message.quest_id));
        On<DebugRerollAllDailyQuests>(_ => ReplaceCategory(Category.DAILY_QUEST, () => State.NextDaily = default(DateTimeOffset)));
        On<DebugGiveWeeklyQuest>(_ => ReplaceCategory(Category.WEEKLY_QUEST, () => State.NextWeekly = default));
        On<DebugGiveDailyQuest>(message =>
        {
            if ((message.quest_type_idSpecified ? World.Tables.Quests.FirstOrDefault(plan => plan.ID == message.quest_type_id) : DrawDaily()) is { } plan)
                Add(plan);
            SendQuests();
        });
    }

    /// <summary>Does all that is left, step by step.</summary>
    private void Complete(uint id)
    {
        while (Find(id) is { } quest && !IsDone(quest))
            Advance(quest, ObjectivesOf(quest).Zip(quest.Progress).Index().First(entry => entry.Item.Second < entry.Item.First.Count).Index, uint.MaxValue);
    }

    private void ReplaceCategory(Category category, Action makeDue)
    {
        State.Quests.RemoveAll(quest => DetailOf(quest).Category == category);
        makeDue();
        AddDueQuests();
        SendQuests();
    }

    protected internal override void EnterHub()
    {
        // The tables may have changed since the account was kept.
        State.Quests.RemoveAll(quest => !World.Tables.Quests.Any(plan => plan.ID == quest.Type && quest.Step < plan.Steps.Count) || quest.Progress.Count != ObjectivesOf(quest).Count);
        AddDueQuests();
        UpdateTotals();
        SendQuests();
    }

    protected internal override void Step()
    {
        if (!Session.IsInHarbour)
            return;
        if (AddDueQuests())
            SendQuests();
    }

    protected internal override void Refresh()
    {
        UpdateTotals();
        if (!IsRerollFree || m_isRerollSent)
            return;
        m_isRerollSent = true;
        Send(new DailyQuestRerollAvailable());
    }

    private PlayerQuest? Find(uint id) => State.Quests.Find(quest => quest.Id == id);

    private QuestDetail DetailOf(PlayerQuest quest) => World.Tables.Quests.First(plan => plan.ID == quest.Type);

    private List<QuestObjectiveDetail> ObjectivesOf(PlayerQuest quest) => World.Tables.AimsOf(DetailOf(quest), (int)quest.Step);

    private static bool IsReached(PlayerQuest quest)
    {
        var step = QuestRules.StepOf(QuestRules.RowOf(quest.Type), quest.Step);
        return QuestRules.IsReached(quest.Progress, step, QuestRules.ObjectivesOf(step));
    }

    /// <summary>After an event rewards can still be collected, and that counts; nothing else does.</summary>
    private bool CanProgress(PlayerQuest quest, QuestObjectiveDetail aim) => quest.Event == 0 || aim.Trigger == Trigger.CLAIM_QUEST_REWARD || WeekendEvent.IsRunning(quest.Event, UtcNow);

    /// <summary>Its event is over, and what waits to be collected isn't enough for it.</summary>
    private bool IsExpired(PlayerQuest quest)
    {
        if (quest.Event == 0 || WeekendEvent.IsRunning(quest.Event, UtcNow))
            return false;
        var waiting = State.Quests.Count(other => other.Event == quest.Event && !other.IsClaimed && IsDone(other));
        return ObjectivesOf(quest).Zip(quest.Progress).Any(aim => aim.Second + (CanProgress(quest, aim.First) ? waiting : 0) < aim.First.Count);
    }

    private bool IsDone(PlayerQuest quest) => quest.Step + 1 >= DetailOf(quest).Steps.Count && IsReached(quest);

    protected internal override void OnPlayerAction(PlayerAction action)
    {
        foreach (var quest in State.Quests.ToArray())
        {
            // A action counts for one step only.
            var (step, aims) = (quest.Step, ObjectivesOf(quest));
            for (var i = 0; i < aims.Count && quest.Step == step && !IsReached(quest); i++)
            {
                if (CanProgress(quest, aims[i]) && aims[i].Trigger == action.Trigger && aims[i].RequiresGuildFleet != true
                    && (aims[i].Condition == null || action.Names.Contains(aims[i].ConditionValue!)))
                    Advance(quest, i, (uint)action.Amount);
            }
        }
        if (action.Trigger != Trigger.EARN_CURRENCY)
            UpdateTotals();
    }

    /// <summary>Some quests ask not for what is done but for how it stands: level, rating, ships.</summary>
    private void UpdateTotals()
    {
        foreach (var quest in State.Quests.ToArray())
        {
            var (step, aims) = (quest.Step, ObjectivesOf(quest));
            for (var i = 0; i < aims.Count && quest.Step == step && !IsReached(quest); i++)
            {
                if (TotalOf(aims[i]) is { } total && total > quest.Progress[i])
                    Advance(quest, i, total - quest.Progress[i]);
            }
        }
    }

    private uint? TotalOf(QuestObjectiveDetail aim) => aim.Trigger switch
    {
        Trigger.CAPTAIN_LEVEL => Level,
        Trigger.INFAMY => Account.Get<ProfileState>().Infamy ?? 0,
        Trigger.BUY_ITEM when BaseItemRow.GetRow<BaseItemRow>(aim.ConditionValue) is { } row => Account.Get<InventoryState>().Items.Exists(thing => thing.Type == row.ID) ? aim.Count : 0,
        _ => null,
    };

    private void Advance(PlayerQuest quest, int objective, uint amount)
    {
        var more = Math.Min(amount, ObjectivesOf(quest)[objective].Count - quest.Progress[objective]);
        if (more == 0)
            return;
        quest.Progress[objective] += more;
        Send(new QuestProgressed { quest_id = quest.Id, progress = more, objective_index = (uint)objective });
        if (!IsReached(quest))
            return;
        var plan = DetailOf(quest);
        if (quest.Step + 1 < plan.Steps.Count)
        {
            quest.Step++;
            quest.Progress = [.. ObjectivesOf(quest).Select(_ => 0u)];
            Send(new QuestStepComplete { quest_id = quest.Id });
            UpdateTotals();
            return;
        }
        Send(new QuestComplete { quest_id = quest.Id });
        Report(Trigger.COMPLETE_QUEST, 1, plan.Category.ToString());
        if (plan.Category == Category.DAILY_QUEST)
            Report(Trigger.COMPLETE_DAILY_QUEST, 1);
    }

    private void Claim(uint id)
    {
        if (Find(id) is not { IsClaimed: false } quest || !IsDone(quest))
        {
            SendQuests();
            return;
        }
        var plan = DetailOf(quest);
        quest.IsClaimed = true;
        if (quest.Event == 0)
            State.Quests.Remove(quest);
        GiveReward(quest);
        Get<Wallet>().SendBalances();
        Report(Trigger.CLAIM_QUEST_REWARD, 1, plan.Category.ToString());
        AddDueQuests();
        SendQuests();
    }

    private void GiveReward(PlayerQuest quest, bool isClaimed = true)
    {
        foreach (var reward in QuestCatalogue.RewardOf(DetailOf(quest), (int)quest.Level))
            Get<PlayerInventory>().Give(reward, isClaimed);
    }

    private void Reroll(uint id)
    {
        if (IsRerollFree && Find(id) is { } quest && DetailOf(quest).Category == Category.DAILY_QUEST && !IsDone(quest) && DrawDaily() is { } other)
        {
            State.Quests.Remove(quest);
            State.LastReroll = UtcNow;
            m_isRerollSent = false;
            Send(new NewDailyQuest { daily = Describe(Add(other)) });
        }
        else
        {
            SendQuests();
        }
    }

    /// <summary>Brings the quests whose time has come; true if there were any.</summary>
    private bool AddDueQuests()
    {
        var (book, before) = (State, State.LastId);
        if (StaticData.IsUnlocked(Unlock.Bit.PROGRESS_QUESTS, (int)Level) && !book.Quests.Exists(quest => DetailOf(quest).Category == Category.QUEST)
            && World.Quests.Of(Category.QUEST).FirstOrDefault(plan => Level >= (plan.MinLevel ?? 1) && !book.GivenQuests.Contains(plan.ID)) is { } next)
        {
            book.GivenQuests.Add(next.ID);
            Add(next);
            UpdateTotals();
        }
        if (!StaticData.IsUnlocked(Unlock.Bit.DAILY_QUESTS, (int)Level))
            return book.LastId != before;
        if (book.NextWeekly <= UtcNow)
        {
            var week = GameDates.WeekOf(UtcNow);
            // What is done is still paid.
            book.Quests.RemoveAll(quest => DetailOf(quest).Category is Category.WEEKLY_QUEST or Category.META_QUEST && !IsDone(quest));
            var plans = World.Quests.Weekly(week, (int)Level);
            foreach (var plan in plans)
                Add(plan);
            if (plans.Count > 0)
                book.NextWeekly = GameDates.StartOfWeek(week + 1);
        }
        // After days away there are no more than the board holds.
        while (book.Quests.Count(quest => DetailOf(quest).Category == Category.DAILY_QUEST) < QuestCatalogue.MostDaily)
        {
            book.NextDaily ??= UtcNow + QuestCatalogue.BetweenDaily;
            if (book.NextDaily > UtcNow || DrawDaily() is not { } plan)
                return book.LastId != before;
            Add(plan);
            book.NextDaily += QuestCatalogue.BetweenDaily;
        }
        book.NextDaily = null;
        return book.LastId != before;
    }

    /// <summary>A daily quest that the player can do and doesn't have.</summary>
    private QuestDetail? DrawDaily() => World.Quests.DrawDaily(Get<PlayerInventory>().Progress, [.. State.Quests.Select(quest => quest.Type)], Session.Random);

    /// <summary>An event's quests come with it.</summary>
    public void AddEventQuests(uint eventId, IEnumerable<QuestDetail> plans)
    {
        if (State.Quests.Exists(quest => quest.Event == eventId))
            return;
        foreach (var plan in plans)
            Add(plan).Event = eventId;
    }

    /// <summary>And go with it; what is done is paid.</summary>
    public void RemoveEventQuests(uint eventId)
    {
        foreach (var quest in State.Quests.Where(quest => quest.Event == eventId).ToArray())
        {
            if (!quest.IsClaimed && IsDone(quest))
                GiveReward(quest, isClaimed: false);
            State.Quests.Remove(quest);
            Send(new RemoveQuest { quest_id = quest.Id });
        }
    }

    private PlayerQuest Add(QuestDetail plan)
    {
        var quest = new PlayerQuest { Id = ++State.LastId, Type = plan.ID, Level = Level };
        quest.Progress = [.. World.Tables.AimsOf(plan).Select(_ => 0u)];
        State.Quests.Add(quest);
        return quest;
    }

    private Quest Describe(PlayerQuest quest)
    {
        var plan = DetailOf(quest);
        var told = new Quest
        {
            quest_id = quest.Id,
            quest_type_id = quest.Type,
            category = plan.Category,
            step_index = quest.Step,
            state = quest.IsClaimed ? Quest.State.CLAIMED : IsDone(quest) ? Quest.State.COMPLETE : IsExpired(quest) ? Quest.State.EXPIRED : quest.IsSeen ? Quest.State.IN_PROGRESS : Quest.State.NEW,
        };
        if (quest.Event != 0)
            told.event_id = quest.Event;
        told.progress.AddRange(quest.Progress);
        told.reward.AddRange(QuestCatalogue.RewardOf(plan, (int)quest.Level));
        quest.IsSeen = true;        // the client never says so
        return told;
    }

    /// <param name="lessons">They are no part of the book, but the client hears of them with it.</param>
    internal void SendQuests(params IEnumerable<Quest> lessons)
    {
        m_isRerollSent = IsRerollFree;
        var message = new QuestState { free_reroll_available = IsRerollFree };
        if (State.NextDaily is { } daily && daily > UtcNow)
            message.next_quest_frame = Session.FrameAt(daily);
        if (State.NextWeekly > UtcNow)
            message.next_weekly_quest_frame = Session.FrameAt(State.NextWeekly);
        message.quests.AddRange(State.Quests.Select(Describe).Concat(lessons));
        Send(message);
    }
}
