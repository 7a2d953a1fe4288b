using Zorth.Client.Net;
using Zorth.Proto;

namespace Zorth.Client.Meta.Queues;

/// <summary>Joins and leaves the queue for a battle.</summary>
public sealed class MatchmakingController : SingletonPersistentBehaviour<MatchmakingController>
{
    /// <summary>Raised when the server has removed the player from the queue or refused them. If the player has too few fitted ships: how many are needed, and how many there are.</summary>
    public static readonly ZorthEvent<uint?, uint?> OnCanceled = new();

    protected override void OnCreate()
    {
        if (!AwakeBase())
            return;
        this.Listen<MatchmakingCanceled>(OnMatchmakingCanceled);
    }

    /// <param name="eventId">Null for ranked battles.</param>
    /// <param name="bots">The id of the opponents that a tutorial uses, if any.</param>
    public static void Join(uint? eventId, string? bots)
    {
        var join = new JoinMatchmaking();
        if (eventId is { } id)
            join.event_id = id;
        if (bots != null)
            join.bot_config_id = bots;
        RealtimeConnection.Send(join);
    }

    /// <summary>Asks the server to leave the queue; <see cref="OnCanceled"/> is raised when that is done.</summary>
    public static void Cancel() => RealtimeConnection.Send<CancelMatchmaking>(null);

    private static void OnMatchmakingCanceled(MatchmakingCanceled msg) =>
        OnCanceled.Invoke(msg.minimum_ships_fittedSpecified ? msg.minimum_ships_fitted : null, msg.ships_fittedSpecified ? msg.ships_fitted : null);
}
