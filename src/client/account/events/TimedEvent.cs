using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Client.Accounts;

/// <summary>An event of limited duration, as the server announced it. Only the server changes its state.</summary>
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

    /// <summary>Whether it is one of the permanent battles, casual or free-for-all, and not a special event.</summary>
    public bool IsRegular => IsCasual || IsFFA;

    /// <summary>The player level needed to take part; null for none.</summary>
    public int? UnlockLevel => ClientData.min_levelSpecified ? (int)ClientData.min_level : StaticData.GetUnlockLevel(CaptainRow.ClientUnlock.EVENTS);

    public bool IsUnlocked => UnlockLevel is not { } level || Captain.Level >= level;

    /// <summary>Whether it has no quests, keys or tickets, so that it needs no page of its own.</summary>
    public bool IsBattleOnly => ClientData is { progression_data: null, spending_data: null };

    /// <summary>The server frame at which the next free ticket comes; null if it isn't known.</summary>
    public uint? TicketTimerFrame { get; set; }

    /// <summary>The number of spent keys that count towards the big reward.</summary>
    public uint BigKeyRewardProgress { get; set; }

    public bool UseTopRewardsDialog { get; }

    public List<EventTopReward> TopRewards { get; }
}
