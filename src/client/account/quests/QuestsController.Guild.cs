using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Boost = Zorth.Data.GuildQuestBoostType.Type;
using Category = Zorth.Data.QuestCategory.Category;

namespace Zorth.Client.Accounts;

/// <summary>The part for the guild's quests: boards, the quests that the player has selected, contributors and boosts.</summary>
public sealed partial class QuestsController
{
    private const uint FramesADay = 2_592_000;

    /// <summary>How long the known contributors of a quest in progress are used before they are requested again: two minutes.</summary>
    private const uint MaxContributorsAge = 3600;

    public static readonly ZorthEvent OnQuestBoostsChanged = new();
    /// <summary>Raised when the server has sent the contributors of a quest.</summary>
    public static readonly ZorthEvent<QuestContributors> OnContributors = new();
    public static readonly ZorthEvent<GuildQuestBoard> OnQuestBoardClaimed = new();
    public static readonly ZorthEvent<ClaimableQuestBoost> OnQuestBoostClaimed = new();
    /// <summary>Raised when other quests are selected.</summary>
    public static readonly ZorthEvent OnSelectionChanged = new();
    public static readonly ZorthEvent<GuildQuestBoard> OnBoardContributorsChanged = new();

    private sealed class GuildSide
    {
        public GuildQuestState? State;
        public readonly List<uint> Selected = [];
        public readonly Dictionary<uint, (uint Frame, Quest.State State, QuestContributors Answer)> Contributors = [];
    }

    private static GuildSide Guild => Account.Current.Get<GuildSide>();

    /// <summary>Null without a guild, and until the server has sent it.</summary>
    public static GuildQuestState? GuildQuestState => Guild.State;

    /// <summary>The ids of the guild quests that the player has selected: only these make progress.</summary>
    public static IReadOnlyList<uint> SelectedQuests => Guild.Selected;

    /// <summary>The oldest board with a reward that can still be claimed.</summary>
    public static GuildQuestBoard? ActiveGuildQuestBoard => Guild.State?.boards.FirstOrDefault();

    public static uint GuildQuestExpirationFrame => Guild.State?.boards_reset_frame ?? 0;

    private static uint Now => Instance is { } controller && controller.IsAlive() && RealtimeConnection.Instance is { } line ? line.Frame.Id : 0;

    public static bool IsFreeBoostReady => Guild.State is { } state && Now >= state.free_boost_frame;

    public static int QuestSelectionLimit => Account.Current.IsPremium()
        ? StaticData.GetConfigIntOrDefault("GUILD_QUEST_SELECTION_LIMIT_VIP", 3) : StaticData.GetConfigIntOrDefault("GUILD_QUEST_SELECTION_LIMIT", 2);

    public static bool HasClaimableGuildQuests() => Of(Category.GUILD_QUEST).Exists(IsClaimable);

    public static bool HasClaimableGuildBoards() => ActiveGuildQuestBoard is { } board && board.quests.TrueForAll(quest => quest.state == Quest.State.CLAIMED);

    public static bool HasClaimableBoosts() => Guild.State is { claimable_boosts.Count: > 0 } || IsFreeBoostReady;

    /// <summary>How many quests the player could work on. They are on the newest board, which may still wait behind one that has something to claim.</summary>
    public static int CountSelectableQuests() => Guild.State?.boards.LastOrDefault()?.quests.Count(quest => quest.state is Quest.State.NEW or Quest.State.IN_PROGRESS) ?? 0;

    /// <summary>Whether another board comes up as soon as the active one has nothing left to claim.</summary>
    public static bool IsNextBoardWaiting => Guild.State is { boards.Count: > 1 };

    public static GuildQuestBoard? FindQuestBoard(uint level, ulong epoch) => Guild.State?.boards.SingleOrDefault(board => board.level == level && board.epoch == epoch);

    private void ListenToGuild()
    {
        this.Listen<GuildQuestState>(OnGuildQuestState);
        this.Listen<QuestSelectionChanged>(OnQuestSelectionChanged);
        this.Listen<NewGuildQuestBoard>(OnNewGuildQuestBoard);
        this.Listen<QuestBoostsAdded>(OnQuestBoostsAdded);
        this.Listen<QuestContributors>(OnQuestContributors);
        this.Listen<BoardContributors>(message => OnBoardContributors(FindQuestBoard(message.level, message.epoch), message.contributors));
        this.Listen<LeftGroup>(OnGuildLeft);
        // The chat shows news only as long as there is something to get.
        var tasks = GuildTasks.Current;
        tasks.IsQuestUnclaimed = id => FindQuest(id) is { } quest && quest.state != Quest.State.CLAIMED;
        tasks.HasBoard = (level, epoch) => FindQuestBoard(level, epoch) != null;
        tasks.CountClaimableBoosts = (giver, isBig) => Guild.State?.claimable_boosts.Count(boost => boost.sender == giver && IsBig(boost.type) == isBig) ?? 0;
    }

    private static bool IsBig(Boost type) => type is Boost.BIG_SINGLE or Boost.BIG_GUILD;

    private static void OnGuildQuestState(GuildQuestState message)
    {
        My.Quests.RemoveAll(quest => QuestComparer.CategoryOf(quest) == Category.GUILD_QUEST);
        message.boards.Sort((a, b) => (a.epoch, a.level).CompareTo((b.epoch, b.level)));
        Prune(message);
        My.Quests.AddRange(message.boards.SelectMany(board => board.quests));
        Guild.State = message;
        OnChanged.Invoke();
    }

    /// <summary>Marks unfinished quests as expired on all boards but the newest, and removes boards on which nothing can be claimed. Then reads which quests are selected.</summary>
    private static void Prune(GuildQuestState state)
    {
        Guild.Selected.Clear();
        for (var i = state.boards.Count - 2; i >= 0; i--)
        {
            foreach (var quest in state.boards[i].quests)
            {
                if (quest.state is not (Quest.State.CLAIMED or Quest.State.COMPLETE))
                    quest.state = Quest.State.EXPIRED;
                quest.selected = false;
            }
            if (IsOver(state.boards[i]))
                state.boards.RemoveAt(i);
        }
        foreach (var quest in state.boards.LastOrDefault()?.quests.Where(quest => quest.selected) ?? [])
        {
            if (quest.state is Quest.State.CLAIMED or Quest.State.COMPLETE)
                quest.selected = false;
            else
                Guild.Selected.Add(quest.quest_id);
        }
        OnSelectionChanged.Invoke();
    }

    /// <summary>Whether the board's own reward can't be earned any more, and none of its quests has one to claim.</summary>
    private static bool IsOver(GuildQuestBoard board) =>
        board.quests.TrueForAll(quest => quest.state is Quest.State.CLAIMED or Quest.State.EXPIRED) && board.quests.Exists(quest => quest.state == Quest.State.EXPIRED);

    private static void RemoveBoard(GuildQuestBoard board)
    {
        My.Quests.RemoveAll(board.quests.Contains);
        Guild.State!.boards.Remove(board);
    }

    private static void OnNewGuildQuestBoard(NewGuildQuestBoard message)
    {
        if (Guild.State is not { } state)
        {
            WarnWithoutState(nameof(NewGuildQuestBoard));
            return;
        }
        state.boards.Add(message.board);
        My.Quests.AddRange(message.board.quests);
        Prune(state);
        OnChanged.Invoke();
    }

    private static void WarnWithoutState(string message)
    {
        if (Account.Current.IsInGuild)
            Log.Warning($"Got {message} when GuildQuestState == null and GuildInfo != null");
    }

    private static void OnQuestSelectionChanged(QuestSelectionChanged message)
    {
        void Select(uint id, bool isSelected)
        {
            if (FindQuest(id) is not { } quest)
                return;
            quest.selected = isSelected;
            Guild.Selected.Remove(id);
            if (isSelected)
                Guild.Selected.Add(id);
            OnQuestChanged.Invoke(quest);
        }
        message.deselected_quest_id.ForEach(id => Select(id, false));
        message.selected_quest_id.ForEach(id => Select(id, true));
        OnSelectionChanged.Invoke();
    }

    private static void OnGuildQuestComplete(Quest quest, QuestComplete message)
    {
        if (quest.selected)
        {
            quest.selected = false;
            Guild.Selected.Remove(quest.quest_id);
            OnSelectionChanged.Invoke();
        }
        OnBoardContributors(Guild.State?.boards.Find(board => board.quests.Contains(quest)), message.board_top_trophies);
    }

    private static void OnBoardContributors(GuildQuestBoard? board, List<BoardContribution> contributors)
    {
        if (board == null)
            return;
        board.top_trophies.Clear();
        board.top_trophies.AddRange(contributors);
        OnBoardContributorsChanged.Invoke(board);
    }

    private static void OnQuestContributors(QuestContributors message)
    {
        if (FindQuest(message.quest_id) is not { } quest)
            return;
        Guild.Contributors[message.quest_id] = (Now, quest.state, message);
        OnContributors.Invoke(message);
    }

    /// <summary>Returns who has contributed how much to a quest. If that isn't known or too old, returns null and asks the server; <see cref="OnContributors"/> then brings it.</summary>
    public static QuestContributors? GetContributors(Quest quest)
    {
        if (Guild.Contributors.TryGetValue(quest.quest_id, out var known) && (
            quest.state == Quest.State.CLAIMED && known.State == Quest.State.COMPLETE
            || quest.state == known.State && (known.State is Quest.State.CLAIMED or Quest.State.COMPLETE or Quest.State.EXPIRED
                || known.State == Quest.State.IN_PROGRESS && unchecked(Now - known.Frame) < MaxContributorsAge)))
            return known.Answer;
        RequestContributors(quest);
        return null;
    }

    public static void RequestContributors(Quest quest) => RealtimeConnection.Send(new GetQuestContributors { quest_id = quest.quest_id });

    public static void RequestBoardContributors(uint level, ulong epoch) => RealtimeConnection.Send(new GetBoardContributors { epoch = epoch, level = level });

    /// <summary>Asks the server to select one more quest.</summary>
    public static void SelectQuest(Quest quest) => SendSelection([.. Guild.Selected, quest.quest_id]);

    public static void DeselectQuest(Quest quest) => SendSelection(Guild.Selected.Where(id => id != quest.quest_id));

    private static void SendSelection(IEnumerable<uint> quests)
    {
        var message = new SelectQuest();
        message.quest_id.AddRange(quests);
        RealtimeConnection.Send(message);
    }

    /// <summary>Claims the reward of a board whose quests are all claimed.</summary>
    public static void ClaimActiveBoard()
    {
        if (ActiveGuildQuestBoard is not { } board)
            return;
        AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
        RealtimeConnection.Send(new ClaimQuestBoardReward { epoch = board.epoch, level = board.level });
        RemoveBoard(board);
        OnChanged.Invoke();
        OnQuestBoardClaimed.Invoke(board);
        GuildTasks.Current.OnQuestBoardClaimed.Invoke(board.level, board.epoch);
    }

    private static void OnGuildQuestClaimed(Quest quest)
    {
        if (ActiveGuildQuestBoard is { } board && IsOver(board))
            RemoveBoard(board);
        GuildTasks.Current.OnQuestClaimed.Invoke(quest.quest_id);
    }

    private static GuildQuestBoostRow RowOf(Boost type) => StaticData.GuildQuestBoosts.Single(row => row.Type == type);

    /// <summary>Adds the battles for which a boost is active.</summary>
    private static void AddBoost(GuildQuestState state, Boost type, uint battles)
    {
        if (IsBig(type))
            state.active_big_boosts += battles;
        else
            state.active_normal_boosts += battles;
    }

    /// <summary>Claims a boost.</summary>
    /// <param name="boost">The boost that somebody gave; null for the free one of the day.</param>
    public static void ClaimQuestBoost(Boost type, ClaimableQuestBoost? boost, bool wantFree)
    {
        if (Guild.State is not { } state)
            return;
        var request = new ClaimQuestBoost { type = type };
        if (wantFree)
        {
            request.want_free = true;
            state.free_boost_frame = Now + FramesADay;
        }
        RealtimeConnection.Send(request);
        if (type is Boost.NORMAL_SINGLE or Boost.BIG_SINGLE)
            AddBoost(state, type, wantFree ? 1 : RowOf(type).Amount);
        if (!wantFree && state.claimable_boosts.Find(other => other.type == type) is { } taken)
            state.claimable_boosts.Remove(taken);
        OnQuestBoostsChanged.Invoke();
        if (boost == null)
            return;
        OnQuestBoostClaimed.Invoke(boost);
        GuildTasks.Current.OnQuestBoostClaimed.Invoke(boost.sender, IsBig(boost.type));
    }

    public static void BuyQuestBoost(Boost type, Action? onSuccess)
    {
        var row = RowOf(type);
        ZorthResources.Spend(() =>
        {
            RealtimeConnection.Send(new BuyQuestBoost { type = row.Type });
            if (Guild.State is { } state)
                AddBoost(state, type, row.Amount);
            onSuccess?.Invoke();
            OnQuestBoostsChanged.Invoke();
        }, null, new Price(row.BuyCurrency, row.BuyPrice));
    }

    /// <summary>Disables the normal boosts (bit 0), the big ones (bit 1) or both.</summary>
    public static void DisableBoosts(uint flags)
    {
        if (Guild.State is not { } state)
            return;
        state.disabled_boost_flags = flags;
        RealtimeConnection.Send(new SetQuestBoostDisableFlags { disabled_boost_flags = flags });
        OnQuestBoostsChanged.Invoke();
    }

    private static void OnQuestBoostsAdded(QuestBoostsAdded message)
    {
        if (Guild.State is not { } state)
        {
            WarnWithoutState(nameof(QuestBoostsAdded));
            return;
        }
        state.claimable_boosts.AddRange(message.claimable_boost);
        if (message.free_boost_frameSpecified)
            state.free_boost_frame = message.free_boost_frame;
        OnQuestBoostsChanged.Invoke();
    }

    private static void OnGuildLeft(LeftGroup message)
    {
        if (GroupAddress.FromRepr(message.Group).Type != Data.Group.Type.Guild || Guild.State == null)
            return;
        My.Quests.RemoveAll(quest => QuestComparer.CategoryOf(quest) == Category.GUILD_QUEST);
        Guild.Selected.Clear();
        Guild.State = null;
        OnSelectionChanged.Invoke();
        OnChanged.Invoke();
    }
}
