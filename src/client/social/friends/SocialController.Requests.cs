/*
 * Turns each call from a screen into one message to the server and returns at once, leaving the
 * local lists as they are. The effects come back later as messages that other methods of the class
 * handle: UpdateFriends for friends and blocks, PlayerProfile2 or PlayerProfileGetFailed for a
 * profile.
 */
using Zorth.Client.Net;
using Zorth.Proto;

namespace Zorth.Client.Social.Friendships;

// The requests about other players that screens send.
public sealed partial class SocialController
{
    /// <summary>
    /// The queue of Request and RequestNext sends through here too. A direct call isn't queued or
    /// checked for repetition; FindOrRequest does both and looks among the known players first.
    /// </summary>
    public static void RequestProfile(uint user) => RealtimeConnection.Send(new GetPlayerProfile2 { user_id = user });

    public static void FindByTag(string tag) => RealtimeConnection.Send(new PlayerTagSearch { tag = tag });

    /// <summary>Sends a friend request, or accepts the other player's.</summary>
    public static void AddFriend(uint user) => RealtimeConnection.Send(new AddFriend { user_id = user });

    /// <summary>Ends a friendship, or declines or withdraws a friend request.</summary>
    public static void RemoveFriend(uint user) => RealtimeConnection.Send(new RemoveFriend { user_id = user });

    public static void Block(uint user) => RealtimeConnection.Send(new BlockFriend { user_id = user });

    public static void Unblock(uint user) => RealtimeConnection.Send(new UnblockFriend { user_id = user });

    public static void RequestBlockList(uint page) => RealtimeConnection.Send(new GetBlockList { page = page });

    public static void Report(ReportUser report) => RealtimeConnection.Send(report);

    // For moderators; the server refuses anybody else.

    public static void RequestGameBans(uint user) => RealtimeConnection.Send(new GetGameBans { user_id = user });

    public static void BanFromChat(ulong rooms, ChatBan ban) => RealtimeConnection.Send(new AddChatBan { channel_address = rooms, ban = ban });

    /// <summary>
    /// The message takes a whole ChatBan, but only the player's id is filled in.
    /// </summary>
    public static void LiftChatBan(ulong rooms, uint user) => RealtimeConnection.Send(new RemoveChatBan { channel_address = rooms, ban = new ChatBan { user_id = user } });

    public static void BanFromGame(GameBan ban) => RealtimeConnection.Send(new AddGameBan { ban = ban });

    public static void LiftGameBan(uint user) => RealtimeConnection.Send(new RemoveGameBan { ban = new GameBan { user_id = user } });
}
