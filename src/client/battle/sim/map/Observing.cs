using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Proto;

namespace Zorth.Client.Battle.Sim;

/// <summary>The player's requests to watch battles of others. They are used when the next map is loaded.</summary>
public sealed class Observing
{
    public static Observing Current => Account.Current.Get<Observing>();

    /// <summary>The last request to watch matches. When a match ends, it is used to find the next one.</summary>
    public ObserveMatch? ObserveMatch { get; set; }

    public uint? ObservePlayerID { get; set; }
    public string? ObservePlayerName { get; set; }
    public string? ObservePlayerTag { get; set; }

    /// <summary>Asks the server for a match to watch. If the request names a player, the camera will follow that one.</summary>
    public void Watch(ObserveMatch request)
    {
        ObserveMatch = request;
        if (request.@params is { user_idSpecified: true } search)
            ObservePlayerID = search.user_id;
        RealtimeConnection.Send(request);
    }

    /// <summary>Asks the server to play the recording of a battle.</summary>
    public static void WatchReplay(string battleTag) => RealtimeConnection.Send(new WatchReplay { battle_tag = battleTag });
}
