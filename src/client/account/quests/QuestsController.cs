using System.Collections;
using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Category = Zorth.Data.QuestCategory.Category;

namespace Zorth.Client.Accounts;

/// <summary>
/// The quest book: the client's copy of every quest but the tutorials', in the order in which they are shown. The server counts and pays;
/// screens read the book, watch its events, and claim and exchange through it.
/// </summary>
public sealed partial class QuestsController : SingletonBehaviour<QuestsController>
{
    private const int MostDailies = 3;
    private const string LastLoginDay = "last_login_day";

    /// <summary>The list or its times changed.</summary>
    public static readonly ZorthEvent OnChanged = new();

    /// <summary>One quest's progress, step or state changed.</summary>
    public static readonly ZorthEvent<Quest> OnQuestChanged = new();

    public static readonly ZorthEvent<Quest> OnQuestClaimed = new();

    /// <summary>Also for tutorials, which the book doesn't keep.</summary>
    public static readonly ZorthEvent<Quest> OnQuestAdded = new();

    public static readonly ZorthEvent<Quest> OnQuestRemoved = new();

    private sealed class State
    {
        public readonly List<Quest> Quests = [];
        public bool FreeRerollAvailable;
        public uint? NextDailyQuestFrame, NextWeeklyQuestFrame;
        public DateTime? NextDailyQuestTime, NextWeeklyQuestTime;
    }

    private static State My => Account.Current.Get<State>();

    /// <summary>The whole book.</summary>
    public static IReadOnlyList<Quest> All => My.Quests;

    public static List<Quest> Dailies => Of(Category.DAILY_QUEST);

    public static List<Quest> Quests => Of(Category.QUEST);

    public static List<Quest> MetaQuests => Of(Category.META_QUEST);

    public static List<Quest> WeeklyQuests => Of(Category.WEEKLY_QUEST);

    public static List<Quest> EventQuests => Of(Category.EVENT_QUEST);

    /// <summary>A daily quest may be exchanged for nothing.</summary>
    public static bool FreeRerollAvailable => My.FreeRerollAvailable;

    /// <summary>The server frames at which the next ones come, if they are known.</summary>
    public static uint? NextDailyQuestFrame => My.NextDailyQuestFrame;

    public static uint? NextWeeklyQuestFrame => My.NextWeeklyQuestFrame;

    /// <summary>The same moments on the local clock.</summary>
    public static DateTime? NextDailyQuestTime => My.NextDailyQuestTime;

    public static DateTime? NextWeeklyQuestTime => My.NextWeeklyQuestTime;

    private static List<Quest> Of(Category category) => My.Quests.FindAll(quest => QuestComparer.CategoryOf(quest) == category);

    public static bool IsClaimable(Quest quest) => QuestRules.IsClaimable(quest);

    /// <summary>Guild and event quests have screens of their own, with their own badges.</summary>
    public static bool IsOnBoard(Quest quest) => QuestComparer.CategoryOf(quest) is not (Category.GUILD_QUEST or Category.EVENT_QUEST);

    public static bool HasNewQuests() => My.Quests.Exists(quest => IsOnBoard(quest) && quest.state == Quest.State.NEW);

    public static bool HasClaimableQuests() => My.Quests.Exists(quest => IsOnBoard(quest) && IsClaimable(quest));

    /// <summary>How many papers on the board are new or done; the quests of a week share one.</summary>
    public static int CountNews() => My.Quests.Where(quest => IsOnBoard(quest) && (quest.state == Quest.State.NEW || IsClaimable(quest)))
        .DistinctBy(quest => QuestComparer.CategoryOf(quest) is Category.WEEKLY_QUEST or Category.META_QUEST ? 0 : quest.quest_id).Count();

    public static Quest? FindQuest(uint id)
    {
        var found = My.Quests.FindAll(quest => quest.quest_id == id);
        return found.Count > 1 ? throw new FindSingleException("more than one element found") : found.FirstOrDefault();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<QuestState>(OnQuestState);
        this.Listen<QuestProgressed>(OnQuestProgressed);
        this.Listen<NewDailyQuest>(OnNewDailyQuest);
        this.Listen<NewWeeklyQuest>(OnNewWeeklyQuest);
        this.Listen<NewQuest>(OnNewQuest);
        this.Listen<RemoveQuest>(OnRemoveQuest);
        this.Listen<DailyQuestRerollAvailable>(_ =>
        {
            My.FreeRerollAvailable = true;
            OnChanged.Invoke();
        });
        this.Listen<QuestStepComplete>(OnQuestStepComplete);
        this.Listen<QuestComplete>(OnQuestComplete);
        this.Listen(LocalNotifications.OnGather, OnGatherReminders);
        FollowGuild();
    }

    protected override void OnStart() => StartRoutine(OpenAtArrival());

    /// <summary>The board opens by itself on the first arrival of a day, and whenever something on it is new or done.</summary>
    private static IEnumerator OpenAtArrival()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        // What else opens at an arrival comes first, and one is enough.
        yield return null;
        yield return null;
        var today = DateUtil.LocalDay();
        var last = ZorthPrefs.GetInt(LastLoginDay);
        ZorthPrefs.SetInt(LastLoginDay, today);
        if (Account.Current is { IsInHarbour: true, IsInTutorial: false } && StaticData.IsUnlocked(Unlock.Bit.DAILY_QUESTS, (int)Captain.Level)
            && (last < today || HasClaimableQuests() || HasNewQuests()) && Doors.Exists("quests"))
            Doors.Open("quests", true);
    }

    /// <summary>Heard by developers' servers only.</summary>
    public static void DebugComplete(Quest quest)
    {
        var objectives = QuestRules.ObjectivesOf(quest);
        for (var i = 0; i < objectives.Length; i++)
            RealtimeConnection.Send(new DebugAddQuestProgress { quest = quest.quest_id, objective = (uint)i, amount = objectives[i].Count });
    }

    private static DateTime LocalTimeOf(uint frame) => GameTime.LocalNow.DateTime.AddSeconds(RealtimeConnection.Instance?.SecondsTo(frame) ?? 0);

    private static void SetNextDaily(uint? frame) => (My.NextDailyQuestFrame, My.NextDailyQuestTime) = (frame, frame is { } next ? LocalTimeOf(next) : null);

    private static void SetNextWeekly(uint? frame) => (My.NextWeeklyQuestFrame, My.NextWeeklyQuestTime) = (frame, frame is { } next ? LocalTimeOf(next) : null);

    private static void Add(params IEnumerable<Quest> quests)
    {
        My.Quests.AddRange(quests);
        My.Quests.Sort(QuestComparer.Instance);
    }

    private static void OnQuestState(QuestState message)
    {
        SetNextDaily(message.next_quest_frameSpecified ? message.next_quest_frame : null);
        SetNextWeekly(message.next_weekly_quest_frameSpecified ? message.next_weekly_quest_frame : null);
        My.FreeRerollAvailable = message.free_reroll_available;
        // What nobody has looked at stays new, however often the book comes: the server says so once.
        foreach (var quest in message.quests.Where(quest => quest.state == Quest.State.IN_PROGRESS && My.Quests.Exists(held => held.quest_id == quest.quest_id && held.state == Quest.State.NEW)))
            quest.state = Quest.State.NEW;
        // The guild's quests come with the guild's state.
        My.Quests.RemoveAll(quest => QuestComparer.CategoryOf(quest) != Category.GUILD_QUEST);
        Add(message.quests.Where(quest => QuestComparer.CategoryOf(quest) != Category.TUTORIAL));
        OnChanged.Invoke();
    }

    private static void OnQuestProgressed(QuestProgressed message)
    {
        if (FindQuest(message.quest_id) is { } quest)
        {
            if (message.objective_index < quest.progress.Count)
                quest.progress[(int)message.objective_index] += message.progress;
            if (message.contributorsSpecified)
                quest.contributors = message.contributors;
            OnQuestChanged.Invoke(quest);
        }
        OnChanged.Invoke();
    }

    private static void OnNewDailyQuest(NewDailyQuest message)
    {
        if (Dailies.Count >= MostDailies)
            Log.Error("NewDailyQuest received but quests are already full");
        if (message.next_quest_frameSpecified)
            SetNextDaily(message.next_quest_frame);
        Add(message.daily);
        OnChanged.Invoke();
    }

    private static void OnNewWeeklyQuest(NewWeeklyQuest message)
    {
        My.Quests.RemoveAll(quest => QuestComparer.CategoryOf(quest) == Category.WEEKLY_QUEST);
        Add(message.weekly);
        SetNextWeekly(message.next_weekly_quest_frame);
        OnChanged.Invoke();
    }

    private static void OnNewQuest(NewQuest message)
    {
        if (QuestComparer.CategoryOf(message.quest) != Category.TUTORIAL)
            Add(message.quest);
        OnQuestAdded.Invoke(message.quest);
        OnChanged.Invoke();
    }

    private static void OnRemoveQuest(RemoveQuest message)
    {
        var removed = My.Quests.Find(quest => quest.quest_id == message.quest_id);
        My.Quests.RemoveAll(quest => quest.quest_id == message.quest_id);
        if (removed != null)
            OnQuestRemoved.Invoke(removed);
        OnChanged.Invoke();
    }

    private static void OnQuestStepComplete(QuestStepComplete message)
    {
        if (FindQuest(message.quest_id) is { } quest && quest.step_index + 1 < QuestRules.RowOf(quest.quest_type_id).Steps.Count)
        {
            quest.step_index++;
            quest.progress.Clear();
            quest.progress.AddRange(QuestRules.ObjectivesOf(quest).Select(_ => 0u));
            OnQuestChanged.Invoke(quest);
        }
        OnChanged.Invoke();
    }

    private static void OnQuestComplete(QuestComplete message)
    {
        if (FindQuest(message.quest_id) is not { } quest)
            return;
        quest.state = Quest.State.COMPLETE;
        quest.progress.Clear();
        quest.progress.AddRange(QuestRules.ObjectivesOf(quest).Select(objective => objective.Count));
        if (QuestComparer.CategoryOf(quest) == Category.GUILD_QUEST)
            OnGuildQuestComplete(quest, message);
        if (message.contributorsSpecified)
            quest.contributors = message.contributors;
        OnQuestChanged.Invoke(quest);
        // Who has no board yet wouldn't know where to go.
        if (StaticData.IsUnlocked(Unlock.Bit.DAILY_QUESTS, (int)Captain.Level) && Doors.Exists("quest-done"))
            Doors.Open("quest-done", message);
    }

    /// <summary>Fetches a quest's reward, which the server sends. Who asks has seen that it is done and that there is room.</summary>
    public static void Claim(Quest quest)
    {
        AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
        if (IsOnBoard(quest))
            My.Quests.Remove(quest);
        quest.state = Quest.State.CLAIMED;
        if (QuestComparer.CategoryOf(quest) == Category.GUILD_QUEST)
            OnGuildQuestClaimed(quest);
        RealtimeConnection.Send(new ClaimQuestReward { quest_id = quest.quest_id });
        OnChanged.Invoke();
        OnQuestChanged.Invoke(quest);
        OnQuestClaimed.Invoke(quest);
    }

    /// <summary>Exchanges a daily quest for another, which the server sends.</summary>
    public static void Reroll(Quest quest)
    {
        My.FreeRerollAvailable = false;
        My.Quests.Remove(quest);
        RealtimeConnection.Send(new RerollDailyQuest { quest_id = quest.quest_id });
        OnChanged.Invoke();
    }

    /// <summary>Forgets quests whose time is over.</summary>
    public static void Expire(IReadOnlyCollection<Quest> quests)
    {
        if (My.Quests.RemoveAll(quests.Contains) > 0)
            OnChanged.Invoke();
    }

    /// <summary>The player has looked at the board. The server isn't told.</summary>
    public static void MarkQuestsSeen()
    {
        var seen = My.Quests.FindAll(quest => quest.state == Quest.State.NEW);
        foreach (var quest in seen)
            quest.state = Quest.State.IN_PROGRESS;
        if (seen.Count > 0)
            OnChanged.Invoke();
    }

    private static void OnGatherReminders()
    {
        if (NextDailyQuestTime is { } daily)
        {
            var held = Dailies.Count;
            if (held <= 1 && ZorthOptions.GetBool("notifications.new_quest"))
                LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_NEW_QUEST"), daily);
            else if (held <= 2 && ZorthOptions.GetBool("notifications.quests_full"))
                LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_QUEST_LIST_FULL"), daily);
        }
        if (NextWeeklyQuestTime is { } weekly)
            LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_NEW_WEEKLY_QUEST"), weekly);
    }
}
