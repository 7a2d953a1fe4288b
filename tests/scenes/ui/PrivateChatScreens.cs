/*
 * Fills the private chat page from server messages and follows a few talks through it. Friends,
 * guild, online states and one stored conversation make up the list of people. Then talks are
 * opened, read, blocked, unblocked and removed. The player's id and the controllers must be set
 * before the first Tell, because talks are addressed by both players' ids. The unread count runs
 * through the scene: 3 at first, 4 after a stranger writes, 1 once Hollis has been read. At the
 * end two refusals to sail together are shown, which need no open talk.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Talks with single captains: who there is to talk to, what waits, and one talk.</summary>
public sealed class PrivateChatScreens : GameScene
{
    private const uint Me = 1001;
    /// <summary>
    /// Ends with a slash to put child paths behind it; Page[..^1] drops the slash to name the page
    /// itself.
    /// </summary>
    private const string Page = "Chats/Sheet/Content/Pages/Private/";

    /// <summary>
    /// The badge comes from a whole division, so level 34 gives 6 and level 17 gives 3. The country
    /// holds two letters, the first in the low byte and the second eight bits above it.
    /// </summary>
    private static MemberInfo Card(uint id, string name, uint level, char a, char b) =>
        new() { id = id, name = name, captain_level = level, badge = level / 5, country = a | (uint)b << 8, guild_id = 3, guild_name = "Tideborn", guild_tag = "TIDE" };

    /// <summary>
    /// Shared by all steps and not changed by them. A block is told in a message of its own, so
    /// these cards stay as they were before it.
    /// </summary>
    private static readonly MemberInfo s_brisk = Card(2001, "Brisk", 21, 'N', 'O'), s_hollis = Card(2002, "Hollis", 31, 'F', 'I'), s_tally = Card(2003, "Old Tally", 34, 'N', 'L'),
        s_aino = Card(2004, "Aino", 18, 'F', 'I'), s_munk = Card(2005, "Munk", 22, 'D', 'K');

    /// <summary>
    /// The address of the talk between the player and one captain, by which messages, downloads and
    /// conversations find the same talk.
    /// </summary>
    private static ulong Talk(MemberInfo with) => GroupAddress.MakePrivate(Me, with.id).Repr;

    private static long Now => GameTime.UtcNow.ToUnixTimeSeconds();

    /// <summary>
    /// Tells one message in a talk. The time follows the sequence, ten seconds apart: number 1 is
    /// 190 seconds old and number 13 is 70. Numbers up to 20 don't reach into the future. The group
    /// is the talk in both directions; only the sender tells whose words they are.
    /// </summary>
    private void Say(MemberInfo with, uint sequence, bool own, string text, bool historical = false) => Tell(new GroupMessage
    {
        Group = Talk(with),
        sender = new GroupAddress(Data.Group.Type.Client, own ? Me : with.id).Repr,
        sender_name = own ? "Marlow" : with.name,
        sequence = sequence,
        timestamp_utc = Now - 200 + sequence * 10,
        historical = historical,
        chat = new GroupMessage.ChatParams { text = text },
    });

    protected override void Play()
    {
        Connect();
        Listen<SocialController>();
        Listen<GroupController>();
        Listen<FleetController>();
        PlayedMap.CurrentMap = new LoadMap { self_client_id = Me };
        (Captain.Level, PlayerName.Name) = (17, "Marlow");
        Add("Chats");
        Then("people", () =>
        {
            var friends = new Friends();
            // Given in another order than the list is expected to show, so the check on the order
            // can't pass by chance.
            foreach (var card in new[] { s_munk, s_hollis, s_brisk })
                friends.friends.Add(new Friend { status = FriendStatus.Status.MUTUAL, info = card });
            Tell(friends);
            var guild = new GroupAddress(Data.Group.Type.Guild, 3).Repr;
            Tell(new GroupMembership
            {
                info = new GroupInfo
                {
                    Group = guild,
                    properties = new Data.Group.Properties { name = "Wanderers of Moonbay" },
                    members = { Card(Me, "Marlow", 17, 'D', 'E'), s_aino, s_tally }
                }
            });
            var arena = StaticData.Maps.First(map => map.Type == MapType.Type.ARENA).ID;
            // Both friends are online, but only Hollis is on a map, an arena. Munk and Aino are in
            // none of these messages and so count as away.
            Tell(new OnlineStatus { context = OnlineStatusContext.Context.FRIENDS, online = { new OnlineEntry { user_id = s_brisk.id }, new OnlineEntry { user_id = s_hollis.id, map_id = arena } } });
            Tell(new OnlineStatus { context = OnlineStatusContext.Context.GUILD, online = { new OnlineEntry { user_id = s_tally.id, fleet_mate = 77 } } });
            Tell(new Conversations
            {
                conversations = { new Conversation
            {
                // Twelve messages and nine seen leave the three that the next check counts. The
                // last one is 90000 seconds old, which is 25 hours.
                group_id = Talk(s_hollis), member_info = s_hollis, latest_sequence = 12, sequence_seen = 9, latest_timestamp_utc = (ulong)Now - 90000 } }
            });
        });
        ThenSee("three lines wait", () => ChatController.Instance!.UnreadCount == 3);
        Then("the guild's page", () => ChatUI.Instance!.SelectTab(Find<DialogTab>("Chats/Sheet/Content/Pages/Guild")), 0.6f);
        ThenSee("its long name", () => Find<Label>("Chats/Sheet/Content/Pages/Guild/Guild/Head/Title").Text == "Wanderers of Moonbay");
        Then("open the list", () => ChatUI.Instance!.SelectTab(Find<DialogTab>(Page[..^1])), 0.6f);
        // Hollis leads as the only one with a conversation. Brisk and Old Tally, who are online,
        // come before Aino and Munk, who aren't.
        ThenSee("who was there lately comes first", () => Find<PrivateChats>(Page[..^1]).People.Select(key => key.MemberInfo.name).SequenceEqual(["Hollis", "Brisk", "Old Tally", "Aino", "Munk"]));
        Then("a word of somebody new", () =>
        {
            var stranger = Card(2009, "Sorrel", 27, 'I', 'E');
            // The conversation already says that its latest message is number 1, and then that
            // message arrives too. It is the same one, so the count goes from 3 to 4 and not to 5.
            Tell(new NewConversation { conversation = new Conversation { group_id = Talk(stranger), member_info = stranger, latest_sequence = 1, latest_timestamp_utc = (ulong)Now } });
            Say(stranger, 1, false, "Well fought. I learned something.");
        });
        ThenSee("it is counted once", () => ChatController.Instance!.UnreadCount == 4);
        Then("Hollis", () => Find<PrivateChats>(Page[..^1]).OpenConversation(s_hollis));
        Then("what was said", () =>
        {
            string[] lines = ["Three wins and we are through to gold.", "Give me a minute to reload.", "I take the Walrus, you shoot?"];
            // Twelve old messages, as many as the conversation announced. The player's are those
            // where i % 3 is 1, sequences 2, 5, 8 and 11, so the second line is always theirs.
            for (var i = 0u; i < 12; i++)
                Say(s_hollis, i + 1, i % 3 == 1, lines[i % 3], true);
            // Ends the download of old messages; number 13 then comes as a new one, not marked as
            // historical.
            Tell(new MessageDownloadComplete { group_id = Talk(s_hollis) });
            Say(s_hollis, 13, true, "Aye.");
        });
        // Opening the talk took Hollis's three off the four. What is left is the stranger's word,
        // which nobody has opened.
        ThenSee("it is read", () => ChatController.Instance!.UnreadCount == 1);
        Then("Hollis sails with the player", () =>
        {
            Tell(new FleetStateChange { peer = s_hollis.id, peer_info = s_hollis, @event = FleetStateChange.Event.FLEET_CREATED });
            var ship = BaseItemRow.GetRow<ShipRow>("SHIP_SPEEDER")!;
            var loadout = new LoadoutState { user_id = s_hollis.id, ship_item = ship.ID, ship_level = 9 };
            // Every slot but 2 and 7 gets the first item it accepts. These two stay out of the
            // message and must show up as the two places named Free.
            foreach (var slot in ShipSlotsRow.GetSlotsForShip(ship.IDText).Where(slot => slot.Index is not (2 or 7)))
                loadout.fitted_items.Add(new LoadoutState.Slot { index = slot.Index, item = (int)StaticData.Items.First(slot.Accepts).ID });
            Tell(loadout);
        }, 0.5f);
        // A talk's object is named after the other player's id, here 2002.
        ThenSee("the ship with two empty slots", () =>
            Find(Page + "Talks/Talk 2002").GetInChildren<FleetLoadout>()!.Object.Find("Details/Slots")!.Children.Count(place => place is { Active: true, Name: "Free" }) == 2);
        Then("blocked", () => Tell(new UpdateFriends { added = { new Friend { status = FriendStatus.Status.BLOCKED_BY_US, info = s_hollis } } }));
        ThenSee("nothing can be written", () => !Find(Page + "Talks/Talk 2002/Write").Active);
        Then("go and come back with an old card", () =>
        {
            Find<PrivateChats>(Page[..^1]).ClosePrivateChat();
            // The card given here dates from before the block and says nothing of it, so the talk
            // has to ask for the present state and not rely on the card.
            Find<PrivateChats>(Page[..^1]).OpenConversation(s_hollis);
        });
        ThenSee("it is as it was", () => !Find(Page + "Talks/Talk 2002/Write").Active);
        Then("Munk, by whom nothing was said yet", () => Find<PrivateChats>(Page[..^1]).OpenConversation(s_munk));
        // A talk without any message can be written in at once, and its text field already has the
        // typing.
        ThenSee("what is typed goes there", () => Find<InputField>(Page + "Talks/Talk 2005/Write/Text").IsTyping);
        Then("is blocked", () => Tell(new UpdateFriends { added = { new Friend { status = FriendStatus.Status.BLOCKED_BY_US, info = s_munk } } }));
        ThenSee("the talk stays and says so", () => Find(Page + "Talks/Talk 2005/Blocked").ActiveInScene);
        Then("is forgiven", () =>
        {
            // The download is ended first, so that the wait seen in the next check can only have
            // begun with the unblocking.
            Tell(new MessageDownloadComplete { group_id = GroupAddress.MakePrivate(PlayedMap.PlayerID, s_munk.id).Repr });
            Tell(new UpdateFriends { removed = { new Friend { status = FriendStatus.Status.BLOCKED_BY_US, info = s_munk } } });
        });
        ThenSee("what Munk said is asked for", () => ChatMessageLoader.Instance!.WaitingForMessages(GroupAddress.MakePrivate(PlayedMap.PlayerID, s_munk.id)));
        ThenSee("and can be written to", () => Find(Page + "Talks/Talk 2005/Write").ActiveInScene);
        Then("back to Hollis", () => Find<PrivateChats>(Page[..^1]).OpenConversation(s_hollis));
        ThenTap(Page + "Talks/Talk 2002/Head/Remove", 0.5f);
        ThenTap("ConfirmationDialog/Foot/Ok", 0.5f);
        // Looked for by id in the list of people: with the talk removed, a blocked captain has no
        // line left there.
        ThenSee("the talk is gone", () => !Find<PrivateChats>(Page[..^1]).People.Any(key => key.MemberInfo.id == s_hollis.id));
        var champion = Card(2010, "Marrow", 60, 'S', 'E');
        // The rating of 2600 lies above the clamp of 2500, so the dialog shows "2500" with a plus
        // and not the true number.
        Then("ask a champion to sail along", () => Tell(new FleetStateChange
        {
            peer = champion.id,
            peer_info = champion,
            @event = FleetStateChange.Event.RATING_CHECK,
            cur_rating = 2600,
            max_rating_difference = 1500,
            rating_clamp = 2500
        }), 0.4f);
        ThenSee("who is too far ahead", () => Dialogs.Find("CannotFleetUpDialog/Friend/Name")!.Require<Label>().Text == "Marrow"
            && Dialogs.Find("CannotFleetUpDialog/Friend/Infamy")!.Require<Label>().Text == "2500<color=white>+</color>");
        ThenEscape();
        // This time the message carries only the peer's id, without a card or ratings.
        Then("and one of another league", () => Tell(new FleetStateChange { peer = champion.id, @event = FleetStateChange.Event.LEAGUE_CHECK }), 0.4f);
        ThenEscape();
    }
}
