/*
 * Plays the life of a guild member as xUnit tests, from joining, founding and chatting to quests,
 * fleets, shared battles and leaving. A test starts the game with Begin, acts through dialogs,
 * controllers or raw realtime messages, and waits with Until for the client or the server to reach
 * the expected state. Calling Begin again ends that game and starts another on the same account
 * file, so what is asserted next has to come from what was saved. Objects taken from the server
 * before such a restart belong to the ended one and have to be fetched again.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Hub;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Reminders;
using Zorth.Client.Net;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Social.Players;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Journeys;

/// <summary>Life in a guild, through screens and server, over restarts.</summary>
public sealed class GuildJourneys : IDisposable
{
    /// <summary>
    /// The Guid gives every test instance an account of its own, so a run can't pick up progress
    /// that another one has saved.
    /// </summary>
    private readonly string m_account = Path.Combine(Path.GetTempPath(), $"gullwake-guild-{Guid.NewGuid():N}.json");
    /// <summary>
    /// Null until Begin sets it, which is why all the tests here call Begin before anything else.
    /// </summary>
    private Journey m_journey = null!;

    /// <summary>
    /// The journey ends before its files go, so no running game loses its account under its feet.
    /// The wildcard also takes whatever was saved beside the account under a longer name.
    /// </summary>
    public void Dispose()
    {
        m_journey.Dispose();
        foreach (var file in Directory.GetFiles(Path.GetDirectoryName(m_account)!, Path.GetFileName(m_account) + "*"))
            File.Delete(file);
    }

    /// <summary>
    /// Looked up on every use, because Begin replaces the server. Single also makes sure that
    /// exactly one session is connected, and throws otherwise.
    /// </summary>
    private Session Session => m_journey.Server.Realtime.Sessions.Single();

    /// <summary>
    /// The guild as the client knows it, null while there is no controller or no membership. The
    /// server's view is read from World.Guilds instead, so that the two can be compared.
    /// </summary>
    private static GroupInfo? Guild => GroupController.Instance?.GuildInfo;

    /// <summary>Another start of the game, which may be days later.</summary>
    private void Begin(DateTimeOffset? time = null)
    {
        // Read before the old journey is disposed: without a given time the new start goes on
        // where the old clock stood. On the first call there is no old clock, and without a given
        // time the new journey keeps its own.
        var now = m_journey?.Loop.Time.GetUtcNow();
        m_journey?.Dispose();
        m_journey = new Journey(m_account, frameSeconds: 1 / 30f);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        // Advance takes a span, so the target is turned into its distance from the new clock. This
        // comes before ReachHarbour, so that the login already happens on the wanted day.
        if ((time ?? now) is { } then)
            m_journey.Loop.Time.Advance((then - m_journey.Loop.Time.GetUtcNow()).TotalSeconds);
        // Written straight into the server's account before the client arrives. It is repeated on
        // every start, so Xp that a test has earned doesn't outlast a Begin.
        var profile = m_journey.Server.Account.Get<Practice.ProfileState>();
        (profile.IsNamed, profile.Xp) = (true, 20_000);
        m_journey.Server.Account.Get<CaptainLevelState>().PaidLevel = 30;
        m_journey.ReachHarbour();
        // Presents and news of the day come one after the other.
        for (var i = 0; i < 5; i++)
        {
            // Closing what is open makes room for the next dialog, so one clearing wouldn't do.
            // Five rounds of a second each leave the harbour free for the test.
            m_journey.Loop.Run(1);
            DialogManager.Instance!.PopAllDialogs();
        }
    }

    /// <summary>
    /// The cast doubles as a check: it throws if anything but a guild's card lies on top.
    /// </summary>
    private static GuildInfoDialog Card => (GuildInfoDialog)DialogManager.Instance!.TopMostDialog!;

    private static T Page<T>() where T : Component => Scenes.FindOne<T>(true)!;

    /// <summary>
    /// The guild's chat page is selected while the player has no guild, and isn't touched again
    /// after joining. Its messages therefore have to arrive on a page that is already open.
    /// </summary>
    [Fact]
    public void WhoJoinsWithTheChatOpenReadsIt()
    {
        Begin(new DateTimeOffset(2026, 3, 4, 18, 0, 0, TimeSpan.Zero));
        Doors.Open("post");
        var page = Scenes.FindAll<ChatWindow>(true).Find(window => window.Object.Name == "Guild")!;
        ChatUI.Instance!.SelectTab(page.Require<DialogTab>());
        m_journey.Loop.Run(1);
        // No flags and no minimum infamy mean a guild that takes anyone at once, unlike those
        // marked GROUP_BYREQUEST, which have to agree first.
        GroupController.Join(m_journey.Server.World.Guilds.All.First(guild => guild.Properties is { flags: 0, minimum_infamy: 0 }).Address);
        m_journey.Until(() => Guild != null && page is { IsOn: true, MessageCount: > 5 }, "What was said there");
    }

    /// <summary>The first guild still answers a greeting when the player is in the next one, which has been asked and says yes.</summary>
    [Fact]
    public void FromOneGuildIntoTheNextAndOverMidnight()
    {
        Begin(new DateTimeOffset(2026, 3, 4, 18, 0, 0, TimeSpan.Zero));
        var guilds = m_journey.Server.World.Guilds;
        var first = guilds.All.First(guild => guild.Properties is { flags: 0, minimum_infamy: 0 });
        GuildInfoDialog.Create(first.Address).Show();
        // The card opens before its content is there, so joining waits until the content is shown.
        m_journey.Until(() => Card.Object.Find("Content")!.Active, "The guild's card");
        Card.JoinGuild();
        m_journey.Until(() => Guild?.Group == first.Address && Page<GuildInfoView>().IsOn, "The guild's page");

        // Whoever joins after the player changes nothing about an open card.
        Page<GuildUI>().Object.Active = false;
        // The guild's own page is hidden first, so that the card is what lies open when the guild
        // arrives once more.
        GuildInfoDialog.Create(Guild!).Show();
        m_journey.Loop.Run(0.5);
        // Sending the guild again gives the client the same kind of update that another member's
        // joining would cause, without waiting for one. The card must still be on top afterwards.
        m_journey.Server.RunLocked(() => Session.Get<Guilds>().SendPlayersGuild());
        m_journey.Loop.Run(0.5);
        Assert.IsType<GuildInfoDialog>(DialogManager.Instance!.TopMostDialog);
        DialogManager.Instance!.PopAllDialogs();

        // Sends the bare message, past the member card and its confirmation, which
        // JoinWorkClaimPlayRaceAndLeave goes through.
        void Leave() => RealtimeConnection.Send(new LeaveGroup { group_type = Group.Type.Guild });
        // Greeting, leaving and joining follow each other without a frame between them, so the
        // answer to the greeting finds the player gone from the first guild.
        RealtimeConnection.Send(new Chat { Group = first.Address, message = "Hello!" });
        Leave();
        // Taken from the end of the list and with a free place, so that it differs from the first
        // guild and can't turn the player away for being full.
        var second = guilds.All.Last(guild => guild != first && guild.Properties is { flags: 0, minimum_infamy: 0 } && guild.MemberCount < guild.Capacity);
        GroupController.Join(second.Address);
        m_journey.Until(() => Guild?.Group == second.Address, "The second guild");
        // Ten seconds leave time for the late answer from the first guild. If the client stumbles
        // over it, the check of Errors at the end tells.
        m_journey.Loop.Run(10);
        Doors.Open("post");
        m_journey.Loop.Run(0.2);
        var page = Scenes.FindAll<ChatWindow>(true).Find(window => window.Object.Name == "Guild")!;
        ChatUI.Instance!.SelectTab(page.Require<DialogTab>());
        m_journey.Until(() => page is { IsOn: true, MessageCount: > 5 }, "What was said there");

        Leave();
        // Up to six are asked, since a single one might refuse. ToArray fixes the choice before
        // the joining can change the guilds that the query reads.
        foreach (var asked in guilds.All.Where(guild => guild.Properties is { flags: (int)Group.GroupFlags.GROUP_BYREQUEST, minimum_infamy: 0 }
            && guild.MemberCount < guild.Capacity).Take(6).ToArray())
            GroupController.Join(asked.Address);
        // The second guild is ruled out because the client may still show it until the leaving has
        // been answered.
        m_journey.Until(() => Guild != null && Guild.Group != second.Address, "Another guild's yes", 60);
        m_journey.Until(() => Scenes.FindOne<ReminderPopup>(true) != null, "The word about it");

        // The machine sleeps until the next morning.
        var log = Session.Get<Chats>().LogOf(Guild!.Group);
        // The server's log numbers its lines, so its last number before the sleep marks where the
        // new talk begins.
        var (known, heard) = (log.Last, new HashSet<uint>());
        // Numbers go into a set, so a line that is delivered twice counts once. Lines of other
        // groups are left out, as their numbers would mix with these.
        m_journey.Listen(ChatMessageLoader.OnMessageReceived, message =>
        {
            if (message.Group == Guild?.Group)
                heard.Add(message.sequence);
        });
        // From shortly after 18:00 on the 4th the clock jumps to shortly after 07:00 on the 5th,
        // so midnight passes in a single step.
        m_journey.Loop.Time.SetAhead(TimeSpan.FromHours(13));
        m_journey.Loop.Run(2);
        Assert.True(log.Last > known + 5, "Nobody has talked");
        // Assert.Subset wants its second set to lie within the first, so each new line must have
        // been heard, and extra ones do no harm. With known at 40 and Last at 47, the range starts
        // at 41, has 7 numbers and ends at 47.
        Assert.Subset(heard, Enumerable.Range((int)known + 1, (int)(log.Last - known)).Select(line => (uint)line).ToHashSet());
        Assert.Empty(m_journey.Errors);
    }

    [Fact]
    public void JoinWorkClaimPlayRaceAndLeave()
    {
        Begin(new DateTimeOffset(2026, 3, 4, 18, 0, 0, TimeSpan.Zero));
        Doors.Open("guild");
        // A function and not a value, because the entries turn up while the page loads and have to
        // be counted anew on each check.
        GuildEntry[] Found() => [.. Page<JoinGuildView>().Object.GetAllInChildren<GuildEntry>()];
        m_journey.Until(() => Found().Length > 10, "Guilds");
        var open = m_journey.Server.World.Guilds.All.First(guild => guild.Properties is { flags: 0, minimum_infamy: 0 });
        GuildInfoDialog.Create(open.Address).Show();
        m_journey.Until(() => Card.Object.Find("Content")!.Active, "The guild's card");
        Card.JoinGuild();
        m_journey.Until(() => Guild?.Group == open.Address && Page<GuildInfoView>().IsOn, "The guild's page");
        // The server's Members leave the player out and the client's list includes them: 12 on the
        // server have to be 13 here.
        Assert.Equal(open.Members.Count + 1, Guild!.members.Count);

        // The guild is in a rivalry, which is announced once.
        Doors.Open("guild-rivalry");
        m_journey.Until(() => RivalryController.Instance!.RivalryLeaderboard != null, "The rivalry");
        var start = Page<GuildRivalryView>().Object.Find("Lanes/Start")!;
        m_journey.Until(() => start.Active, "Its start");
        // Start has to vanish within this call, as no frame runs before the next check.
        Page<GuildRivalryView>().MarkRivalrySeen();
        Assert.False(start.Active);

        // Who has chosen no quest is reminded ahead of the day's first battle.
        MatchMakingView.Find()!.GoToMatchmaking();
        ((ConfirmationDialog)DialogManager.Instance!.TopMostDialog!).OkClicked();
        // Confirming the reminder leads to the quests and not into matchmaking.
        Assert.True(Page<GuildQuestsView>().IsOn);
        // No quest is chosen in between, so the second try shows that the reminder doesn't come
        // back. The guild's page is hidden first, so that it doesn't cover the menu, and the menu
        // is left again before a battle can start.
        Page<GuildUI>().Object.Active = false;
        MatchMakingView.Find()!.GoToMatchmaking();
        Assert.True(MatchMakingView.Find()!.IsOn);
        MatchMakingView.Find()!.OnBackButton();

        // A quest that gold fulfils: chosen, done, and claimed once.
        var wallet = Session.Get<Wallet>();
        // First throws if the board offers no such quest, so a change to the quest tables shows up
        // here and not as a timeout further down.
        var quest = QuestsController.ActiveGuildQuestBoard!.quests.First(quest =>
            QuestRules.ObjectivesOf(quest)[0].Trigger == QuestTrigger.Trigger.EARN_CURRENCY && quest.state != Quest.State.CLAIMED);
        wallet.Add(ResourceType.Type.SC_ITEM, 50);
        QuestsController.SelectQuest(quest);
        m_journey.Until(() => QuestsController.SelectedQuests.Contains(quest.quest_id), "The choice");
        // The objective may count either currency, so both are earned, 9000 of each, to fulfil it
        // whichever it is. The cast gives the collection expression the type it needs in a
        // foreach.
        foreach (var type in (ResourceType.Type[])[ResourceType.Type.SC_ITEM, ResourceType.Type.VICTORY_TOKEN])
            wallet.Add(type, 9000);
        m_journey.Until(() => QuestsController.IsClaimable(QuestsController.FindQuest(quest.quest_id)!), "The end of the quest", 60);
        // Read from the server before claiming, as the base for both the reward and the check
        // against a second payment.
        var before = wallet[ResourceType.Type.SC_GUILD];
        QuestsController.Claim(QuestsController.FindQuest(quest.quest_id)!);
        m_journey.Until(() => ZorthResources.Get(ResourceType.Type.SC_GUILD) >= before + 3, "Its tokens");
        // The second claim goes out as a bare message, so it is the server that has to turn it
        // down.
        RealtimeConnection.Send(new ClaimQuestReward { quest_id = quest.quest_id });
        m_journey.Loop.Run(1);
        var paid = wallet[ResourceType.Type.SC_GUILD];
        // One reward is 3 to 5 tokens. Two would be at least 6, so a second payment falls outside
        // the range.
        Assert.InRange(paid, before + 3, before + 5);

        // No time is given, so the clock goes on from where it stood and the rivalry isn't over
        // yet.
        Begin();
        Assert.Equal(Quest.State.CLAIMED, QuestsController.FindQuest(quest.quest_id)!.state);
        Assert.Equal(paid, ZorthResources.Get(ResourceType.Type.SC_GUILD));

        // A turn of the wheel, its prize shown before it counts.
        wallet = Session.Get<Wallet>();
        // The wallet was fetched again above, because the old one belongs to the ended server.
        // SendBalances then tells the client of the tokens before the wheel is opened.
        wallet.Add(ResourceType.Type.SC_GUILD, 20);
        wallet.SendBalances();
        m_journey.Loop.Run(1);
        Doors.Open("raffle");
        m_journey.Loop.Run(0.5);
        Page<GuildRaffle>().Draw();
        m_journey.Until(() => DialogManager.Instance!.TopMostDialog is RewardDialog, "The prize");
        // Of the 20 added tokens a turn takes 5. With paid at 4, the wallet goes from 24 to 19,
        // which is paid + 15, and one bonus is counted.
        Assert.Equal((paid + 15, 1), (wallet[ResourceType.Type.SC_GUILD], wallet[ResourceType.Type.SC_GUILD_BONUS]));

        // On Monday the rivalry is over.
        Begin(new DateTimeOffset(2026, 3, 9, 9, 0, 0, TimeSpan.Zero));
        m_journey.Until(() => RivalryController.Instance!.OldGuildRivalryLeaderboard != null, "The rivalry's end");
        var over = RivalryController.Instance!.OldGuildRivalryLeaderboard!;
        Assert.Equal(6, over.entries.Count);
        before = Session.Get<Wallet>()[ResourceType.Type.SC_GUILD];
        // Claimed twice without a frame in between, so the second request leaves before the first
        // can be answered. The balance may grow by one reward only.
        RivalryController.Instance.ClaimRivalryLeaderboard(over.rivalry_id);
        RivalryController.Instance.ClaimRivalryLeaderboard(over.rivalry_id);
        m_journey.Loop.Run(1);
        Assert.Equal(before + (int)over.entries.Single(RivalryEntry.IsOwn).guild_token_reward, ZorthResources.Get(ResourceType.Type.SC_GUILD));

        Begin();
        // A claimed result isn't offered again after a restart, and its reward is neither lost nor
        // repeated. The leaderboard in over is still readable, as it is a plain message held by
        // the test.
        Assert.Null(RivalryController.Instance!.OldGuildRivalryLeaderboard);
        Assert.Equal(before + (int)over.entries.Single(RivalryEntry.IsOwn).guild_token_reward, ZorthResources.Get(ResourceType.Type.SC_GUILD));

        // Leaves by way of the player's own member card, with its confirmation.
        GuildMemberDialog.Create(Guild!.GetMemberOrDefault(PlayedMap.PlayerID)!).Show();
        ((GuildMemberDialog)DialogManager.Instance!.TopMostDialog!).LeaveGuild();
        ((ConfirmationDialog)DialogManager.Instance.TopMostDialog!).OkClicked();
        m_journey.Until(() => Guild == null && !DialogManager.Instance.IsShowingDialog(), "The way out");
        // The quests of the guild go with the membership, and the restart below shows that the
        // leaving was saved.
        Assert.Null(QuestsController.GuildQuestState);
        Begin();
        Assert.Null(Guild);
        Assert.Empty(m_journey.Errors);
    }

    /// <summary>What can be done on a captain's card.</summary>
    private static SceneObject ActionsWith(uint id)
    {
        // Returns as soon as the dialog is on top. Its buttons and texts may follow later, so
        // callers wait for the one they need.
        PlayerInfoDialog.Create(id).Show();
        return DialogManager.Instance!.TopMostDialog!.Object.Find("Info/Actions")!;
    }

    [Fact]
    public void FoundInvitePromoteAndRemove()
    {
        Begin();
        Session.Get<Wallet>().Add(ResourceType.Type.SC_CREW, 2000);
        Session.Get<Wallet>().SendBalances();
        m_journey.Loop.Run(0.5);
        CreateGuildDialog.Create().Show();
        var form = DialogManager.Instance!.TopMostDialog!.Object.Find("Form")!;
        // Who opens it just types.
        Assert.Same(form.Find("Name/Field")!.Require<InputField>(), Input.TypingInto);
        form.Find("Name/Field")!.Require<InputField>().Text = "Night Herons";
        form.Find("Tag/Field")!.Require<InputField>().Text = "OWL";
        // News cover the form before the server has been asked.
        ConfirmationDialog.Create().Show();
        // The box covers the form for two seconds while the name is still unchecked. Once it is
        // gone, the form must still get its answer and free the button.
        m_journey.Loop.Run(2);
        DialogManager.Instance.PopDialog();
        m_journey.Until(() => form.Find("Create")!.Require<ControlGroup>().Interactable, "A free name");
        ((CreateGuildDialog)DialogManager.Instance.TopMostDialog!).CreateGuild();
        m_journey.Until(() => Guild.IsUserLeader(PlayedMap.PlayerID), "The guild");
        // Nobody is invited yet: others have to join by themselves within a minute.
        m_journey.Until(() => Guild!.members.Count > 1, "The first to come", 60);

        // The server's view rules out captains with a guild, and the client's member list those
        // who have just joined this one.
        var friend = m_journey.Server.World.OnlineCaptains.First(captain => captain.Guild == null && captain.RandomValue("invitation") >= 0 && !Guild!.IsMember(captain.Id));
        var actions = ActionsWith(friend.Id);
        m_journey.Until(() => actions.Find("Right/Invite")!.ActiveInScene, "The way to invite");
        actions.Find("Right/Invite")!.Require<Button>().Click();
        m_journey.Until(() => Guild.SentInviteTo(friend.Id) && actions.Find("Right/Invited")!.ActiveInScene, "The invitation");
        // An invitation disappears with either answer, so the test holds whether the friend comes
        // or not.
        m_journey.Until(() => !Guild.SentInviteTo(friend.Id), "Its answer", 60);

        // The same member is refused a fleet, made an officer and finally removed, so the id is
        // kept over the restart.
        var mate = Guild!.members.First(member => member.id != PlayedMap.PlayerID).id;
        actions = ActionsWith(mate);
        // The session sends both events itself, in the order of a real refusal: first the
        // invitation exists, then it is removed with a reason. The card must put that reason into
        // words.
        foreach (var word in (FleetStateChange.Event[])[FleetStateChange.Event.INVITE_SENT, FleetStateChange.Event.INVITE_REMOVED])
            Session.Send(new FleetStateChange { peer = mate, peer_info = Guild.GetMemberOrDefault(mate), @event = word, remove_reason = FleetStateChange.RemoveReason.REJECT });
        m_journey.Until(() => actions.Find("Refusal")!.Require<Label>().Text.Length > 0, "A word on why nobody comes along");
        DialogManager.Instance.PopAllDialogs();
        RealtimeConnection.Send(new SetGroupMemberFlags { group_type = Group.Type.Guild, user = mate, flags = (int)Roles.MEMBER_OFFICER });
        m_journey.Until(() => Guild.IsUserOfficerOrHigher(mate), "The officer");
        // A leader doesn't walk out on the others.
        RealtimeConnection.Send(new LeaveGroup { group_type = Group.Type.Guild });
        // What must not happen can't be waited for with Until, so the server gets a second to
        // answer before the guild is checked.
        m_journey.Loop.Run(1);
        Assert.NotNull(Guild);

        Begin();
        Assert.True(Guild.IsUserOfficerOrHigher(mate));
        RealtimeConnection.Send(new KickFromGroup { group_type = Group.Type.Guild, user = mate });
        m_journey.Until(() => !Guild!.IsMember(mate), "The parting");
        // Who hands the guild over leads no more, whatever the client asks.
        var next = Guild!.members.FirstOrDefault(member => member.id != PlayedMap.PlayerID)?.id;
        // The removed mate may have been the only other member, so up to 900 seconds are allowed
        // for a new one. The condition also stores the id, which is the one used from here on.
        m_journey.Until(() => (next = Guild.members.FirstOrDefault(member => member.id != PlayedMap.PlayerID)?.id) != null, "Another mate", 900);
        // Making another member the leader takes the lead from the player, and both halves of that
        // are awaited.
        RealtimeConnection.Send(new SetGroupMemberFlags { group_type = Group.Type.Guild, user = next!.Value, flags = (int)Roles.MEMBER_LEADER });
        m_journey.Until(() => Guild.IsUserLeader(next.Value) && !Guild.IsUserLeader(PlayedMap.PlayerID), "The new leader");
        // The new leader can't be removed by the one who stepped down, so the membership must
        // still stand a second later.
        RealtimeConnection.Send(new KickFromGroup { group_type = Group.Type.Guild, user = next.Value });
        m_journey.Loop.Run(1);
        Assert.True(Guild!.IsMember(next.Value));
        Begin();
        // Read in order: the other one leads, the player doesn't, but the player stays at least an
        // officer.
        Assert.Equal((true, false, true), (Guild.IsUserLeader(next.Value), Guild.IsUserLeader(PlayedMap.PlayerID), Guild.IsUserOfficerOrHigher(PlayedMap.PlayerID)));
        Assert.False(Guild!.IsMember(mate));
        Assert.Empty(m_journey.Errors);
    }

    /// <summary>
    /// Three things have to come together, the right map, its first message and the end of the
    /// loading screen, before the harbour counts as reached.
    /// </summary>
    private static bool IsHome() => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive();

    [Fact]
    public void AFleetSailsFromTheInvitationThroughARestartAndABattleToItsEnd()
    {
        Begin(new DateTimeOffset(2026, 3, 4, 18, 0, 0, TimeSpan.Zero));
        var world = m_journey.Server.World;
        // Wants a captain who is in the harbour and whose draw for this day is below 0.8: 0.5 will
        // do, 0.8 won't. The draw depends on the date, one reason for the fixed start at 18:00,
        // far from midnight.
        bool IsThere(WorldCaptain captain) => captain.Activity == CaptainActivity.Harbour && captain.RandomValue("fleet", GameDates.DayOf(world.Now)) < 0.8f;
        var guild = world.Guilds.All.First(guild => guild.Members.Any(IsThere));
        var mate = guild.Members.First(IsThere);
        // Joined on the server alone, so the restart is what brings the client its guild. After
        // it, guild and mate serve just for their tag and id, as they belong to the ended world.
        world.Guilds.Join(Session.Account.Get<Practice.ProfileState>().UserId, guild);
        Begin();

        // A quest of the guild that takes two.
        var quest = QuestsController.ActiveGuildQuestBoard!.quests.Single(quest => QuestRules.ObjectivesOf(quest)[0].RequiresGuildFleet == true);
        QuestsController.SelectQuest(quest);

        // From the captain's card it is one click, and so is its end.
        void PressOnCard(string name)
        {
            // Filled in by the condition below, so it is set once Until has returned. The card is
            // searched on each check because it may still be loading.
            SceneObject? button = null;
            People.Show(mate.Id);
            m_journey.Until(() => (button = DialogManager.Instance!.TopMostDialog?.GetInChildren<CaptainCompany>()?.Object.Find("Right/" + name)) is { Active: true },
                $"\"{name}\" on the captain's card");
            button!.Require<Button>().Click();
        }
        PressOnCard("Fleet");
        // Both are needed: the peer can be known before the ship has arrived beside the player's
        // own.
        bool IsTogether() => FleetController.Instance!.FleetPeer?.id == mate.Id && MateSign.Ship is { } ship && ship.Player.ID == mate.Id;
        m_journey.Until(IsTogether, "The mate's ship");
        Begin();
        m_journey.Until(IsTogether, "The mate's ship after a restart");

        MatchMakingView.Find()!.GoToMatchmaking();
        m_journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 90);
        // Keeps the players with a fleet from each team and demands that one team alone has any.
        // Counts of 2 and 0 give the pair, while 1 and 1 would make Single throw, as the mates
        // would be opponents.
        var fleet = PlayedMap.ArenaInfo!.teams.Select(team => team.players.FindAll(player => player.fleet_idSpecified)).Single(players => players.Count > 0);
        // The ids are sorted but the expected pair isn't, so this counts on the player's id being
        // the lower one.
        Assert.Equal([PlayedMap.PlayerID, mate.Id], fleet.Select(player => player.user_id).Order());
        Assert.All(fleet, player => Assert.Equal(guild.Tag, player.guild_tag));
        var battle = (BattleMap)Session.Map!;
        // Ten times the full health sinks each enemy with one hit and so decides the battle.
        // ToList keeps the loop apart from changes to Fighters.
        foreach (var fighter in battle.Match.Fighters.Where(fighter => fighter.Team != battle.Player.Team).ToList())
            battle.Match.Damage(fighter, null, null, fighter.MaxHealth * 10);
        m_journey.Until(() => ArenaController.Instance?.ArenaResult != null, "The result", 30);
        PlayedMap.Exit();
        m_journey.Until(IsHome, "The harbour again", 60);
        m_journey.Until(IsTogether, "The mate's ship after the battle");
        // The quest object dates from before the restart and keeps its old progress, so it serves
        // as the base for the newly looked-up one.
        m_journey.Until(() => QuestsController.FindQuest(quest.quest_id)!.progress[0] > quest.progress[0], "A step of the quest");

        PressOnCard("End");
        m_journey.Until(() => FleetController.Instance!.FleetPeer == null && MateSign.Ship == null, "The end of the fleet");
        Begin();
        Assert.Null(FleetController.Instance!.FleetPeer);
        Assert.Empty(m_journey.Errors);
    }

    [Fact]
    public void ABattleIsShownToTheGuildWithTagsAndWatchedFromThere()
    {
        Begin();
        var world = m_journey.Server.World;
        world.Guilds.Join(Session.Account.Get<Practice.ProfileState>().UserId, world.Guilds.All.First());
        // Built by hand and not through matchmaking, so that the test holds the server's map, its
        // fighters and the tag under which the battle is logged.
        var battle = new BattleMap(Session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Ranked, null);
        Session.MoveToMap(battle);
        m_journey.Server.Add(battle);
        m_journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The battle", 90);
        var tag = world.Guilds.PlayersGuild!.Tag;
        Assert.Equal(tag, PlayedMap.ArenaInfo!.teams.SelectMany(team => team.players).Single(player => player.user_id == PlayedMap.PlayerID).guild_tag);
        foreach (var fighter in battle.Match.Fighters.Where(fighter => fighter.Team != battle.Player.Team).ToList())
            battle.Match.Damage(fighter, null, null, fighter.MaxHealth * 10);
        m_journey.Until(() => ArenaController.Instance?.ArenaResult != null, "The result", 30);
        PlayedMap.Exit();
        m_journey.Until(IsHome, "The harbour again", 60);

        var heard = new List<GroupMessage>();
        // Added after the battle, so the list starts empty and holds just what the sharing brings.
        RealtimeConnection.AddListener<GroupMessage>(heard.Add);
        var info = Session.Get<BattleLog>().Find(battle.Tag)!;
        Assert.Equal(tag, info.participants.Single(player => player.user_id == PlayedMap.PlayerID).guild_tag);
        // No battle has this tag, so nothing may come of it. It goes out ahead of the real one,
        // and Single below would throw if both were shown.
        RealtimeConnection.Send(new BattleShare { group_id = Guild!.Group, battle_tag = "NONE", text = "Look!" });
        RealtimeConnection.Send(new BattleShare { group_id = Guild.Group, battle_tag = battle.Tag, text = "Look!" });
        m_journey.Until(() => heard.Exists(message => message.battle_share != null), "The shown battle");
        var shown = heard.Single(message => message.battle_share != null).battle_share;
        Assert.Equal((battle.Tag, "Look!", ArenaResult.Result.VICTORY), (shown.battle_tag, shown.text, shown.result));
        Assert.True(shown.own_score > shown.enemy_score);
        // Uses the tag from the message and not the one the test knows, as a guild member would
        // who presses on the shown battle.
        RealtimeConnection.Send(new WatchReplay { battle_tag = shown.battle_tag });
        m_journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The replay", 90);
        Assert.True(PlayedMap.PlayerIsObserver);
        Assert.Empty(m_journey.Errors);
    }
}
