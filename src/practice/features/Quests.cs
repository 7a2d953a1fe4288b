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
    public List<uint> Progress = [];
}

/// <summary>The player's quests and when the next ones come; part of the account.</summary>
public sealed class QuestBook
{
    public List<HeldQuest> Quests = [];
    public uint LastId;

    /// <summary>Null while there is no room for another daily quest. The first ones are long due and come together.</summary>
    public DateTimeOffset? NextDaily = default(DateTimeOffset);
    public DateTimeOffset NextWeekly;

    /// <summary>The day of the last free swap.</summary>
    public DateTimeOffset Swapped;
}

/// <summary>Hands out daily and weekly quests, counts what was done for them and pays each once. Refusing means sending the whole book again.</summary>
[HubOrder(HubStep.Rest)]
public sealed class Quests : Feature
{
    private const int MostDailies = 3;
    private const float GrowthPerLevel = 0.04f;
    private static readonly TimeSpan s_dailyPause = TimeSpan.FromHours(8);

    private List<QuestLine>? m_lines;

    private QuestBook Book => Account.Get<QuestBook>();

    private List<QuestLine> Lines => m_lines ??= [.. new DataTable<QuestLine>(Server.Files.GetText("quests"))];

    private uint Level => CaptainCurve.CaptainLevel(Account.Get<Profile>().Xp);

    private bool IsSwapFree => Book.Swapped.UtcDateTime.Date < UtcNow.UtcDateTime.Date;

    protected internal override void Start()
    {
        On<ClaimQuestReward>(Claim);
        On<RerollDailyQuest>(Swap);
    }

    protected internal override void EnterHub()
    {
        // The tables may have changed since the account was kept.
        Book.Quests.RemoveAll(quest => !Lines.Exists(line => line.ID == quest.Type) || quest.Progress.Count != Asked(quest.Type).Objectives.Length);
        Renew();
        SendBook();
    }

    protected internal override void Step()
    {
        if (Session.Map is HubMap && Renew())
            SendBook();
    }

    protected internal override void BattleFought(Match match, Fighter me)
    {
        Count(QuestTrigger.Trigger.BATTLE, 1);
        Count(QuestTrigger.Trigger.WIN, match.Winner == me.Team ? 1 : 0);
        Count(QuestTrigger.Trigger.DESTROY_SHIP, me.Kills);
        Count(QuestTrigger.Trigger.DAMAGE, me.DamageDone);
        Count(QuestTrigger.Trigger.HEAL, me.HealingDone);
    }

    /// <summary>Something was done that quests may ask for.</summary>
    private void Count(QuestTrigger.Trigger trigger, int amount)
    {
        if (amount <= 0)
            return;
        foreach (var quest in Book.Quests.ToArray())
        {
            var (step, objectives) = Asked(quest.Type);
            if (QuestRules.IsReached(quest.Progress, step, objectives))
                continue;
            for (var i = 0; i < objectives.Length; i++)
            {
                if (objectives[i].Trigger != trigger || quest.Progress[i] >= objectives[i].Count)
                    continue;
                var more = Math.Min((uint)amount, objectives[i].Count - quest.Progress[i]);
                quest.Progress[i] += more;
                Send(new QuestProgressed { quest_id = quest.Id, progress = more, objective_index = (uint)i });
            }
            if (!QuestRules.IsReached(quest.Progress, step, objectives))
                continue;
            Send(new QuestComplete { quest_id = quest.Id });
            if (LineOf(quest).Category == QuestCategory.Category.DAILY_QUEST)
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
        var reward = RewardOf(quest);
        Book.Quests.Remove(quest);
        if (reward.resource is { } resource)
            Get<Wallet>().Add(resource.type, (int)resource.amount);
        else
            Get<Hold>().Give(reward.item_id);
        Get<Wallet>().SendBalances();
        Renew();
        SendBook();
    }

    private void Swap(RerollDailyQuest message)
    {
        if (IsSwapFree && Book.Quests.Find(quest => quest.Id == message.quest_id) is { } quest
            && LineOf(quest).Category == QuestCategory.Category.DAILY_QUEST && Draw() is { } other)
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
        var (book, before) = (Book, Book.LastId);
        if (book.NextWeekly <= UtcNow && WeeklySet() is { Count: > 0 } set)
        {
            book.Quests.RemoveAll(quest => LineOf(quest).Category == QuestCategory.Category.WEEKLY_QUEST);
            set.ForEach(line => Add(line));
            book.NextWeekly = Monday.AddDays(7);
        }
        // After days away there are no more than the board holds.
        while (book.Quests.Count(IsDaily) < MostDailies)
        {
            book.NextDaily ??= UtcNow + s_dailyPause;
            if (book.NextDaily > UtcNow || Draw() is not { } line)
                return book.LastId != before;
            Add(line);
            book.NextDaily += s_dailyPause;
        }
        book.NextDaily = null;
        return book.LastId != before;
    }

    private bool IsDaily(HeldQuest quest) => LineOf(quest).Category == QuestCategory.Category.DAILY_QUEST;

    private DateTimeOffset Monday => new(UtcNow.UtcDateTime.Date.AddDays(-(((int)UtcNow.UtcDateTime.DayOfWeek + 6) % 7)), TimeSpan.Zero);

    private List<QuestLine> WeeklySet()
    {
        var sets = Open(QuestCategory.Category.WEEKLY_QUEST).ToLookup(line => line.Set).OrderBy(set => set.Key).ToArray();
        return sets.Length == 0 ? [] : [.. sets[(int)(Monday.ToUnixTimeSeconds() / (7 * 86400) % sets.Length)]];
    }

    /// <summary>A daily quest that the player doesn't have.</summary>
    private QuestLine? Draw()
    {
        var lines = Open(QuestCategory.Category.DAILY_QUEST).Where(line => !Book.Quests.Exists(quest => quest.Type == line.ID)).ToArray();
        return lines.Length == 0 ? null : lines[Session.Dice.Next(lines.Length)];
    }

    /// <summary>What the captain's level allows and what is counted here: a quest that can't be done is never given.</summary>
    private IEnumerable<QuestLine> Open(QuestCategory.Category category) =>
        Lines.Where(line => line.Category == category && line.MinLevel <= Level && Asked(line.ID).Objectives.All(IsCounted));

    private static bool IsCounted(QuestObjective objective) => objective.ConditionName == null && objective.Trigger is
        QuestTrigger.Trigger.BATTLE or QuestTrigger.Trigger.WIN or QuestTrigger.Trigger.DESTROY_SHIP or QuestTrigger.Trigger.DAMAGE
        or QuestTrigger.Trigger.HEAL or QuestTrigger.Trigger.COMPLETE_DAILY_QUEST;

    private static (QuestStep Step, QuestObjective[] Objectives) Asked(uint type)
    {
        var step = QuestRules.StepOf(QuestRules.RowOf(type), 0);
        return (step, QuestRules.ObjectivesOf(step));
    }

    private HeldQuest Add(QuestLine line)
    {
        var quest = new HeldQuest { Id = ++Book.LastId, Type = line.ID, Level = Level, Progress = [.. Asked(line.ID).Objectives.Select(_ => 0u)] };
        Book.Quests.Add(quest);
        return quest;
    }

    private QuestLine LineOf(HeldQuest quest) => Lines.First(line => line.ID == quest.Type);

    private Reward RewardOf(HeldQuest quest)
    {
        var line = LineOf(quest);
        if (line.RewardItem != null)
            return new Reward { item_id = BaseItemRow.GetRow<BaseItemRow>(line.RewardItem)!.ID };
        var type = Enum.Parse<ResourceType.Type>(line.RewardResource!);
        var growth = type is ResourceType.Type.SC_ITEM or ResourceType.Type.SC_CREW ? 1 + GrowthPerLevel * (quest.Level - 1) : 1;
        return new Reward { resource = new Resource { type = type, amount = (uint)MathF.Round((line.RewardAmount ?? 0) * growth) } };
    }

    private Quest Describe(HeldQuest quest)
    {
        var (step, objectives) = Asked(quest.Type);
        var told = new Quest
        {
            quest_id = quest.Id,
            quest_type_id = quest.Type,
            category = LineOf(quest).Category,
            state = QuestRules.IsReached(quest.Progress, step, objectives) ? Quest.State.COMPLETE : quest.IsSeen ? Quest.State.IN_PROGRESS : Quest.State.NEW,
        };
        told.progress.AddRange(quest.Progress);
        told.reward.Add(RewardOf(quest));
        quest.IsSeen = true;        // the client never says so
        return told;
    }

    private void SendBook()
    {
        var message = new QuestState { free_reroll_available = IsSwapFree };
        if (Book.NextDaily is { } daily && daily > UtcNow)
            message.next_quest_frame = Session.FrameAt(daily);
        if (Book.NextWeekly > UtcNow)
            message.next_weekly_quest_frame = Session.FrameAt(Book.NextWeekly);
        message.quests.AddRange(Book.Quests.Select(Describe));
        Send(message);
    }
}
