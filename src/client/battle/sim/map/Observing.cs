using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Proto;

namespace Zorth.Client.Battle.Sim;

/// <summary>Whom the player asked to watch; the next map takes it.</summary>
public sealed class Observing
{
    public static Observing Current => Account.Current.Get<Observing>();

    /// <summary>The last request to watch others' matches: when one ends, it finds the next.</summary>
    public ObserveMatch? ObserveMatch { get; set; }

    public uint? ObservePlayerID { get; set; }
    public string? ObservePlayerName { get; set; }
    public string? ObservePlayerTag { get; set; }

    /// <summary>Asks for a match to watch; a player named in the request will be the one who is followed.</summary>
    public void Watch(ObserveMatch request)
    {
        ObserveMatch = request;
        if (request.@params is { user_idSpecified: true } search)
            ObservePlayerID = search.user_id;
        RealtimeConnection.Send(request);
    }

    /// <summary>Plays back a battle that somebody shared.</summary>
    public static void WatchReplay(string battleTag) => RealtimeConnection.Send(new WatchReplay { battle_tag = battleTag });
}
