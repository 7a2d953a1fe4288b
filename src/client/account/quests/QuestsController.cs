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
/// Keeps the player's quests as the server sends them, in the order in which they are shown; those of tutorials are kept elsewhere. The server counts
/// progress and pays rewards. Screens read the quests here, listen to the events, and call this class to claim or exchange a quest.
/// </summary>
public sealed partial class QuestsController : SingletonBehaviour<QuestsController>
{
    private const int MaxDailies = 3;
    private const string LastLoginDay = "last_login_day";

    /// <summary>Raised when the list of quests or the times of the next ones have changed.</summary>
    public static readonly ZorthEvent OnChanged = new();

    /// <summary>Raised when one quest's progress, step or state has changed.</summary>
    public static readonly ZorthEvent<Quest> OnQuestChanged = new();

    public static readonly ZorthEvent<Quest> OnQuestClaimed = new();

    /// <summary>Also raised for the quests of tutorials, which aren't kept here.</summary>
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

    /// <summary>The quests of all categories.</summary>
    public static IReadOnlyList<Quest> All => My.Quests;

    public static List<Quest> Dailies => Of(Category.DAILY_QUEST);

    public static List<Quest> Quests => Of(Category.QUEST);

    public static List<Quest> MetaQuests => Of(Category.META_QUEST);

    public static List<Quest> WeeklyQuests => Of(Category.WEEKLY_QUEST);

    public static List<Quest> EventQuests => Of(Category.EVENT_QUEST);

    /// <summary>Whether the player can exchange a daily quest for nothing.</summary>
    public static bool FreeRerollAvailable => My.FreeRerollAvailable;

    /// <summary>The server frame at which the next daily quest comes, if it is known.</summary>
    public static uint? NextDailyQuestFrame => My.NextDailyQuestFrame;

    /// <summary>The server frame at which the next weekly quests come, if it is known.</summary>
    public static uint? NextWeeklyQuestFrame => My.NextWeeklyQuestFrame;

    /// <summary><see cref="NextDailyQuestFrame"/> in local time.</summary>
    public static DateTime? NextDailyQuestTime => My.NextDailyQuestTime;

    /// <summary><see cref="NextWeeklyQuestFrame"/> in local time.</summary>
    public static DateTime? NextWeeklyQuestTime => My.NextWeeklyQuestTime;

    private static List<Quest> Of(Category category) => My.Quests.FindAll(quest => QuestComparer.CategoryOf(quest) == category);

    public static bool IsClaimable(Quest quest) => QuestRules.IsClaimable(quest);

    /// <summary>Whether a quest is shown on the quest board. Those of guilds and events have screens of their own.</summary>
    public static bool IsOnBoard(Quest quest) => QuestComparer.CategoryOf(quest) is not (Category.GUILD_QUEST or Category.EVENT_QUEST);

    public static bool HasNewQuests() => My.Quests.Exists(quest => IsOnBoard(quest) && quest.state == Quest.State.NEW);

    public static bool HasClaimableQuests() => My.Quests.Exists(quest => IsOnBoard(quest) && IsClaimable(quest));

    /// <summary>How many quests on the board are new or can be claimed. Those of a week count as one, as they are shown together.</summary>
    public static int CountNewOrClaimable() => My.Quests.Where(quest => IsOnBoard(quest) && (quest.state == Quest.State.NEW || IsClaimable(quest)))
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
        ListenToGuild();
    }

    protected override void OnStart() => StartRoutine(OpenAtArrival());

    /// <summary>Opens the quest board on arrival in the harbour, if it is the first one of the day or a quest is new or can be claimed.</summary>
    private static IEnumerator OpenAtArrival()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        // Other dialogs that open on arrival come first.
        yield return null;
        yield return null;
        var today = DateUtil.LocalDay();
        var last = ZorthPrefs.GetInt(LastLoginDay);
        ZorthPrefs.SetInt(LastLoginDay, today);
        if (Account.Current is { IsInHarbour: true, IsInTutorial: false } && StaticData.IsUnlocked(Unlock.Bit.DAILY_QUESTS, (int)Captain.Level)
            && (last < today || HasClaimableQuests() || HasNewQuests()) && Doors.Exists("quests"))
            Doors.Open("quests", true);
    }

    /// <summary>For developers: asks the server to complete a quest. Only a developers' server does so.</summary>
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
        // The server marks a quest as new only the first time. Here it stays new until the player has seen it.
        foreach (var quest in message.quests.Where(quest => quest.state == Quest.State.IN_PROGRESS && My.Quests.Exists(old => old.quest_id == quest.quest_id && old.state == Quest.State.NEW)))
            quest.state = Quest.State.NEW;
        // The guild's quests come with another message.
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
        if (Dailies.Count >= MaxDailies)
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
        // Not before the quest board is unlocked: the player couldn't claim the reward there.
        if (StaticData.IsUnlocked(Unlock.Bit.DAILY_QUESTS, (int)Captain.Level) && Doors.Exists("quest-done"))
            Doors.Open("quest-done", message);
    }

    /// <summary>Claims a quest's reward, which the server then sends. The caller has checked that the quest is complete and that there is room for the reward.</summary>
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

    /// <summary>Exchanges a daily quest for another one, which the server then sends.</summary>
    public static void Reroll(Quest quest)
    {
        My.FreeRerollAvailable = false;
        My.Quests.Remove(quest);
        RealtimeConnection.Send(new RerollDailyQuest { quest_id = quest.quest_id });
        OnChanged.Invoke();
    }

    /// <summary>Removes quests whose time is over.</summary>
    public static void Expire(IReadOnlyCollection<Quest> quests)
    {
        if (My.Quests.RemoveAll(quests.Contains) > 0)
            OnChanged.Invoke();
    }

    /// <summary>Marks all new quests as seen. The server isn't told.</summary>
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
            var count = Dailies.Count;
            if (count <= 1 && ZorthOptions.GetBool("notifications.new_quest"))
                LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_NEW_QUEST"), daily);
            else if (count <= 2 && ZorthOptions.GetBool("notifications.quests_full"))
                LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_QUEST_LIST_FULL"), daily);
        }
        if (NextWeeklyQuestTime is { } weekly)
            LocalNotifications.Enqueue(LocalNotifications.TextFor("LOCAL_NOTIFICATION_NEW_WEEKLY_QUEST"), weekly);
    }
}
