using Zorth.Proto;

namespace Zorth.Client.Accounts;

/// <summary>Invitations to custom battles, from whoever hears them to whoever shows them. The doors "lobby-accept" and "lobby-reject" answer one by its id.</summary>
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

    public static ZorthEvent<ulong> OnRemoved => My.Removed;

    /// <summary>Who is in the battle that the player hosts; null if there is none. The doors "lobby-invite" and "lobby-remove" take a captain's id.</summary>
    public static IReadOnlySet<uint>? OwnGuests => My.OwnGuests;

    /// <summary>There is no place left in that battle.</summary>
    public static bool IsFull => My.IsFull;

    public static ZorthEvent OnGuestsChanged => My.GuestsChanged;

    /// <summary>The harbour ends, and with it everybody who shows guests.</summary>
    public static void Forget() => (My.OwnGuests, My.IsFull) = (null, false);

    public static void SetGuests(IReadOnlySet<uint>? guests, bool isFull)
    {
        (My.OwnGuests, My.IsFull) = (guests, isFull);
        My.GuestsChanged.Invoke();
    }
}
