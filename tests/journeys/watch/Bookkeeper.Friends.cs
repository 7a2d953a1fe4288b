/*
 * Holds what the player is shown of other captains against the account's own list, in both
 * directions, and folds that list into one number.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Friendships;
using Zorth.Practice;
using Account = Zorth.Practice.Account;

namespace Zorth.Journeys;

// Whom the player knows.
public sealed partial class Bookkeeper
{
    private static long DigestFriends(Account account)
    {
        var sum = 0L;
        // No friendship counts as -1, and doubling leaves room for the block: a stranger gives -2
        // or, blocked, -1, while status 0 gives 0 or 1. So no two cases share a number.
        foreach (var (id, who) in account.Get<FriendState>().People)
            sum = Mix(Mix(sum, id), ((int?)who.Friendship ?? -1) * 2 + (who.IsBlocked ? 1 : 0));
        return sum;
    }

    /// <summary>
    /// Returns the first difference as a sentence, or null if there is none.
    /// </summary>
    private static string? FindFriend(Account account)
    {
        var (people, shown) = (account.Get<FriendState>().People, SocialController.Instance!);
        foreach (var (id, who) in people)
        {
            if (shown.GetFriend(id)?.status != who.Friendship)
                return $"the player sees captain {id} as {shown.GetFriend(id)?.status.ToString() ?? "a stranger"}, in truth it is {who.Friendship?.ToString() ?? "a stranger"}";
            if (KnownPlayers.IsBlocked(id) != who.IsBlocked)
                return $"captain {id} is{(who.IsBlocked ? "" : "n't")} blocked, and the player sees something else";
        }
        // The other direction: whom the client lists and the account doesn't know. FirstOrDefault
        // gives 0 when there is nobody, which the test for more than 0 sorts out.
        return shown.Friends.Keys.FirstOrDefault(id => !people.ContainsKey(id)) is var stranger and > 0
            ? $"the player sees captain {stranger} as {shown.GetFriend(stranger)!.status}, who is a stranger" : null;
    }
}
