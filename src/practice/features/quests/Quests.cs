using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Category = Zorth.Data.QuestCategory.Category;
using Trigger = Zorth.Data.QuestTrigger.Trigger;

namespace Zorth.Practice;

/// <summary>
/// Gives the player quests: daily and weekly ones, and long ones, of which there is one at a time. Counts their progress and gives each reward once.
/// If it refuses a request, it sends the client all quests.
/// </summary>
[HubOrder(HubStep.Quests)]
public sealed class Quests : Feature
{
    /// <summary>True if the client knows that a daily quest can be exchanged for free.</summary>
    private bool m_isRerollSent;

    private QuestsState State => Account.Get<QuestsState>();

    private WeeklyQuestsState Weeks => Account.Get<WeeklyQuestsState>();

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
        On<DebugGiveWeeklyQuest>(_ => ReplaceCategory(Category.WEEKLY_QUEST, () => Weeks.Week = Weeks.LastWeek = null));
        On<DebugGiveDailyQuest>(message =>
        {
            if ((message.quest_type_idSpecified ? World.Tables.Quests.FirstOrDefault(detail => detail.ID == message.quest_type_id) : DrawDaily()) is { } detail)
                Add(detail);
            SendQuests();
        });
    }

    /// <summary>Completes all remaining steps of a quest, for developers.</summary>
    private void Complete(uint id)
    {
        while (Find(id) is { } quest && !IsDone(quest))
            Advance(quest, ObjectivesOf(quest).Zip(quest.Progress).Index().First(entry => entry.Item.Second < entry.Item.First.Count).Index, uint.MaxValue);
    }

    /// <summary>Replaces all quests of a category by new ones, for developers.</summary>
    /// <param name="makeDue">Makes the category's next quests due now.</param>
    private void ReplaceCategory(Category category, Action makeDue)
    {
        State.Quests.RemoveAll(quest => DetailOf(quest).Category == category);
        makeDue();
        AddDueQuests();
        SendQuests();
    }

    protected internal override void EnterHub()
    {
        // The tables may have changed since the account was saved: quests that no longer fit them are removed.
        foreach (var quests in (List<PlayerQuest>[])[State.Quests, Weeks.LastQuests])
            quests.RemoveAll(quest => !FitsTables(quest));
        // In older accounts a step may be reached without the next one having begun.
        foreach (var quest in State.Quests.Where(quest => IsReached(quest) && !IsDone(quest)))
            GoToNextStep(quest);
        AddDueQuests();
        UpdateTotals();
        SendQuests();
    }

    private bool FitsTables(PlayerQuest quest) =>
        World.Tables.Quests.Any(detail => detail.ID == quest.Type && quest.Step < detail.Steps.Count) && quest.Progress.Count == ObjectivesOf(quest).Count;

    /// <summary>Adds what has become due since: who goes from battle to battle over midnight fights for the new quests at once. The very first quest waits for the harbour.</summary>
    protected internal override void EnterBattle()
    {
        if (State.LastId > 0 && AddDueQuests())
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

    private QuestDetail DetailOf(PlayerQuest quest) => World.Tables.Quests.First(detail => detail.ID == quest.Type);

    private List<QuestObjectiveDetail> ObjectivesOf(PlayerQuest quest) => World.Tables.ObjectivesOf(DetailOf(quest), (int)quest.Step);

    /// <summary>Whether all objectives of the present step are reached.</summary>
    private static bool IsReached(PlayerQuest quest)
    {
        var step = QuestRules.StepOf(QuestRules.RowOf(quest.Type), quest.Step);
        return QuestRules.IsReached(quest.Progress, step, QuestRules.ObjectivesOf(step));
    }

    /// <summary>Whether an objective can still progress. After its event only one that counts claimed rewards can, since rewards can still be claimed then.</summary>
    /// <param name="time">When the player did what is to be counted; for a battle, when it began.</param>
    private static bool CanProgress(PlayerQuest quest, QuestObjectiveDetail objective, DateTimeOffset time) =>
        quest.Event == 0 || objective.Trigger == Trigger.CLAIM_QUEST_REWARD || WeekendEvent.IsRunning(quest.Event, time);

    /// <summary>Whether a quest can't be completed any more: its event is over, and the rewards left to claim are too few for it.</summary>
    private bool IsExpired(PlayerQuest quest)
    {
        if (quest.Event == 0 || WeekendEvent.IsRunning(quest.Event, UtcNow))
            return false;
        var unclaimed = State.Quests.Count(other => other.Event == quest.Event && !other.IsClaimed && IsDone(other));
        return ObjectivesOf(quest).Zip(quest.Progress).Any(objective => objective.Second + (CanProgress(quest, objective.First, UtcNow) ? unclaimed : 0) < objective.First.Count);
    }

    /// <summary>Whether the last step is reached, so that the reward can be claimed.</summary>
    private bool IsDone(PlayerQuest quest) => quest.Step + 1 >= DetailOf(quest).Steps.Count && IsReached(quest);

    protected internal override void OnPlayerAction(PlayerAction action)
    {
        foreach (var quest in State.Quests.ToArray())
        {
            // An action counts for one step only: the loop ends if the quest goes on to the next.
            var (step, objectives) = (quest.Step, ObjectivesOf(quest));
            for (var i = 0; i < objectives.Count && quest.Step == step && !IsReached(quest); i++)
            {
                if (CanProgress(quest, objectives[i], action.BattleStartedAt ?? UtcNow) && objectives[i].Trigger == action.Trigger && objectives[i].RequiresGuildFleet != true
                    && (objectives[i].Condition == null || action.Names.Contains(objectives[i].ConditionValue!)))
                    Advance(quest, i, (uint)action.Amount);
            }
        }
        if (action.Trigger != Trigger.EARN_CURRENCY)
            UpdateTotals();
    }

    /// <summary>Updates the objectives that depend on what the player has, not on what the player does: level, rating, ships.</summary>
    private void UpdateTotals()
    {
        foreach (var quest in State.Quests.ToArray())
        {
            var (step, objectives) = (quest.Step, ObjectivesOf(quest));
            for (var i = 0; i < objectives.Count && quest.Step == step && !IsReached(quest); i++)
            {
                if (TotalOf(objectives[i]) is { } total && total > quest.Progress[i])
                    Advance(quest, i, total - quest.Progress[i]);
            }
        }
    }

    /// <summary>Returns the progress of an objective that depends on what the player has; null for other objectives.</summary>
    private uint? TotalOf(QuestObjectiveDetail objective) => objective.Trigger switch
    {
        Trigger.CAPTAIN_LEVEL => Level,
        Trigger.INFAMY => Account.Get<ProfileState>().Infamy ?? 0,
        Trigger.BUY_ITEM when BaseItemRow.GetRow<BaseItemRow>(objective.ConditionValue) is { } row => Account.Get<InventoryState>().Items.Exists(item => item.Type == row.ID) ? objective.Count : 0,
        _ => null,
    };

    /// <summary>Adds to the progress in an objective, and goes on to the next step or completes the quest if that was missing.</summary>
    private void Advance(PlayerQuest quest, int objective, uint amount)
    {
        var added = Math.Min(amount, ObjectivesOf(quest)[objective].Count - quest.Progress[objective]);
        if (added == 0)
            return;
        quest.Progress[objective] += added;
        Send(new QuestProgressed { quest_id = quest.Id, progress = added, objective_index = (uint)objective });
        if (!IsReached(quest))
            return;
        var detail = DetailOf(quest);
        if (quest.Step + 1 < detail.Steps.Count)
        {
            GoToNextStep(quest);
            Send(new QuestStepComplete { quest_id = quest.Id });
            UpdateTotals();
            return;
        }
        Send(new QuestComplete { quest_id = quest.Id });
        Report(Trigger.COMPLETE_QUEST, 1, detail.Category.ToString());
        if (detail.Category == Category.DAILY_QUEST)
            Report(Trigger.COMPLETE_DAILY_QUEST, 1);
    }

    private void GoToNextStep(PlayerQuest quest)
    {
        quest.Step++;
        quest.Progress = [.. ObjectivesOf(quest).Select(_ => 0u)];
    }

    private void Claim(uint id)
    {
        if (Find(id) is not { IsClaimed: false } quest || !IsDone(quest))
        {
            SendQuests();
            return;
        }
        var detail = DetailOf(quest);
        quest.IsClaimed = true;
        if (quest.Event == 0)
            State.Quests.Remove(quest);
        GiveReward(quest);
        Get<Wallet>().SendBalances();
        Report(Trigger.CLAIM_QUEST_REWARD, 1, detail.Category.ToString());
        AddDueQuests();
        SendQuests();
    }

    private void GiveReward(PlayerQuest quest, bool isClaimed = true)
    {
        foreach (var reward in QuestCatalogue.RewardsOf(DetailOf(quest), (int)quest.Level))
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

    /// <summary>Adds the daily, weekly and long quests that are due. Returns true if there were any.</summary>
    private bool AddDueQuests()
    {
        var (state, previousId) = (State, State.LastId);
        var hasWeekBegun = false;
        if (StaticData.IsUnlocked(Unlock.Bit.PROGRESS_QUESTS, (int)Level) && !state.Quests.Exists(quest => DetailOf(quest).Category == Category.QUEST)
            && World.Quests.OfCategory(Category.QUEST).FirstOrDefault(detail => Level >= (detail.MinLevel ?? 1) && !state.GivenQuests.Contains(detail.ID)) is { } next)
        {
            state.GivenQuests.Add(next.ID);
            Add(next);
            UpdateTotals();
        }
        if (!StaticData.IsUnlocked(Unlock.Bit.DAILY_QUESTS, (int)Level))
            return state.LastId != previousId;
        var week = GameDates.WeekOf(UtcNow);
        // An older version of the game has given this week's quests.
        if (state.NextWeekly != Weeks.NextWeekly && state.NextWeekly > UtcNow)
            Weeks.Week = week;
        if (Weeks.Week != week)
            hasWeekBegun = BeginWeek(week);
        if (Weeks.Week == week)
            state.NextWeekly = Weeks.NextWeekly = GameDates.StartOfWeek(week + 1);
        // However long the player was away, there are never more than the maximum.
        while (state.Quests.Count(quest => DetailOf(quest).Category == Category.DAILY_QUEST) < QuestCatalogue.MaxDaily)
        {
            state.NextDaily ??= UtcNow + QuestCatalogue.DailyInterval;
            if (state.NextDaily > UtcNow || DrawDaily() is not { } detail)
                return hasWeekBegun || state.LastId != previousId;
            Add(detail);
            state.NextDaily += QuestCatalogue.DailyInterval;
        }
        state.NextDaily = null;
        return hasWeekBegun || state.LastId != previousId;
    }

    /// <summary>Replaces the quests of another week by those of this one. Returns false if there are none for the player.</summary>
    private bool BeginWeek(int week)
    {
        var (state, weeks) = (State, Weeks);
        var isReturning = weeks.LastWeek == week;
        var returning = isReturning ? weeks.LastQuests : [];
        var details = isReturning ? [] : World.Quests.Weekly(week, (int)Level);
        if (!isReturning && details.Count == 0)
            return false;
        // Completed quests stay until their reward is claimed.
        bool IsLeft(PlayerQuest quest) => DetailOf(quest).Category is Category.WEEKLY_QUEST or Category.META_QUEST && !IsDone(quest);
        (weeks.LastWeek, weeks.Week, weeks.LastQuests) = (weeks.Week, week, state.Quests.FindAll(IsLeft));
        state.Quests.RemoveAll(IsLeft);
        state.Quests.AddRange(returning);
        foreach (var detail in details)
            Add(detail);
        return true;
    }

    /// <summary>Draws a daily quest that the player can do and doesn't have; null if there is none.</summary>
    private QuestDetail? DrawDaily() => World.Quests.DrawDaily(Get<PlayerInventory>().Progress, [.. State.Quests.Select(quest => quest.Type)], Session.Random);

    /// <summary>Adds the quests of an event that begins, unless the player has them already.</summary>
    public void AddEventQuests(uint eventId, IEnumerable<QuestDetail> details)
    {
        if (State.Quests.Exists(quest => quest.Event == eventId))
            return;
        foreach (var detail in details)
            Add(detail).Event = eventId;
    }

    /// <summary>Removes the quests of an event that is over, and gives the rewards that weren't claimed. Returns the quests, for <see cref="ReturnEventQuests"/>.</summary>
    public List<PlayerQuest> RemoveEventQuests(uint eventId)
    {
        var quests = State.Quests.FindAll(quest => quest.Event == eventId);
        foreach (var quest in quests)
        {
            if (!quest.IsClaimed && IsDone(quest))
            {
                GiveReward(quest, isClaimed: false);
                quest.IsClaimed = true;
            }
            State.Quests.Remove(quest);
            Send(new RemoveQuest { quest_id = quest.Id });
        }
        return quests;
    }

    /// <summary>Gives the player the quests of an event again that wasn't over after all.</summary>
    public void ReturnEventQuests(List<PlayerQuest> quests) => State.Quests.AddRange(quests.Where(FitsTables));

    private PlayerQuest Add(QuestDetail detail)
    {
        var quest = new PlayerQuest { Id = ++State.LastId, Type = detail.ID, Level = Level };
        quest.Progress = [.. World.Tables.ObjectivesOf(detail).Select(_ => 0u)];
        State.Quests.Add(quest);
        return quest;
    }

    /// <summary>Makes the message with a quest, which isn't new any more once it was sent in the harbour.</summary>
    private Quest Describe(PlayerQuest quest)
    {
        var detail = DetailOf(quest);
        var message = new Quest
        {
            quest_id = quest.Id,
            quest_type_id = quest.Type,
            category = detail.Category,
            step_index = quest.Step,
            state = quest.IsClaimed ? Quest.State.CLAIMED : IsDone(quest) ? Quest.State.COMPLETE : IsExpired(quest) ? Quest.State.EXPIRED : quest.IsSeen ? Quest.State.IN_PROGRESS : Quest.State.NEW,
        };
        if (quest.Event != 0)
            message.event_id = quest.Event;
        message.progress.AddRange(quest.Progress);
        message.reward.AddRange(QuestCatalogue.RewardsOf(detail, (int)quest.Level));
        // The client doesn't report when the player has seen it. In a battle nobody does.
        quest.IsSeen |= Session.IsInHarbour;
        return message;
    }

    /// <summary>Sends all quests of the player.</summary>
    /// <param name="tutorials">Tutorials to send with them: the client shows them as quests, but they aren't stored here.</param>
    internal void SendQuests(params IEnumerable<Quest> tutorials)
    {
        m_isRerollSent = IsRerollFree;
        var message = new QuestState { free_reroll_available = IsRerollFree };
        if (State.NextDaily is { } daily && daily > UtcNow)
            message.next_quest_frame = Session.FrameAt(daily);
        if (Weeks.Week is { } week)
            message.next_weekly_quest_frame = Session.FrameAt(GameDates.StartOfWeek(week + 1));
        message.quests.AddRange(State.Quests.Select(Describe).Concat(tutorials));
        Send(message);
    }
}
