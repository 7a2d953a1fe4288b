using Zorth.Proto;

namespace Zorth.Client.Accounts;

/// <summary>Passes on invitations to custom battles from the lobby's controller to other screens. The doors "lobby-accept" and "lobby-reject" answer one by its id.</summary>
public static class LobbyInvites
{
    private sealed class State
    {
        public readonly ZorthEvent<LobbyInvite> Received = new();
        public readonly ZorthEvent<ulong> Removed = new();
        public readonly ZorthEvent GuestsChanged = new();
        public IReadOnlySet<uint>? OwnGuests;
        public bool IsFull;
    }

    private static State My => Account.Current.Get<State>();

    public static ZorthEvent<LobbyInvite> OnReceived => My.Received;

    /// <summary>Raised with the invitation's id.</summary>
    public static ZorthEvent<ulong> OnRemoved => My.Removed;

    /// <summary>The ids of the players in the custom battle that the local player hosts; null if there is none. The doors "lobby-invite" and "lobby-remove" take such an id.</summary>
    public static IReadOnlySet<uint>? OwnGuests => My.OwnGuests;

    /// <summary>Whether there is no place left in the battle that the local player hosts.</summary>
    public static bool IsFull => My.IsFull;

    public static ZorthEvent OnGuestsChanged => My.GuestsChanged;

    /// <summary>Called when the player leaves the harbour. Raises no event, since the screens that show guests are gone, too.</summary>
    public static void ClearGuests() => (My.OwnGuests, My.IsFull) = (null, false);

    public static void SetGuests(IReadOnlySet<uint>? guests, bool isFull)
    {
        (My.OwnGuests, My.IsFull) = (guests, isFull);
        My.GuestsChanged.Invoke();
    }
}
