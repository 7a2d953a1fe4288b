using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>One live event, shared by all screens that show it. Only the server moves it from state to state.</summary>
public sealed class TimedEvent
{
    public TimedEvent(AddEvent message)
    {
        EventID = message.event_id;
        State = message.state;
        StateEndFrame = message.state_end_frame;
        ClientData = message.client_data ?? throw new ArgumentException("An event needs its client data");
        UseTopRewardsDialog = ClientData.use_top_rewards_dialog;
        TopRewards = ClientData.rewards.Count > 0
            ? [.. ClientData.rewards.Select(r => new EventTopReward(r.reward, r.is_new))]
            : [.. ClientData.top_rewards.Select(r => new EventTopReward(r, false))];
    }

    public uint EventID { get; }

    public EventState.State State { get; set; }

    /// <summary>The server frame at which the current state ends.</summary>
    public uint StateEndFrame { get; set; }

    public EventClientData ClientData { get; }

    private Data.MatchType.Type? MatchType => ClientData.game_mode_data is { } mode ? mode.arena_rules.MatchType() : null;

    public bool IsCasual => MatchType == Data.MatchType.Type.CASUAL;

    public bool IsFFA => MatchType == Data.MatchType.Type.FFA;

    /// <summary>One of the battles that there always are; all others are special.</summary>
    public bool IsRegular => IsCasual || IsFFA;

    /// <summary>The captain's level from which on one may take part; null for everybody.</summary>
    public int? UnlockLevel => ClientData.min_levelSpecified ? (int)ClientData.min_level : StaticData.GetUnlockLevel(CaptainRow.ClientUnlock.EVENTS);

    public bool IsUnlocked => UnlockLevel is not { } level || Captain.Level >= level;

    /// <summary>There are no quests, keys or tickets: its page has no more to tell than its card.</summary>
    public bool IsBattleOnly => ClientData is { progression_data: null, spending_data: null };

    /// <summary>When the next free ticket comes; null until the server has told.</summary>
    public uint? TicketTimerFrame { get; set; }

    /// <summary>Keys counted towards the big reward.</summary>
    public uint BigKeyRewardProgress { get; set; }

    public bool UseTopRewardsDialog { get; }

    public List<EventTopReward> TopRewards { get; }
}
