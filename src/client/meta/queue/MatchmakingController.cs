using Zorth.Client.Net;
using Zorth.Proto;

namespace Zorth.Client.Meta.Queues;

/// <summary>The player's place in the queue for a battle.</summary>
public sealed class MatchmakingController : SingletonPersistentBehaviour<MatchmakingController>
{
    /// <summary>The server has let the player go, or never took them: ships that would be needed, and ships that are fitted out.</summary>
    public static readonly ZorthEvent<uint?, uint?> OnCanceled = new();

    protected override void OnCreate()
    {
        if (!AwakeBase())
            return;
        this.Listen<MatchmakingCanceled>(OnMatchmakingCanceled);
    }

    /// <param name="eventId">Null for ranked battles.</param>
    /// <param name="bots">The opponents that a tutorial chose.</param>
    public static void Join(uint? eventId, string? bots)
    {
        var join = new JoinMatchmaking();
        if (eventId is { } id)
            join.event_id = id;
        if (bots != null)
            join.bot_config_id = bots;
        RealtimeConnection.Send(join);
    }

    /// <summary>Asks to be let go; <see cref="OnCanceled"/> tells when.</summary>
    public static void Cancel() => RealtimeConnection.Send<CancelMatchmaking>(null);

    private static void OnMatchmakingCanceled(MatchmakingCanceled msg) =>
        OnCanceled.Invoke(msg.minimum_ships_fittedSpecified ? msg.minimum_ships_fitted : null, msg.ships_fittedSpecified ? msg.ships_fitted : null);
}
