/*
 * Keeps the player's quest book: Renew brings new quests, Count adds what was done to their
 * progress, Claim pays them out and Swap trades a daily one. All of it works on the QuestBook in
 * the account, while the plans and objectives come from the tables by the quest's type. Entering
 * the harbour first drops quests that no longer match the tables, and the other methods rely on
 * that. SendBook tells the client the whole state.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Questing;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>One quest that the player has.</summary>
public sealed class HeldQuest
{
    public uint Id;
    public uint Type;

    /// <summary>The captain's level when it came; its pay grows with it.</summary>
    public uint Level;
    public bool IsSeen;
    /// <summary>
    /// One count for each objective, in the same order as the objectives.
    /// </summary>
    public List<uint> Progress = [];
}

/// <summary>The player's quests and when the next ones come; part of the account.</summary>
public sealed class QuestBook
{
    public List<HeldQuest> Quests = [];
    public uint LastId;

    /// <summary>Null while there is no room for another daily quest. The first ones are long due and come together.</summary>
    public DateTimeOffset? NextDaily = default(DateTimeOffset);
    /// <summary>
    /// Starts in the distant past, so the first weekly quests are due at once.
    /// </summary>
    public DateTimeOffset NextWeekly;

    /// <summary>The day of the last free swap.</summary>
    public DateTimeOffset Swapped;
}

/// <summary>Hands out daily and weekly quests, counts what was done for them and pays each once. Refusing means sending the whole book again.</summary>
[HubOrder(HubStep.Rest)]
public sealed class Quests : Feature
{
    private QuestBook Book => Account.Get<QuestBook>();

    private uint Level => CaptainCurve.CaptainLevel(Account.Get<Profile>().Xp);

    private Means Means
    {
        get
        {
            // Splits the cargo by whether Context is negative. The first two lists below take
            // ships and fitted items from the non-negative side, the third all items from the
            // other. OfType drops things whose type has no fitting row.
            var things = Account.Get<Cargo>().Things.ToLookup(thing => thing.Context >= 0);
            return new Means((int)Level,
                [.. things[true].Where(thing => thing.Index == Hold.ShipItself).Select(thing => BaseItemRow.GetRow<ShipRow>(thing.Type)).OfType<ShipRow>()],
                [.. things[true].Where(thing => thing.Index >= 0).Select(thing => BaseItemRow.GetRow<ItemRow>(thing.Type)).OfType<ItemRow>()],
                [.. things[false].Select(thing => BaseItemRow.GetRow<ItemRow>(thing.Type)).OfType<ItemRow>()],
                Account.Get<Roster>().Levels, type => Get<Wallet>()[type]);
        }
    }

    /// <summary>
    /// Compares days in UTC: a swap at 23:59 leaves the next one free a minute later.
    /// </summary>
    private bool IsSwapFree => Book.Swapped.UtcDateTime.Date < UtcNow.UtcDateTime.Date;

    protected internal override void Start()
    {
        On<ClaimQuestReward>(Claim);
        On<RerollDailyQuest>(Swap);
    }

    protected internal override void EnterHub()
    {
        // The tables may have changed since the account was kept.
        Book.Quests.RemoveAll(quest => !World.Tables.Quests.Any(plan => plan.ID == quest.Type) || quest.Progress.Count != Asked(quest.Type).Objectives.Length);
        // Comes after the clearing, because Renew asks for the category of each quest and PlanOf
        // throws for a type without a plan.
        Renew();
        SendBook();
    }

    protected internal override void Step()
    {
        // On other maps nothing is renewed, so weekly quests aren't replaced in the middle of a
        // battle.
        if (Session.Map is HubMap && Renew())
            SendBook();
    }

    protected internal override void BattleFought(Match match, Fighter me)
    {
        Count(QuestTrigger.Trigger.BATTLE, 1, me.Fitting.Ship);
        // A lost battle passes 0, which Count ignores.
        Count(QuestTrigger.Trigger.WIN, BattlePay.HasWon(match, me) ? 1 : 0, me.Fitting.Ship);
        Count(QuestTrigger.Trigger.DESTROY_SHIP, me.Kills, me.Fitting.Ship);
        Count(QuestTrigger.Trigger.DAMAGE, me.DamageDone, me.Fitting.Ship);
        Count(QuestTrigger.Trigger.HEAL, me.HealingDone, me.Fitting.Ship);
    }

    /// <summary>Something was done that quests may ask for.</summary>
    private void Count(QuestTrigger.Trigger trigger, int amount, ShipRow? ship = null)
    {
        if (amount <= 0)
            return;
        foreach (var quest in Book.Quests.ToArray())
        {
            var (step, objectives) = Asked(quest.Type);
            var aims = World.Tables.AimsOf(PlanOf(quest));
            // Quests already reached are passed over, so each reports its completion once and the
            // call to Count further down comes to an end.
            if (QuestRules.IsReached(quest.Progress, step, objectives))
                continue;
            for (var i = 0; i < objectives.Length; i++)
            {
                if (objectives[i].Trigger != trigger || !Fits(aims[i], ship) || quest.Progress[i] >= objectives[i].Count)
                    continue;
                // Progress stops at the goal: with 3 of 5 done, 10 more add only 2. The client is
                // told this increase, not the new total.
                var more = Math.Min((uint)amount, objectives[i].Count - quest.Progress[i]);
                quest.Progress[i] += more;
                Send(new QuestProgressed { quest_id = quest.Id, progress = more, objective_index = (uint)i });
            }
            if (!QuestRules.IsReached(quest.Progress, step, objectives))
                continue;
            Send(new QuestComplete { quest_id = quest.Id });
            // A finished daily quest is itself something that quests may ask for. No ship goes
            // along, so an aim bound to a ship group doesn't count it.
            if (IsDaily(quest))
                Count(QuestTrigger.Trigger.COMPLETE_DAILY_QUEST, 1);
        }
    }

    private void Claim(ClaimQuestReward message)
    {
        if (Book.Quests.Find(quest => quest.Id == message.quest_id) is not { } quest || !QuestRules.IsClaimable(Describe(quest)))
        {
            SendBook();
            return;
        }
        var rewards = RewardOf(quest);
        // The quest leaves the book before it is paid, so a second claim no longer finds it. It
        // also frees the place that Renew below may start to fill.
        Book.Quests.Remove(quest);
        foreach (var reward in rewards)
        {
            if (reward.resource is { } resource)
                Get<Wallet>().Add(resource.type, (int)resource.amount);
            else
                Get<Hold>().Give(reward.item_id);
        }
        Get<Wallet>().SendBalances();
        Renew();
        SendBook();
    }

    private void Swap(RerollDailyQuest message)
    {
        // Draw runs while the old quest is still in the book, so the new one can't be of the same
        // type. It stands last, so the dice are rolled only for a swap that is otherwise allowed.
        if (IsSwapFree && Book.Quests.Find(quest => quest.Id == message.quest_id) is { } quest
            && IsDaily(quest) && Draw() is { } other)
        {
            Book.Quests.Remove(quest);
            Book.Swapped = UtcNow;
            var daily = Describe(Add(other));
            Send(new NewDailyQuest { daily = daily });
        }
        else
            SendBook();
    }

    /// <summary>Brings the quests whose time has come; true if there were any.</summary>
    private bool Renew()
    {
        if (!StaticData.IsUnlocked(Unlock.Bit.DAILY_QUESTS, (int)Level))
            return false;
        // Add raises LastId, so a changed number at the end shows that something came.
        var (book, before) = (Book, Book.LastId);
        if (book.NextWeekly <= UtcNow)
        {
            var week = Almanac.WeekOf(UtcNow);
            // Last week's quests go, whether finished or not.
            book.Quests.RemoveAll(quest => !IsDaily(quest));
            var plans = World.Quests.Weekly(week).Where(plan => Level >= (plan.MinLevel ?? 1) && IsCounted(plan)).ToList();
            plans.ForEach(plan => Add(plan));
            // If nothing suited the player, the date stays due and the next call tries again, for
            // instance after a new level in the same week.
            if (plans.Count > 0)
                book.NextWeekly = Almanac.StartOfWeek(week + 1);
        }
        // After days away there are no more than the board holds.
        while (book.Quests.Count(IsDaily) < QuestDeck.MostDaily)
        {
            // When a place has just come free on a full board, the wait starts now.
            book.NextDaily ??= UtcNow + QuestDeck.BetweenDaily;
            // If no quest can be drawn, NextDaily stays due and later calls try again.
            if (book.NextDaily > UtcNow || Draw() is not { } plan)
                return book.LastId != before;
            Add(plan);
            // Counts on from the date that was due, not from now, so missed quests are made up
            // for. With 8 hours between quests and the first due 20 hours ago, three come together
            // and the next is 4 hours away.
            book.NextDaily += QuestDeck.BetweenDaily;
        }
        // The board is full, so no time is saved up towards another quest.
        book.NextDaily = null;
        return book.LastId != before;
    }

    private bool IsDaily(HeldQuest quest) => PlanOf(quest).Category == QuestCategory.Category.DAILY_QUEST;

    /// <summary>A daily quest that the player can do and doesn't have.</summary>
    private QuestPlan? Draw()
    {
        var isOut = World.Quests.Of(QuestCategory.Category.DAILY_QUEST).Where(plan => !IsCounted(plan) || Book.Quests.Exists(quest => quest.Type == plan.ID));
        return World.Quests.DrawDaily(Means, [.. isOut.Select(plan => plan.ID)], Session.Dice);
    }

    /// <summary>Whether all that the quest asks for is counted here; otherwise it is never given.</summary>
    private bool IsCounted(QuestPlan plan) => World.Tables.AimsOf(plan).TrueForAll(aim => aim.RequiresGuildFleet != true && (aim.Condition is null or "SHIP_GROUP") && aim.Trigger is
        QuestTrigger.Trigger.BATTLE or QuestTrigger.Trigger.WIN or QuestTrigger.Trigger.DESTROY_SHIP or QuestTrigger.Trigger.DAMAGE
        or QuestTrigger.Trigger.HEAL or QuestTrigger.Trigger.COMPLETE_DAILY_QUEST);

    /// <summary>
    /// An aim without a ship group fits anything; one with a group needs a ship that belongs to it,
    /// so no ship means no.
    /// </summary>
    private static bool Fits(QuestAim aim, ShipRow? ship) => aim.Condition != "SHIP_GROUP" || ship?.Group.Contains(aim.ConditionValue!) == true;

    /// <summary>
    /// Only step 0 of a quest is used here.
    /// </summary>
    private static (QuestStep Step, QuestObjective[] Objectives) Asked(uint type)
    {
        var step = QuestRules.StepOf(QuestRules.RowOf(type), 0);
        return (step, QuestRules.ObjectivesOf(step));
    }

    /// <summary>
    /// The number is never given twice in one book, and the level is fixed on arrival, so later
    /// levels don't change the pay.
    /// </summary>
    private HeldQuest Add(QuestPlan plan)
    {
        var quest = new HeldQuest { Id = ++Book.LastId, Type = plan.ID, Level = Level, Progress = [.. Asked(plan.ID).Objectives.Select(_ => 0u)] };
        Book.Quests.Add(quest);
        return quest;
    }

    private QuestPlan PlanOf(HeldQuest quest) => World.Tables.Quests.First(plan => plan.ID == quest.Type);

    private IReadOnlyList<Reward> RewardOf(HeldQuest quest) => QuestDeck.RewardOf(PlanOf(quest), (int)quest.Level);

    /// <summary>
    /// Changes the quest as well: the state is worked out before IsSeen is set, so the first
    /// telling says NEW and later ones IN_PROGRESS. Claim calls this too, and that counts as a
    /// telling.
    /// </summary>
    private Quest Describe(HeldQuest quest)
    {
        var (step, objectives) = Asked(quest.Type);
        var told = new Quest
        {
            quest_id = quest.Id,
            quest_type_id = quest.Type,
            category = PlanOf(quest).Category,
            state = QuestRules.IsReached(quest.Progress, step, objectives) ? Quest.State.COMPLETE : quest.IsSeen ? Quest.State.IN_PROGRESS : Quest.State.NEW,
        };
        told.progress.AddRange(quest.Progress);
        told.reward.AddRange(RewardOf(quest));
        quest.IsSeen = true;        // the client never says so
        return told;
    }

    private void SendBook()
    {
        var message = new QuestState { free_reroll_available = IsSwapFree };
        // A date that is missing or already past is left out of the message.
        if (Book.NextDaily is { } daily && daily > UtcNow)
            message.next_quest_frame = Session.FrameAt(daily);
        if (Book.NextWeekly > UtcNow)
            message.next_weekly_quest_frame = Session.FrameAt(Book.NextWeekly);
        message.quests.AddRange(Book.Quests.Select(Describe));
        Send(message);
    }
}
