/*
 * Plays a captain's inbox and guild chat from first letter to last, feeding the client made-up
 * messages and checking what the chat window then shows. Play first sets up the captain, resources
 * and guild tasks, then lays out steps in which the inbox fills to six cards and shrinks to three.
 * The guild's tab follows, and after it the counts of unread news. Chat messages go through Post,
 * which numbers them from one shared counter, while requests, friends and presents are told
 * directly. The steps build on each other: each expected card count rests on what the steps before
 * it added or took away.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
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
using Group = Zorth.Data.Group;

namespace Zorth.Scenes;

/// <summary>The post and the guild's chat with every kind of card: requests, invitations, presents, calls, battles and news.</summary>
public sealed class Letters : GameScene
{
    private const uint Me = 1001;
    /// <summary>
    /// The player's inbox is a Client group that carries the same number as self_client_id in Play,
    /// so letters posted to s_own are addressed to the captain who is playing.
    /// </summary>
    private static readonly ulong s_guild = new GroupAddress(Group.Type.Guild, 3).Repr, s_own = new GroupAddress(Group.Type.Client, Me).Repr;
    /// <summary>
    /// Shared by all channels, so a number isn't used twice and later posts are dated later.
    /// </summary>
    private uint m_sequence;

    /// <summary>
    /// Read from the bubble on the guild's tab, so the checks cover what the player sees and not
    /// just the controller's own count.
    /// </summary>
    private int GuildNews => Find<CountBubble>("Chats/Sheet/Content/Rail/Guild/Count").Count;

    /// <summary>
    /// Taken from the controller and not from a bubble. Instance must exist, so this can only be
    /// read once the chats have been added.
    /// </summary>
    private static int PostNews => ChatController.Instance!.UnreadInboxCount;

    /// <summary>Told again with each day, level and battle.</summary>
    private static StandingGroupRequests OldInvitation => new()
    {
        received_invites = { new StandingGroupRequests.Request { Group = s_guild, properties = new Group.Properties { name = "Northern Lights" }, timestamp_utc = Now - 500 } },
    };

    /// <summary>
    /// Looked up afresh at each use, and only valid while the invitation's card is on show: once
    /// the guild takes it back, the lookup finds nothing and the null would throw.
    /// </summary>
    private SceneObject Invitation => Find("Chats/Sheet/Content").GetInChildren<GuildInvitationMessage>()!.Object.Find("Card/Buttons")!;

    /// <summary>
    /// Whole seconds of the game's clock, read anew at each call, so two messages made in different
    /// steps can differ even with the same offset.
    /// </summary>
    private static long Now => GameTime.UtcNow.ToUnixTimeSeconds();

    /// <summary>
    /// The shift binds tighter than the bitwise or, so the first letter lands in the low byte and
    /// the second above it: 78 + 79 * 256 = 20302. The badge follows from the id, as 2001 % 6 = 3.
    /// </summary>
    private static MemberInfo Card(uint id, string name) => new() { id = id, name = name, captain_level = 21, badge = id % 6, country = 'N' | 'O' << 8 };

    /// <summary>
    /// Builds a message with an old date, marked historical, so by default it is no news. Sequence
    /// 1 is dated 599 seconds ago and sequence 2 one second later, which keeps the order of
    /// posting. A sender of 0 leaves the address empty, and then only the name says who wrote.
    /// </summary>
    private void Post(ulong channel, uint from, string name, Action<GroupMessage> fill)
    {
        var message = new GroupMessage
        {
            Group = channel,
            sender = from == 0 ? 0 : new GroupAddress(Group.Type.Client, from).Repr,
            sender_name = name,
            sequence = ++m_sequence,
            timestamp_utc = Now - 600 + m_sequence,
            historical = true,
        };
        // Runs after the defaults are set, so a caller can both add the content and overrule the
        // date or the historical mark, as the steps about news do.
        fill(message);
        Tell(message);
    }

    protected override void Play()
    {
        // The controllers listen before the first message is told, and the player's id is set
        // before the chats are added.
        Connect();
        Listen<SocialController>();
        Listen<GroupController>();
        Listen<FleetController>();
        PlayedMap.CurrentMap = new LoadMap { self_client_id = Me };
        (Captain.Level, PlayerName.Name) = (17, "Marlow");
        // Enum.GetValues lists a value once for each name it has, so Distinct keeps aliases from
        // being set twice. The even 100 makes the later sum easy to check.
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 100);
        // These answers are fixed for the whole scene: a quest counts as unclaimed even after its
        // reward is taken. The count of news must therefore fall because of the claim event, not
        // because this answer changes.
        GuildTasks.Current.IsQuestUnclaimed = _ => true;
        GuildTasks.Current.CountClaimableBoosts = (_, _) => 1;
        Add("Chats");
        Then("letters", () =>
        {
            Tell(new StandingGroupRequests
            {
                received_invites = { new StandingGroupRequests.Request { Group = s_guild,
                properties = new Group.Properties { name = "Northern Lights" }, timestamp_utc = Now - 50 } }
            });
            // RECEIVED marks a request that waits for the player's answer. The later UpdateFriends
            // names the same id, 2001, as MUTUAL.
            Tell(new Friends { friends = { new Friend { status = FriendStatus.Status.RECEIVED, info = Card(2001, "Wren"), timestamp_utc = Now - 60 } } });
            // Raised on the event itself and not told as a message.
            LobbyInvites.OnReceived.Invoke(new LobbyInvite { lobby_id = 7, sender = Card(2002, "Hollis"), timestamp = Now - 70 });
            // The letter comes before its presents, and another names a thing that nobody knows.
            Post(s_own, 0, "MT_HARBOUR_MASTER", message => message.donation = new GroupMessage.DonationParams { text = "Thank you for your patience in the storm.", donation_id = 5 });
            // Both presents name message_id 5, which is the letter's donation_id, so they belong
            // to one card and add nothing to the count of cards.
            var gifts = new InboxDonations();
            gifts.donations.Add(new InboxDonation { id = 2, message_id = 5, bundle_id = 10_000_000 + BaseItemRow.GetRow<ItemRow>("PLATES_R1_E1")!.ID });
            gifts.donations.Add(new InboxDonation { id = 1, message_id = 5, resource = new Resource { type = ResourceType.Type.HC, amount = 50 } });
            Tell(gifts);
            Post(s_own, 0, "MT_HARBOUR_MASTER", message => message.survey = new GroupMessage.SurveyParams { text = "How do you like the new harbour?", survey_id = 4 });
            // Told again, it takes the place of the first.
            for (var time = 0; time < 2; time++)
                Post(ChatController.SharedInbox.Repr, 0, "MT_HARBOUR_RADIO", message =>
                    message.chat = new GroupMessage.ChatParams { text = "Glass Reef opens on Friday. Bring a lamp!", sender_prefix = SenderPrefix.Prefix.DEV });
        });
        Then("the post", () => Doors.Open("post"), 0.6f);
        // Guild invitation, friend request, lobby invitation, letter with presents, survey and one
        // radio message make six. The radio message was posted twice and would make seven if it
        // didn't replace itself.
        ThenSee("all lie there", () => Find<ChatWindow>("Chats/Sheet/Content/Pages/Inbox").MessageCount == 6);
        Then("the captain learns German", () => Localization.Instance.SetLocale("de", false), 0.1f);
        // The sender was posted as the key MT_HARBOUR_MASTER, so the German name proves that an
        // open card looks its text up again when the language changes, without being reopened.
        ThenSee("and the harbour speaks it at once", () => Find("Chats/Sheet/Content").GetInChildren<SurveyMessage>()!.GetAllInChildren<Label>().Exists(label => label.Text == "Hafenmeister"));
        Then("back to English", () => Localization.Instance.SetLocale("en", false), 0.1f);
        ThenSee("the present is named", () => Find("Chats/Sheet/Content").GetInChildren<ItemLabel>()!.GetAllInChildren<Label>().Exists(label => label.Text == "Steel Plates"));
        Then("take the present", () => Tap(Find("Chats/Sheet/Content").GetInChildren<DonationMessage>()!.Object.Find("Claim")!));
        // 100 at the start and 50 from the present make 150, and the claimed letter leaves five of
        // the six cards.
        ThenSee("it is counted", () => ZorthResources.Get(ResourceType.Type.HC) == 150 && Find<ChatWindow>("Chats/Sheet/Content/Pages/Inbox").MessageCount == 5);
        Then("accept a friend", () => Tap(Find("Chats/Sheet/Content").GetInChildren<FriendRequestMessage>()!.Object.Find("Card/Buttons/Yes")!));
        // The tap only answers the request. This message stands for the server's reply, and the
        // card is checked after both.
        Then("they are friends", () => Tell(new UpdateFriends { added = { new Friend { status = FriendStatus.Status.MUTUAL, info = Card(2001, "Wren") } } }));
        ThenSee("the request is gone", () => Find<ChatWindow>("Chats/Sheet/Content/Pages/Inbox").MessageCount == 4);
        Then("join the guild that asks", () => Tap(Invitation.Find("Yes")!));
        // The server's refusal, good for two hours (7200 seconds). The invitation must outlive it,
        // with its buttons back, or the player couldn't try again later.
        Then("which is too soon", () => Tell(new GuildJoinThrottled { title_loc = "", body_loc = "", next_loc = "", next_available = Now + 7200 }), 0.4f);
        ThenSee("it can be tried again", () => DialogManager.Instance!.TopMostDialog is GuildJoinThrottledDialog && Invitation.Active);
        Then("later", () => DialogManager.Instance!.PopAllDialogs(), 0.3f);
        // The message states the whole list of standing requests, so an empty one withdraws the
        // invitation: four cards become three.
        Then("the guild takes its invitation back", () => Tell(new StandingGroupRequests()));
        ThenSee("it is gone too", () => Find<ChatWindow>("Chats/Sheet/Content/Pages/Inbox").MessageCount == 3);
        Then("the guild", () =>
        {
            // Four letters were posted before, so latest_message_sequence is 4 here and the
            // guild's own posts go on from 5.
            var guild = new GroupInfo
            {
                Group = s_guild,
                properties = new Group.Properties { name = "Tideborn" },
                members = { Card(Me, "Marlow"), Card(2001, "Wren"), Card(2002, "Hollis"), Card(2003, "Pell") },
                latest_message_sequence = m_sequence
            };
            Tell(new GroupMembership { info = guild });
            Post(s_guild, 2001, "Wren", message => message.chat = new GroupMessage.ChatParams { text = "Two quests left, then the board pays out." });
            Post(s_guild, 2003, "Pell", message => message.join = new GroupMessage.JoinParams { member_info = Card(2003, "Pell"), joiner = 2003 });
            // Any arena from the tables will do, so long as the battle's map can be found. A later
            // step sends an id that can't.
            var arena = StaticData.Maps.First(map => map.Type == MapType.Type.ARENA).ID;
            Post(s_guild, 2002, "Hollis", message => message.battle_share = new GroupMessage.BattleShareParams
            {
                map_id = arena,
                own_score = 5,
                enemy_score = 2,
                result = ArenaResult.Result.VICTORY,
                text = "Watch the last ten seconds.",
                user_id = 2002,
                battle_tag = "BCDFGHJK",
                timestamp = Now - 900
            });
            Post(s_guild, 2003, "Pell", message => message.completion = new GroupMessage.CompletionParams { type = CompletionType.Type.GUILD_QUEST, quest_id = 3 });
            Post(s_guild, 2003, "Pell", message => message.res_share = new GroupMessage.ResShareParams { quest_boost = GuildQuestBoostType.Type.NORMAL_GUILD });
            Tell(new FleetProposal { Group = s_guild, sender = 2001, timestamp = Now });
        });
        ThenTap("Chats/Sheet/Content/Rail/Guild", 0.5f);
        Then("an unknown map spoils nothing", () => Post(s_guild, 2002, "Hollis", message => message.battle_share = new GroupMessage.BattleShareParams { map_id = 99999, user_id = 2002 }));
        // Five posts and the fleet proposal make six. The battle on map 99999 adds no card and
        // must not keep the others from showing.
        ThenSee("the rest is there", () => Find<ChatWindow>("Chats/Sheet/Content/Pages/Guild").MessageCount == 6);
        ThenTap("Chats/Sheet/Content/Rail/Guild", 0.5f);
        // Not historical and dated a second ahead, so it is later than all that was told before.
        // Both marks overrule what Post has set.
        Then("a finished quest", () => Post(s_guild, 2003, "Pell", message =>
        {
            (message.historical, message.timestamp_utc) = (false, Now + 1);
            message.completion = new GroupMessage.CompletionParams { type = CompletionType.Type.GUILD_QUEST, quest_id = 4 };
        }));
        ThenSee("it is news", () => GuildNews == 1);
        // The number must match the quest_id of the finished quest, or the news would stay.
        Then("until its reward is taken", () => GuildTasks.Current.OnQuestClaimed.Invoke(4));
        ThenSee("then it isn't", () => GuildNews == 0);
        // Entering a harbour tells the membership again, now with the finished quest as its latest
        // message. The claimed quest must not turn into news a second time, though
        // IsQuestUnclaimed still says yes.
        Then("the next harbour", () =>
            Tell(new GroupMembership { info = new GroupInfo { Group = s_guild, properties = new Group.Properties { name = "Tideborn" }, latest_message_sequence = m_sequence } }));
        ThenSee("nor later", () => GuildNews == 0);
        // The invitation is 500 seconds old and the letter is new, so only the letter may count.
        // Telling the same invitation again at midnight must neither add to that count nor clear
        // it.
        Then("a letter, beside an invitation that was read long ago", () =>
        {
            Tell(OldInvitation);
            Post(s_own, 0, "Harbour master", message =>
            {
                (message.historical, message.timestamp_utc) = (false, Now);
                message.survey = new GroupMessage.SurveyParams { text = "How do you like the new lighthouse?", survey_id = 5 };
            });
        });
        ThenSee("the letter is news", () => PostNews == 1);
        Then("midnight", () => Tell(OldInvitation));
        ThenSee("and stays so", () => PostNews == 1);
    }
}
