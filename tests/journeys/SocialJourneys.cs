/*
 * Takes a captain through chats, friendships, blocks and bans, and waits until each act shows on
 * the other side. Begin makes a named captain and brings him to the harbour; the tests then act
 * through the client's windows, send messages over RealtimeConnection, or call the server's
 * session to play the part of somebody else. Journey.Until runs the world until a condition holds,
 * and a plain Loop.Run stands where the expected result is that nothing appears. Each test owns
 * its journey and disposes of it.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Hub;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Net;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Status = Zorth.Data.FriendStatus.Status;

namespace Zorth.Journeys;

/// <summary>Talks, friends, blocks and bans with the captains of the practice world.</summary>
public sealed class SocialJourneys
{
    /// <summary>
    /// Name and experience are written into the account before ReachHarbour, so the captain arrives
    /// with them. A file is passed where the state has to outlive the journey.
    /// </summary>
    private static Journey Begin(string? file = null)
    {
        var journey = new Journey(file, frameSeconds: 1 / 30f);
        var me = journey.Server.Account.Get<ProfileState>();
        (me.IsNamed, me.Name, me.Xp, journey.Server.Account.Get<CaptainLevelState>().PaidLevel) = (true, "Marlow", 60000, 99);
        journey.ReachHarbour();
        DialogManager.Instance!.PopAllDialogs();
        return journey;
    }

    private static Practice.Session SessionOf(Journey journey) => journey.Server.Realtime.Sessions.Single();

    private static T Page<T>(string name) where T : Component => Scenes.FindOne<ChatUI>()!.Object.Find("Sheet/Content/Pages/" + name)!.Require<T>();

    private static void Say(ChatWindow window, string text)
    {
        // The text goes through the input field, so the line takes the window's own way of
        // sending.
        window.Object.GetInChildren<InputField>(true)!.Text = text;
        window.SendMessage();
    }

    /// <summary>
    /// Messages without a chat part, such as friend requests, are passed over, so the test given
    /// here may read chat.text without a check of its own.
    /// </summary>
    private static bool HasSaid(ChatWindow window, Func<GroupMessage, bool> test) => window.FindMessage(message => message.chat != null && test(message)) != null;

    /// <summary>
    /// A message names its sender by group address and not by captain id, so an id has to be turned
    /// into one before the two are compared.
    /// </summary>
    private static ulong AddressOf(uint id) => new GroupAddress(Data.Group.Type.Client, id).Repr;

    [Fact]
    public void TalksInTheGuildAndWithAFriendAreThereAfterARestart()
    {
        var folder = Directory.CreateTempSubdirectory("gullwake-talks").FullName;
        var file = Path.Combine(folder, "practice.json");
        uint friend;
        try
        {
            using (var journey = Begin(file))
            {
                var world = journey.Server.World;
                // The guild needs a free place, or the player couldn't join it, and the mate has
                // to be online to answer.
                var mate = world.OnlineCaptains.First(captain => captain is { Activity: CaptainActivity.Harbour, Guild: { } guild } && guild.MemberCount < guild.Capacity);
                friend = mate.Id;
                // The world's guild takes the player in first; EnterHub comes after it, and the
                // wait lasts until the client has the guild's data.
                world.Guilds.Join(journey.Server.Account.Get<ProfileState>().UserId, mate.Guild!);
                SessionOf(journey).Get<Guilds>().EnterHub();
                journey.Until(() => GroupController.Instance?.GuildInfo != null, "The guild");
                var guildChat = Page<GuildChatWindow>("Guild");
                ChatUI.Instance!.SelectTab(guildChat.Require<DialogTab>());
                Say(guildChat, "Ahoy all!");
                journey.Until(() => HasSaid(guildChat, message => message.sender == AddressOf(PlayedMap.PlayerID) && message.chat.text == "Ahoy all!"), "The own line");
                journey.Until(() => guildChat.Newest is { chat: not null } newest && newest.sender != AddressOf(PlayedMap.PlayerID), "An answer", 60);

                Doors.Open("talk", mate.ToMember());
                var talk = Page<PrivateChats>("Private").ActiveWindow!;
                Say(talk, "Do you sail today?");
                journey.Until(() => HasSaid(talk, message => message.sender == AddressOf(friend)), "The friend's answer", 60);
                // The open tab is chosen again after the answer has come, and the loop runs before
                // the talk is closed, because the second half expects CountBubble to stand at 0.
                ChatUI.Instance.SelectTab(ChatUI.Instance.SelectedTab!);
                journey.Loop.Run(1);
                Page<PrivateChats>("Private").ClosePrivateChat();
                // The second journey reads the same file, so what was said has to be in it before
                // this one ends.
                journey.Server.Account.Save();
            }
            using (var journey = Begin(file))
            {
                var people = Page<PrivateChats>("Private");
                ChatUI.Instance!.SelectTab(people.Require<DialogTab>());
                journey.Until(() => people.People.Any(key => key.MemberInfo.id == friend), "The talk in the list");
                Assert.Equal(0, people.CountBubble.Count);
                // The captain is looked up by id in the new world, as the object from the first
                // journey belongs to a world that is gone.
                people.OpenConversation(journey.Server.World.Find(friend)!.ToMember());
                journey.Until(() => HasSaid(people.ActiveWindow!, message => message.chat.text == "Do you sail today?"), "What was said");
                var guildChat = Page<GuildChatWindow>("Guild");
                ChatUI.Instance.SelectTab(guildChat.Require<DialogTab>());
                journey.Until(() => HasSaid(guildChat, message => message.chat.text == "Ahoy all!"), "What was said in the guild");
            }
        }
        finally
        {
            Directory.Delete(folder, true);
        }
    }

    [Fact]
    public void TheChatThatALevelOpensInTheHarbourHasItsLinesAtOnce()
    {
        // Begin isn't used, because its experience would put the captain past the level that this
        // test has to reach in the harbour.
        using var journey = new Journey(frameSeconds: 1 / 30f);
        journey.Server.Account.Get<ProfileState>().IsNamed = true;
        journey.ReachHarbour();
        var room = Page<GlobalChatWindow>("Global");
        Assert.Null(room.Group);
        // Adds one more than the levels up to 3 require together: if they asked for 0, 100 and
        // 200, it would be 301.
        journey.Server.RunLocked(() => SessionOf(journey).Get<CaptainLevels>().AddXp((uint)StaticData.Captain.Where(row => row.LevelID <= 3).Sum(row => row.XPReq) + 1));
        journey.Until(() => room.MessageCount > 7, "What was said before", 5);
    }

    /// <summary>The server tells them page by page, and each unblock moves up who stands behind.</summary>
    [Fact]
    public void TheListOfTheBlockedIsWholeAfterAnUnblock()
    {
        using var journey = Begin();
        var session = SessionOf(journey);
        foreach (var captain in journey.Server.World.Captains.Take(50))
            RealtimeConnection.Send(new BlockFriend { user_id = captain.Id });
        journey.Loop.Run(1);
        var card = PlayerInfoDialog.Create(PlayedMap.PlayerID);
        card.Show();
        journey.Loop.Run(1);
        var page = card.GetInChildren<PlayerInfoDialogBlocksTab>(true)!;
        page.Object.Active = true;
        var list = page.GetInChildren<RecyclingScroll>(true)!;
        journey.Until(() => page.GetInChildren<BlockedPlayerEntry>() != null, "The first page");
        // Measured while the first page of 20 entries is the whole content, which gives the height
        // of one row. Later the total height divided by it tells the number of rows.
        var row = list.Content!.Height / 20;
        foreach (var entry in page.GetAllInChildren<BlockedPlayerEntry>().Take(3).ToArray())
            entry.OnUnblockClicked();
        // Each round goes to position 0 and leaves time for another page. 50 entries fill three
        // pages of 20, so 8 rounds are more than enough.
        for (var pages = 0; pages < 8; pages++)
        {
            list.VerticalPosition = 0;
            journey.Loop.Run(0.5);
        }
        Assert.Equal(47, journey.Server.World.Captains.Count(captain => session.Get<Practice.Friends>().IsBlocked(captain.Id)));
        // 50 - 3 = 47 rows. The tolerance is half a row, so one entry skipped or shown twice,
        // which gives 46 or 48, fails.
        Assert.Equal(47, list.Content!.Height / row, 0.5);
    }

    [Fact]
    public void FriendsAreAskedEachWayAndSailTogether()
    {
        using var journey = Begin();
        var session = SessionOf(journey);
        // Made a list at once, because captains may change their activity later and there[0] has
        // to stay the same one throughout.
        var there = journey.Server.World.OnlineCaptains.Where(captain => captain.Activity == CaptainActivity.Harbour).ToList();
        var social = SocialController.Instance!;

        session.Get<Practice.Friends>().ReceiveRequest(there[0].Id);
        var post = Page<ChatWindow>("Inbox");
        journey.Until(() => post.FindMessage(message => message.friend?.user_id == there[0].Id) != null, "A request in the post");
        ChatUI.Instance!.SelectTab(post.Require<DialogTab>());
        journey.Until(() => post.Object.GetInChildren<FriendRequestMessage>() != null, "The request to read");
        post.Object.GetInChildren<FriendRequestMessage>()!.Object.Find("Card/Buttons/Yes")!.Require<Button>().Click();
        ChatUI.Instance.CloseClicked();
        journey.Until(() => social.IsFriend(there[0].Id) && post.FindMessage(message => message.friend != null) == null, "The first friend");

        // Eight are asked because no single captain is sure to agree; the test goes on with
        // whoever does.
        foreach (var captain in there.Skip(1).Take(8))
            RealtimeConnection.Send(new AddFriend { user_id = captain.Id });
        // MUTUAL counts too, as the captain may have agreed before the first look.
        journey.Until(() => social.GetFriend(there[1].Id)?.status is Status.SENT or Status.MUTUAL, "The request is told");
        journey.Until(() => there.Skip(1).Take(8).Any(captain => social.IsFriend(captain.Id)), "Somebody says yes", 90);
        var former = there.Skip(1).Take(8).First(captain => social.IsFriend(captain.Id)).Id;
        RealtimeConnection.Send(new RemoveFriend { user_id = former });
        journey.Until(() => !social.IsFriend(former) && !social.IsOnline(former), "A former friend out of sight");

        // there[0] is still a friend, since the one removed came from those after him.
        session.Get<Fleets>().ReceiveInvite(there[0].Id);
        journey.Until(() => Scenes.FindOne<FleetInvitationNotification>()!.Object.Find("Balloon")!.Active, "The invitation");
        Scenes.FindOne<FleetInvitationNotification>()!.Accept();
        journey.Until(() => FleetController.Instance!.FleetPeer?.id == there[0].Id && MateSign.Ship is { } ship && ship.Player.ID == there[0].Id, "The mate's ship");
        MatchMakingView.Find()!.GoToMatchmaking();
        journey.Until(() => PlayedMap.CurrentMap?.arena_info != null, "A battle", 60);
        // Pairs each player with the index of his team and keeps those who have a fleet, so that
        // side and fleet can be compared together.
        var mates = PlayedMap.CurrentMap!.arena_info.teams.SelectMany((team, side) => team.players.Select(player => (player, side))).Where(entry => entry.player.fleet_idSpecified).ToList();
        // Order sorts upwards, so the expected list relies on the player's id being lower than the
        // mate's.
        Assert.Equal([PlayedMap.PlayerID, there[0].Id], mates.Select(entry => entry.player.user_id).Order());
        Assert.Single(mates.Select(entry => (entry.side, entry.player.fleet_id)).Distinct());
    }

    [Fact]
    public void WhoIsBlockedFallsSilentAndABanRunsOut()
    {
        using var journey = Begin();
        var session = SessionOf(journey);
        var rooms = Page<GlobalChatWindow>("Global");
        var room = rooms.Group!.Value.Repr;
        var loud = journey.Server.World.OnlineCaptains[0];
        void Shout() => session.Get<Chats>().Post(room, loud.Id, loud.Name, message => message.chat = new GroupMessage.ChatParams { text = "Buy my anchors!" });
        // Searches all the lines in the window, so after the block the line heard earlier has to
        // be gone too, not just the new one.
        bool IsHeard() => HasSaid(rooms, message => message.sender == AddressOf(loud.Id));
        Shout();
        journey.Until(IsHeard, "The loud one");
        RealtimeConnection.Send(new ReportUser
        {
            user_id = loud.Id,
            reason = ReportUser.Reason.CHAT_BEHAVIOR,
            description = "Anchors, all day",
            context = (uint)ReportUser.Context.CHAT,
            context_id = room
        });
        PlayerInfoDialog.BlockPlayer(loud.Id);
        journey.Until(() => session.Get<Practice.Friends>().IsBlocked(loud.Id), "The block");
        Assert.Contains("Anchors, all day", Assert.Single(session.Account.Get<ModerationState>().Reports));
        Shout();
        // Silence can't be waited for, so the loop runs for a fixed time in which the line would
        // have arrived.
        journey.Loop.Run(1);
        Assert.False(IsHeard());

        var write = rooms.Object.Find("Write")!;
        session.Get<Moderation>().BanFromChat(TimeSpan.FromSeconds(20));
        journey.Until(() => !write.Active && rooms.Object.Find("Muted")!.Active, "The ban is told");
        // Whoever sends all the same isn't heard.
        RealtimeConnection.Send(new Chat { Group = room, message = "Mmmh!" }, Proto.Channel.Semantic.Chat);
        journey.Until(() => write.Active, "The end of the ban", 40);
        Say(rooms, "Free again");
        journey.Until(() => HasSaid(rooms, message => message.chat.text == "Free again"), "A line");
        // Checked after a later line has come through, so the forbidden one has had its time to
        // appear.
        Assert.False(HasSaid(rooms, message => message.chat.text == "Mmmh!"));
    }
}
